import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { LogAction } from '../../../domain/records/action-history.ts';
import { LineTableComponent } from '../lines/line-table.component.ts';
import type { LineTable } from '../lines/line-table.ts';
import { ActionTexts } from './action-texts.ts';

const COLUMNS = [
  { header: 'COMMON_FIELDS.DATE', field: 'date_display' },
  { header: 'ACTION_HISTORY.ACTION', field: 'action_display' },
  { header: 'ACTION_HISTORY.ACTED_BY', field: 'acted_by_display' },
  { header: 'COMMON_FIELDS.NOTES', field: 'comment_display' },
] as const;

/** The lines of an action history in their stored order: a table, and three lines each on a phone. */
@Component({
  selector: 'app-action-table',
  imports: [LineTableComponent],
  template: `
    <app-line-table
      [table]="table()"
      [title]="title()"
      [entries]="entries()"
      [viewonly]="true"
      [message]="message()"
      (tapped)="chosen.emit(entries().indexOf($event))"
    />
  `,
})
export class ActionTableComponent {
  readonly entries = input.required<readonly LogAction[]>();
  readonly title = input('');
  readonly numbered = input(false, { transform: booleanAttribute });
  readonly message = input('');
  /** The index of the line that was pressed. */
  readonly chosen = output<number>();
  readonly #display = inject(ActionTexts);
  readonly #texts = inject(TranslateService);

  protected readonly table = computed((): LineTable<LogAction> => {
    const entries = this.entries();
    return {
      columns: [...(this.numbered() ? [{ header: '#', field: 'sno' }] : []), ...COLUMNS],
      row: (entry) => ({ ...this.#display.of(entry), sno: entries.indexOf(entry) + 1 }),
      phone: (row) => {
        const [date, action, actor, notes] = COLUMNS.map(({ header, field }) =>
          row[field] ? `${this.#texts.instant(header)}: ${String(row[field])}` : '',
        );
        return [date!, [action, actor].filter(Boolean).join('; '), notes!].filter(Boolean);
      },
      fields: [],
    };
  });
}
