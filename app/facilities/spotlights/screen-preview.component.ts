import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { FacilitySpotlight } from '../../../domain/facilities/spotlights/spotlight.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { ZoomableDirective } from '../../framework/files/zoomable.directive.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

/** Shows as much of a screen as its field holds: picture, title and text. */
@Component({
  selector: 'app-screen-preview',
  imports: [SafeMarkupPipe, TranslatePipe, ZoomableDirective],
  template: `
    @if (picture(); as picture) {
      <img appZoomable [src]="picture" [alt]="field().label() | translate" />
    }
    @if (screen().title) {
      <div>
        <small>{{ screen().facility?.facility_name }} · {{ screen().screen_display_name }}</small>
        <h2>{{ screen().title }}</h2>
        <div [innerHTML]="screen().description ?? '' | safeMarkup"></div>
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: start;
      gap: 16px;
      padding-bottom: 12px;
    }
    img {
      max-width: 100%;
      height: 128px;
      border-radius: var(--radius-small);
      object-fit: contain;
    }
    :host > div {
      flex: 1 1 240px;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    small {
      color: var(--muted-text-color);
    }
    h2 {
      margin: 0 0 4px;
      font-size: var(--section-title-text-size);
      font-weight: 600;
    }
  `,
})
export class ScreenPreviewComponent extends BoundControl {
  readonly #media = inject(MediaUrls);
  protected readonly screen = computed(() => (this.field().value() ?? {}) as Partial<FacilitySpotlight>);
  protected readonly picture = computed(() => {
    const { image_path, image_name } = this.screen();
    return image_path && image_name && this.#media.imageManipulation(image_path, image_name);
  });
}
