import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * Tells screen readers how many a search or a filter has found. Stands on the page before there is a count: what comes
 * together with its region isn't read out everywhere.
 */
@Component({
  selector: 'app-found-count',
  imports: [TranslatePipe],
  template: `
    @switch (count()) {
      @case (undefined) {}
      @case (0) {
        {{ 'COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND' | translate }}
      }
      @default {
        {{ (hasMore() ? 'LISTS.FOUND_MORE' : 'LISTS.FOUND') | translate: { count: count() } }}
      }
    }
  `,
  host: { class: 'visually-hidden', role: 'status' },
})
export class FoundCountComponent {
  /** Undefined while the list is read, where nothing narrows it, and where a notice stands in for the rows. */
  readonly count = input.required<number | undefined>();
  /** Others follow as the list is scrolled. */
  readonly hasMore = input(false);
}
