import { Component, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { Related } from '../../../../domain/media/asset-tags.ts';
import type { AssetType } from '../../../../domain/media/digital-asset.ts';
import { FoundCountComponent } from '../../../framework/table/found-count.component.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { assetPages } from './asset-pages.ts';
import { MediaCardComponent } from './media-card.component.ts';

/** The cards of all assets of a type, a page at a time. */
@Component({
  selector: 'app-media-grid',
  imports: [FoundCountComponent, ListNoticeComponent, MatButtonModule, MediaCardComponent, TranslatePipe],
  host: { '[attr.aria-busy]': "assets.state() === 'loading'" },
  template: `
    <div class="cards">
      @for (asset of assets.rows(); track asset._id) {
        <app-media-card [dataObject]="asset" [hasByline]="!!beside()" />
      } @empty {
        @if (assets.state() === 'loading') {
          <div class="skeleton"></div>
        }
      }
    </div>
    <app-found-count [count]="(search() && assets.total()) || undefined" />
    @if (assets.state() === 'failed') {
      <app-list-notice reason="failed" (retried)="assets.loadMore()" />
    } @else if (assets.total() === 0) {
      <app-list-notice
        [reason]="search() ? 'unmatched' : 'empty'"
        emptyText="COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND"
      />
    } @else if (assets.hasMore()) {
      <button matButton="outlined" type="button" (click)="assets.loadMore()">
        {{ 'COMMON_BUTTONS.BUTTON_LOAD_MORE' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--gap);
    }
    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 240px), 1fr));
      gap: 12px;
    }
    .skeleton {
      aspect-ratio: 5 / 4;
      border-radius: var(--radius);
      background: var(--quiet-color);
    }
    button {
      justify-self: center;
    }
  `,
})
export class MediaGridComponent {
  /** All types when not given. */
  readonly type = input<AssetType>();
  readonly related = input<Related>({});
  readonly search = input('');
  /** The id of the asset below which the cards stand. It is left out, and the cards name their creators. */
  readonly beside = input<number>();

  readonly assets = assetPages(() => ({
    type: this.type(),
    related: this.related(),
    search: this.search(),
    without: this.beside(),
  }));

  /** Undefined until the first page is there. */
  total(): number | undefined {
    return this.assets.total();
  }

  refresh(): Promise<void> {
    return this.assets.refresh();
  }
}
