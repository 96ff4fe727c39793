import { Component, computed, linkedSignal, signal } from '@angular/core';
import { ASSET_TYPES, type AssetType } from '../../../domain/media/digital-asset.ts';
import { FoundCountComponent } from '../../framework/table/found-count.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { MediaSliderComponent } from './cards/media-slider.component.ts';
import { LibraryHeaderComponent } from './library-header.component.ts';

/** The library's front page: a slider for each type. */
@Component({
  selector: 'app-digital-assets-home',
  imports: [FoundCountComponent, LibraryHeaderComponent, ListNoticeComponent, MediaSliderComponent],
  template: `
    <app-library-header [titles]="titles" [(search)]="search" />
    <div class="sliders">
      @for (type of types; track type) {
        <app-media-slider [type]="type" [search]="search()" linksToList (counted)="noteCount(type, $event)" />
      }
    </div>
    <app-found-count [count]="(search() && found()) || undefined" />
    @if (found() === 0) {
      <app-list-notice [reason]="search() ? 'unmatched' : 'empty'" emptyText="DIGITAL_ASSETS.EMPTY" />
    }
  `,
  styles: `
    .sliders {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 20px;
    }
    @media (max-width: 767px) {
      .sliders {
        padding-bottom: 72px;
      }
    }
  `,
})
export class DigitalAssetsHomeComponent {
  protected readonly types = ASSET_TYPES;
  protected readonly titles = [{ key: 'COMMON_PAGE_TITLES.DIGITAL_ASSETS', showSubMenuDisplayName: true }];
  protected readonly search = signal('');
  readonly #counts = linkedSignal<string, { readonly [type in AssetType]?: number }>({
    source: this.search,
    computation: () => ({}),
  });
  /** Undefined until all types are counted. */
  protected readonly found = computed(() => {
    const counts = ASSET_TYPES.map((type) => this.#counts()[type]);
    return counts.reduce((sum, count) => (sum === undefined || count === undefined ? undefined : sum + count), 0);
  });

  protected noteCount(type: AssetType, count: number): void {
    this.#counts.update((counts) => ({ ...counts, [type]: count }));
  }
}
