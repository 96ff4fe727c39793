/*
 * Turns history entries into the declaration of a view-only line table, with a variant of each
 * line for phones. Signals feed one computed declaration, so a new title, list or numbering
 * rebuilds it, while a press comes back as the entry and leaves as its index. Both that index and
 * the shown number rest on object identity: a copied entry would be emitted as -1 and numbered 0.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { LogAction } from '../../../domain/records/action-history.ts';
import { LineTableComponent } from '../lines/line-table.component.ts';
import type { LinesDeclaration } from '../lines/lines-declaration.ts';
import { ActionTexts } from './action-texts.ts';

/** The lines of an action history in their stored order: a table, and three lines each on a phone. */
@Component({
  selector: 'app-action-table',
  imports: [LineTableComponent],
  template: `
    <app-line-table
      [table]="table()"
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

  protected readonly table = computed((): LinesDeclaration<LogAction> => ({
    label: this.title(),
    fields: {
      $number: {
        label: '#',
        in: this.numbered() ? ['view'] : [],
        view: { text: ({ values }) => String(this.entries().indexOf(values as LogAction) + 1) },
      },
      action_date: { label: 'COMMON_FIELDS.DATE', view: { format: 'date' } },
      action_taken: { label: 'ACTION_HISTORY.ACTION', view: { format: 'lookup' } },
      acted_by: {
        label: 'ACTION_HISTORY.ACTED_BY',
        view: { text: ({ values }) => this.#display.of(values as LogAction).acted_by_display },
      },
      action_comment: { label: 'COMMON_FIELDS.NOTES' },
    },
    // Each part is its translated label and text, as in "Notes: done", and an empty text drops out
    // with its label, so no bare label or stray "; " remains. `table()` can be read here because
    // this runs after the computed has finished; during it, that would be a cycle.
    phone: (text) => {
      const said = (field: keyof LogAction) => {
        const label = this.table().fields[field]!.label;
        return text(field) && `${this.#texts.instant(label)}: ${text(field)}`;
      };
      const action = [said('action_taken'), said('acted_by')].filter(Boolean).join('; ');
      return [said('action_date'), action, said('action_comment')].filter(Boolean);
    },
  }));
}
