import { PictureCardsComponent } from '../showcase/picture-cards.component.ts';
import { ShowcaseTabDirective } from '../showcase/showcase-tab.directive.ts';
import { ShowcaseComponent } from '../showcase/showcase.component.ts';
import { MatchesByYearComponent } from './matches-by-year.component.ts';

/** What the pages of a sport and of a team both import. */
export const VIEW_PARTS = [
  MatchesByYearComponent,
  PictureCardsComponent,
  ShowcaseComponent,
  ShowcaseTabDirective,
] as const;
