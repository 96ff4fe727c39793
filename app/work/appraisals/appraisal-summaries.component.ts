/*
 * Shows three read-only tables of an appraisal: efforts across the full width, then absences and
 * weekends side by side where there is room. Each table pairs a fixed declaration of its columns
 * with entries computed from the record, so a new record changes the entries and leaves the
 * declarations alone. Missing efforts or weekends show as an empty table, while missing absences
 * take their table away.
 */
import { Component, computed, inject, input } from '@angular/core';
import type {
  AppraisalAbsenceLine,
  AppraisalEffortLine,
  AppraisalWeekendLine,
  WorkAppraisal,
} from '../../../domain/work/appraisals/appraisal.ts';
import { Screen } from '../../core/screen.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import { LineTableComponent } from '../../framework/lines/line-table.component.ts';
import type { LinesDeclaration } from '../../framework/lines/lines-declaration.ts';

/**
 * A column shown as a number. `as const` keeps the format as the literal 'number' instead of
 * widening it to any string.
 */
const figure = (label: string) => ({ label, view: { format: 'number' } }) as const;

/** What the employee's time records say about the period. */
@Component({
  selector: 'app-appraisal-summaries',
  imports: [LineTableComponent],
  template: `
    <app-line-table class="efforts" [table]="efforts" [entries]="effortLogsData()" [viewonly]="true" />
    @if (absenceLogsData(); as entries) {
      <app-line-table [table]="absences" [entries]="entries" [viewonly]="true" />
    }
    <app-line-table [table]="weekends" [entries]="weekendsData()" [viewonly]="true" />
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

  protected readonly effortLogsData = computed(() => this.record().effort_log_details ?? []);
  /**
   * Has no fallback to an empty list, unlike its neighbours, because the template tests it.
   * Without details the table is left out, but an empty list is truthy and still shows the table.
   */
  protected readonly absenceLogsData = computed(() => this.record().absence_log_details);
  protected readonly weekendsData = computed(() => this.record().weekend_details ?? []);

  /**
   * The three columns of hours are also the ones summed up in `totals`, so a name there has to
   * match a key in `fields`. `inject` works here because field initialisers run in the injection
   * context; the screen is asked once, when the component is created.
   */
  protected readonly efforts: LinesDeclaration<AppraisalEffortLine> = {
    label: 'WORK_APPRAISALS.EFFORTS',
    fields: {
      number: { label: 'WORK_APPRAISALS.WORK_TASK_TICKET_NUMBER' },
      name: { label: 'WORK_APPRAISALS.WORK_TASK_TICKET_NAME' },
      bh: figure('COMMON_TOTALS.TOTAL_BILLED_HOURS'),
      nbh: figure('COMMON_TOTALS.TOTAL_NON_BILLED_HOURS'),
      th: figure('COMMON_TOTALS.TOTAL_LOGGED_HOURS'),
    },
    totals: ['bh', 'nbh', 'th'],
    folded: inject(Screen).phoneWindow(),
  };
  protected readonly absences: LinesDeclaration<AppraisalAbsenceLine> = {
    label: 'WORK_APPRAISALS.ABSENCES',
    fields: {
      absence_type: { label: 'WORK_ABSENCE_SETTINGS.WORK_ABSENCE_TYPE' },
      absence_count: figure('COMMON_TOTALS.TOTAL_ABSENCES_ABSENCES'),
    },
  };
  /**
   * The weekend type is turned into a translation key in capitals: a value of 'worked' gives
   * `WORK_APPRAISALS.WORKED`. A new type therefore needs a text under that key.
   */
  protected readonly weekends: LinesDeclaration<AppraisalWeekendLine> = {
    label: 'WORK_APPRAISALS.WEEKENDS',
    fields: {
      weekend_type_display_value: {
        label: 'WORK_APPRAISALS.WORK_WEEKEND_TYPE',
        view: { text: ({ values }) => `WORK_APPRAISALS.${values.weekend_type_display_value?.toUpperCase()}` },
      },
      weekend_count: figure('WORK_APPRAISALS.WORK_WEEKEND_COUNT'),
    },
  };
}
