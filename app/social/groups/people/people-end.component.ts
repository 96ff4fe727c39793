/*
 * Draws the foot of a people list from one PeoplePages object that the parent hands in. A notice
 * wins over the loading placeholder, and that over a one-pixel strip which calls doInfinite() for
 * the next page when it comes near the view. A retry from the notice takes the same call. Once no
 * page is left, only the count can still stand here.
 */
import { Component, input } from '@angular/core';
import { FoundCountComponent } from '../../../framework/table/found-count.component.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { NearViewDirective } from '../../../framework/table/near-view.directive.ts';
import type { PeoplePages } from './people-pages.ts';

/** What follows the people of a list: the next page when it comes near, or why there is none. */
@Component({
  selector: 'app-people-end',
  imports: [FoundCountComponent, ListNoticeComponent, NearViewDirective],
  template: `
    <app-found-count [count]="pages().found() || undefined" />
    @if (pages().notice(); as reason) {
      <app-list-notice [reason]="reason" emptyText="GROUPS.NOBODY_HERE" (retried)="pages().doInfinite()" />
    } @else if (pages().isLoading()) {
      <div aria-busy="true">
        @for (line of [1, 2, 3]; track line) {
          <div class="line"><i></i><span></span></div>
        }
      </div>
    } @else if (pages().maxPages()) {
      <div class="more" (appNearView)="pages().doInfinite()"></div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .more {
      height: 1px;
    }
    .line {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: 12px 16px;
    }
    i,
    span {
      border-radius: 24px;
      background: var(--line-color);
    }
    i {
      width: 44px;
      height: 44px;
    }
    span {
      width: 40%;
      height: 12px;
    }
  `,
})
export class PeopleEndComponent {
  /**
   * Has to be the very instance that feeds the rows of the list, since doInfinite() extends that
   * list.
   */
  readonly pages = input.required<PeoplePages>();
}
