import { Component, computed, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import type { GrowingList } from '../../framework/lists/growing-list.ts';

export interface PictureCard {
  readonly title: string;
  readonly line?: string;
  /** A folder and a name below the asset base. */
  readonly picture?: string | null;
  /** The name whose initials stand in for the picture; the title by default. */
  readonly initialsOf?: string;
}

/** People or teams as cards to open, with the list's skeleton, empty state, failure and load-more. */
@Component({
  selector: 'app-picture-cards',
  imports: [AvatarComponent, ListNoticeComponent, MatButtonModule, TranslatePipe],
  template: `
    <ul [class]="layout()" [attr.aria-busy]="state() === 'loading'">
      @for (row of rows(); track $index) {
        @let shown = card()(row);
        <li>
          <button type="button" (click)="opened.emit(row)">
            <app-avatar
              [attr.id]="thumbId() && thumbId()! + $index"
              [picture]="shown.picture"
              [name]="shown.initialsOf ?? shown.title"
            />
            <strong>{{ shown.title }}</strong>
            <span>{{ shown.line }}</span>
          </button>
        </li>
      }
      @if (state() === 'loading') {
        <li class="placeholder" aria-hidden="true"></li>
        <li class="placeholder" aria-hidden="true"></li>
      }
    </ul>
    @if (state() === 'failed') {
      <app-list-notice reason="failed" (retried)="paged()?.loadMore()" />
    } @else if (state() === 'ready' && !rows().length) {
      <app-list-notice reason="empty" [emptyText]="emptyText()" />
    } @else if (paged()?.hasMore()) {
      <button class="more" matButton="outlined" type="button" (click)="paged()!.loadMore()">
        {{ 'COMMON_BUTTONS.BUTTON_LOAD_MORE' | translate }}
      </button>
    }
  `,
  styles: `
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 9.375rem), 1fr));
      gap: 12px;
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li button {
      display: grid;
      align-content: start;
      justify-items: center;
      width: 100%;
      height: 100%;
      padding: 16px 8px;
      border: 1px solid var(--line-color);
      border-radius: var(--radius);
      background: none;
      color: inherit;
      overflow-wrap: anywhere;
      cursor: pointer;

      &:hover {
        background: var(--quiet-color);
      }
    }
    app-avatar {
      width: 88px;
      margin-bottom: 8px;
      font-size: 1.75rem;
    }
    span {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    .row {
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 9.375rem), 1fr));
      gap: 12px 0;

      button {
        padding-block: 8px;
        border: 0;
      }
      strong {
        font-size: 1.375rem;
      }
      li:not(:last-child) {
        border-inline-end: 1px solid var(--line-color);
      }
    }
    .placeholder {
      min-height: 168px;
      border-radius: var(--radius);
      background: var(--quiet-color);
    }
    .more {
      display: flex;
      margin: 16px auto 0;
    }
  `,
})
export class PictureCardsComponent<T> {
  readonly list = input.required<readonly T[] | Pick<GrowingList<T>, 'rows' | 'state' | 'hasMore' | 'loadMore'>>();
  readonly card = input.required<(row: T) => PictureCard>();
  /** A row spreads a few cards over the whole width, with dividers between them. */
  readonly layout = input<'grid' | 'row'>('grid');
  readonly emptyText = input<string>();
  /** With the card's position, the element id of its picture. */
  readonly thumbId = input<string>();
  readonly opened = output<T>();

  protected readonly paged = computed(() => {
    const list = this.list();
    return 'rows' in list ? list : undefined;
  });
  protected readonly rows = computed(() => this.paged()?.rows() ?? (this.list() as readonly T[]));
  protected readonly state = computed(() => this.paged()?.state() ?? 'ready');
}
