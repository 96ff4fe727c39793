import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { FollowedKind } from '../../../../domain/sports/teams/follow.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { FollowedTileComponent } from './followed-tile.component.ts';
import { Following, type ShownEntry } from './following.ts';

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
    <div class="card" [class.skeleton]="state() === 'loading' && !entries().length">
      <div class="grid">
        @for (entry of entries(); track entry.id) {
          <app-followed-tile [entry]="entry" />
        }
      </div>
      @if (state() === 'failed') {
        <app-list-notice reason="failed" (retried)="loadMore()" />
      } @else if (state() === 'more') {
        <button matButton type="button" (click)="loadMore()">
          {{ 'COMMON_BUTTONS.BUTTON_LOAD_MORE' | translate }}
        </button>
      } @else if (state() === 'complete' && !entries().length) {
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
  readonly assettype = input<string>();
  readonly fanId = input<string>();
  readonly #following = inject(Following);

  protected readonly kind = computed((): FollowedKind => (this.assettype() === 'teams' ? 'teams' : 'users'));
  protected readonly entries = signal<readonly ShownEntry[]>([]);
  protected readonly state = signal<'loading' | 'more' | 'complete' | 'failed'>('loading');

  constructor() {
    effect(() => {
      this.kind();
      this.fanId();
      this.entries.set([]);
      untracked(() => void this.loadMore());
    });
  }

  protected async loadMore(): Promise<void> {
    const [fanId, before] = [this.fanId(), this.entries()];
    if (!fanId) return this.state.set('complete');
    const page = Math.floor(before.length / PAGE_SIZE) + 1;
    this.state.set('loading');
    const reply = await this.#following.read(this.kind(), fanId, page, PAGE_SIZE).catch(() => undefined);
    // The address has changed meanwhile.
    if (before !== this.entries()) return;
    if (reply) this.entries.set([...before, ...reply.entries]);
    this.state.set(!reply ? 'failed' : page < reply.pages ? 'more' : 'complete');
  }
}
