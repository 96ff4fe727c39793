/*
 * Shows a fan's followed people or teams as a grid of tiles that grows page by page. The two
 * inputs decide what is read: they are turned into a kind and a fan's id, GrowingList asks
 * Following for one page at a time, and its state selects what stands under the grid. A failure
 * offers another try, further pages offer a button, and a total of 0 shows the empty notice.
 */
import { Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { FollowedKind } from '../../../../domain/sports/teams/follow.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { GrowingList } from '../../../framework/lists/growing-list.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { FollowedTileComponent } from './followed-tile.component.ts';
import { Following } from './following.ts';

/**
 * The limit sent with each page; it has to stay the same from page to page, or the pages would
 * overlap or leave gaps.
 */
const PAGE_SIZE = 24;

/** All the people or teams that a fan follows. */
@Component({
  selector: 'app-fan-following-list',
  imports: [FollowedTileComponent, ListNoticeComponent, MatButtonModule, PageheaderComponent, TranslatePipe],
  template: `
    <app-pageheader
      pageName="FANS"
      [pageTitle]="[{ key: 'FANS.PAGE' }, { key: '', value: '-' }, { key: 'FANS.' + kind().toUpperCase() }]"
    />
    <div class="card" [class.skeleton]="list.state() === 'loading' && !list.rows().length">
      <div class="grid">
        @for (entry of list.rows(); track entry.id) {
          <app-followed-tile [entry]="entry" />
        }
      </div>
      @if (list.state() === 'failed') {
        <app-list-notice reason="failed" (retried)="list.loadMore()" />
      } @else if (list.hasMore()) {
        <button matButton type="button" (click)="list.loadMore()">
          {{ 'COMMON_BUTTONS.BUTTON_LOAD_MORE' | translate }}
        </button>
      } @else if (list.total() === 0) {
        <app-list-notice reason="empty" [emptyText]="'FANS.NO_' + kind().toUpperCase()" />
      }
    </div>
  `,
  styleUrl: '../../../framework/views/record-page.scss',
  styles: `
    .grid {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 5.75rem), 1fr));
      gap: 12px;
    }
  `,
})
export class FanFollowingListComponent {
  /**
   * The link in FollowedSliderComponent passes query parameters with the names of these two
   * inputs, so a rename has to be made in both places.
   */
  readonly assettype = input<string>();
  readonly fanId = input<string>();
  readonly #following = inject(Following);

  /**
   * Anything but 'teams', a missing value included, counts as 'users'. The upper-cased kind also
   * completes the text keys, as in FANS.TEAMS.
   */
  protected readonly kind = computed((): FollowedKind => (this.assettype() === 'teams' ? 'teams' : 'users'));
  protected readonly list = new GrowingList({
    // Without a fan's id there is nothing to ask for, so no parameters are given.
    params: () => (this.fanId() ? ([this.kind(), this.fanId()!] as const) : undefined),
    read: ([kind, fanId], page) => this.#following.read(kind, fanId, page, PAGE_SIZE),
    key: ({ id }) => id,
    log: ['FanFollowingListComponent', 'read'],
  });
}
