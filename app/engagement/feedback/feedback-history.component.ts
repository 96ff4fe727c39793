/*
 * Shows the actions taken on a feedback as a table of date, action and person. The rows are
 * computed from the record and follow it whenever it changes, in the order in which the record
 * holds them. A record without actions gets a single row saying that nothing has happened yet.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { showDate } from '../../../domain/dates/date-text.ts';
import { moved } from '../../../domain/dates/utc-offset.ts';
import type { Feedback } from '../../../domain/engagement/feedback/feedback.ts';
import { listedName } from '../../../domain/records/person.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { Mode } from '../../framework/forms/form-context.ts';

/**
 * In the action column pre-line keeps the line breaks of the text, and a long word without spaces
 * is broken so that it can't widen the table.
 */
@Component({
  selector: 'app-feedback-history',
  imports: [TranslatePipe],
  template: `
    <table>
      <thead>
        <tr>
          <th scope="col">{{ 'COMMON_FIELDS.DATE' | translate }}</th>
          <th scope="col">{{ 'NEW_VARIABLES.ACTION_TAKEN' | translate }}</th>
          <th scope="col">{{ 'ACTION_HISTORY.ACTED_BY' | translate }}</th>
        </tr>
      </thead>
      <tbody>
        @for (row of rows(); track $index) {
          <tr>
            <td>{{ row.date }}</td>
            <td class="action">{{ row.action }}</td>
            <td>{{ row.by }}</td>
          </tr>
        } @empty {
          <tr>
            <td colspan="3">{{ 'FEEDBACK.NOTHING_YET' | translate }}</td>
          </tr>
        }
      </tbody>
    </table>
  `,
  styles: `
    table {
      width: 100%;
      border-collapse: collapse;
      font-size: 0.875rem;
    }
    th,
    td {
      padding: 8px;
      border-bottom: 1px solid var(--line-color);
      text-align: start;
      vertical-align: top;
    }
    th {
      background: var(--table-header-bg-color);
      font-weight: 600;
    }
    .action {
      width: 55%;
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class FeedbackHistoryComponent {
  /**
   * Its actions must be a list, though it may be empty.
   */
  readonly record = input.required<Feedback>();
  readonly mode = input<Mode>();
  readonly #dates = inject(DatesService);

  /**
   * The date is first moved by the offset that DatesService gives and only then written out,
   * because the pattern carries no zone that would tell the reader which time is meant.
   */
  protected readonly rows = computed(() =>
    this.record().actions.map(({ action_taken, action_taken_date, action_taken_by }) => ({
      date: showDate(moved(new Date(action_taken_date), this.#dates.ownOffset()), 'DD-MMM-YYYY HH:mm'),
      action: action_taken,
      by: listedName(action_taken_by),
    })),
  );
}
