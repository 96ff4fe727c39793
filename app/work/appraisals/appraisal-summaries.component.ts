import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { sumOf } from '../../../domain/records/amounts.ts';
import type {
  AppraisalAbsenceLine,
  AppraisalEffortLine,
  AppraisalWeekendLine,
  WorkAppraisal,
} from '../../../domain/work/appraisals/appraisal.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { Screen } from '../../core/screen.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import { LineTableComponent } from '../../framework/lines/line-table.component.ts';
import type { LineTable } from '../../framework/lines/line-table.ts';

type Labels = Readonly<Record<string, string>>;

/** Labels by field: first the texts, then the figures. */
const tableOf = (texts: Labels, figures: Labels) => ({
  columns: Object.entries({ ...texts, ...figures }).map(([field, header]) => ({
    field,
    header,
    class: field in figures ? 'text-end' : '',
  })),
  phone: Object.entries({ ...texts, ...figures }).map(([field, label]) => [label, field] as const),
  fields: [],
});

/** What the employee's time records say about the period. */
@Component({
  selector: 'app-appraisal-summaries',
  imports: [LineTableComponent],
  template: `
    <app-line-table
      class="efforts"
      title="WORK_APPRAISALS.EFFORTS"
      [table]="efforts"
      [entries]="effortLogsData()"
      [viewonly]="true"
    />
    <app-line-table
      title="WORK_APPRAISALS.ABSENCES"
      [table]="absences"
      [entries]="absenceLogsData()"
      [viewonly]="true"
    />
    <app-line-table title="WORK_APPRAISALS.WEEKENDS" [table]="weekends" [entries]="weekendsData()" [viewonly]="true" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 360px), 1fr));
      gap: var(--gap) 24px;
      align-items: start;
    }
    .efforts {
      grid-column: 1 / -1;
    }
  `,
})
export class AppraisalSummariesComponent {
  readonly record = input.required<WorkAppraisal>();
  readonly mode = input<Mode>();
  readonly #names = inject(LookupNames);
  readonly #texts = inject(TranslateService);

  protected readonly effortLogsData = computed(() => this.record().effort_log_details ?? []);
  protected readonly absenceLogsData = computed(() => this.record().absence_log_details ?? []);
  protected readonly weekendsData = computed(() => this.record().weekend_details ?? []);

  protected readonly efforts: LineTable<AppraisalEffortLine> = {
    ...tableOf(
      { number: 'WORK_APPRAISALS.WORK_TASK_TICKET_NUMBER', name: 'WORK_APPRAISALS.WORK_TASK_TICKET_NAME' },
      {
        bh: 'COMMON_TOTALS.TOTAL_BILLED_HOURS',
        nbh: 'COMMON_TOTALS.TOTAL_NON_BILLED_HOURS',
        th: 'COMMON_TOTALS.TOTAL_LOGGED_HOURS',
      },
    ),
    folded: inject(Screen).phoneWindow(),
    totals: (lines) =>
      Object.fromEntries((['bh', 'nbh', 'th'] as const).map((name) => [name, sumOf(lines.map((line) => line[name]))])),
  };
  protected readonly absences: LineTable<AppraisalAbsenceLine> = {
    ...tableOf(
      { type: 'WORK_ABSENCE_SETTINGS.WORK_ABSENCE_TYPE' },
      { absence_count: 'COMMON_TOTALS.TOTAL_ABSENCES_ABSENCES' },
    ),
    row: (line) => ({
      type: this.#names.lookupLanguageTranslations(line.absence_type.lookup_id) || line.absence_type_display_value,
    }),
  };
  protected readonly weekends: LineTable<AppraisalWeekendLine> = {
    ...tableOf({ type: 'WORK_APPRAISALS.WORK_WEEKEND_TYPE' }, { weekend_count: 'WORK_APPRAISALS.WORK_WEEKEND_COUNT' }),
    row: (line) => ({ type: this.#texts.instant(`WORK_APPRAISALS.${line.weekend_type_display_value.toUpperCase()}`) }),
  };
}
