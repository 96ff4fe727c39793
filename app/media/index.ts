export { MediaCardComponent } from './library/cards/media-card.component.ts';
export { MediaGridComponent } from './library/cards/media-grid.component.ts';
export { MediaSliderComponent } from './library/cards/media-slider.component.ts';
