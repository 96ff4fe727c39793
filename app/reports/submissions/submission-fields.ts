/*
 * Lays out the fields of a submission for the form that starts a run and for the view of one.
 * Three builders carry what a group has in common: `ofLastRun` for facts about the previous run,
 * `ofRun` for facts about the run in view, and `ofSchedule` for the schedule. The `$` fields show
 * or test values that were set when the form was opened. `scheduled` steers its section: a change
 * resets the count, and the other schedule fields lock while it is off.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { fullName } from '../../../domain/records/person.ts';
import type { ReportSubmission } from '../../../domain/reports/report-submission.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { KindField, KindLayout } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';

/**
 * Added to the opening time: a page opened at 10:00 proposes a schedule that ends at 12:00.
 */
const TWO_HOURS_MS = 7_200_000;
const LAST_RUN = 'REPORTS.LAST_RUN';
const SCHEDULE = 'REPORTS.SCHEDULE';

/** A schedule as it is first proposed: from when the page was opened, for two hours. */
export const firstSchedule = (opened: number) => ({
  schedule_start_date: new Date(opened).toISOString(),
  schedule_end_date: new Date(opened + TWO_HOURS_MS).toISOString(),
});

/**
 * Without a failure this returns undefined before `inject` is reached; with one it needs an
 * injection context. The whole failure is passed as parameters, so the text for a reason can
 * include its other properties.
 */
export const failureText = ({ failure }: Partial<Pick<ReportSubmission, 'failure'>>): string | undefined =>
  failure && (inject(TranslateService).instant(`REPORT_FAILURES.${failure.reason}`, failure) as string);

const ofLastRun = (label: string, format?: 'datetime'): KindField<ReportSubmission> => ({
  ...shown(label),
  view: { format },
  section: LAST_RUN,
  in: ['create'],
  // Without an earlier submission there is nothing to tell, so the fields of this group disappear
  // together.
  when: ({ values }) => !!values.$submittedAt,
});
const ofRun = (label: string): KindField<ReportSubmission> => ({ label, in: ['view'] });
/**
 * The fields of the schedule are sent even though they can be locked, so an unscheduled run also
 * reports its count of 0.
 */
const ofSchedule = (label: string): KindField<ReportSubmission> => ({
  label,
  section: SCHEDULE,
  send: true,
  // In a form the fields stay visible but locked while scheduling is off; in the view the
  // condition below removes them for an unscheduled run.
  locked: ({ values }) => !values.scheduled,
  when: ({ mode, values }) => mode !== 'view' || !!values.scheduled,
});

/**
 * A key is a path into the submission, so `report.report_name` reaches into the nested report,
 * while `$` keys name values that exist for the form.
 */
export const submissionFields: KindLayout<ReportSubmission> = {
  'report.report_name': shown('REPORTS.REPORT_NAME'),
  report_group: { ...shown('REPORTS.REPORT_GROUP'), view: { format: 'lookup' } },
  $description: { ...shown('COMMON_FIELDS.DESCRIPTION'), in: ['create'] },
  status: ofRun('COMMON_FIELDS.STATUS'),
  run_by: { ...shown<ReportSubmission>('REPORTS.RUN_BY', ({ record }) => fullName(record?.run_by)), in: ['view'] },
  due_at: { ...ofRun('REPORTS.DUE'), when: ({ values }) => values.status?.lookup_name === 'PENDING' },
  submission_start_date: ofRun('DASHBOARD.STARTED'),
  submission_end_date: ofRun('REPORTS.ENDED'),
  run_time: ofRun('REPORTS.RUN_DURATION'),
  recCount: ofRun('REPORTS.RECORD_COUNT'),
  failure: {
    ...shown<ReportSubmission>('REPORTS.FAILURE', ({ record }) => record && failureText(record)),
    in: ['view'],
    when: ({ values }) => !!values.failure,
    wide: true,
  },
  parameters: {
    label: 'REPORTS.PARAMETERS',
    section: 'REPORTS.PARAMETERS',
    // The dynamic import loads the component's code only when this field's control is asked for.
    control: () => import('./parameter-values.component.ts').then((file) => file.ParameterValuesComponent),
    // A report that asks for no parameters has an empty list, and its section is left out.
    when: ({ values }) => !!values.parameters?.length,
    send: true,
    readsItself: true,
    wide: true,
  },
  scheduled: {
    label: SCHEDULE,
    section: SCHEDULE,
    send: true,
    // In a first run this follows the report's flag. In a rerun it follows the earlier run as
    // well, so a rerun of an unscheduled one cannot be switched to a schedule.
    locked: ({ values }) => !values.$schedulable,
    // Switching on sets the count to 1 and proposes dates from the time the page was opened, which
    // replaces dates that were entered before. Switching off sets the count to 0 and leaves the
    // dates as they are.
    changed: ({ values }) =>
      values.scheduled
        ? { periodicity_count: 1, ...firstSchedule(values.$opened as number) }
        : { periodicity_count: 0 },
  },
  periodicity_count: ofSchedule('REPORTS.EVERY'),
  periodicity_type: { ...ofSchedule('REPORTS.PERIOD'), pick: 0 },
  interval_application: { ...ofSchedule('REPORTS.INTERVAL'), pick: 1 },
  schedule_start_date: ofSchedule('REPORTS.SCHEDULE_START'),
  schedule_end_date: ofSchedule('REPORTS.SCHEDULE_END'),
  $zone: {
    ...shown('REPORTS.TIME_ZONE', () => {
      // The description is preferred, and the code is shown when the description is empty.
      const { timeZoneDescription, timeZoneCode } = inject(DatesService).getLoginUserTimeZoneDateFormat();
      return timeZoneDescription || timeZoneCode;
    }),
    section: SCHEDULE,
    in: ['create'],
  },
  increment_date_param: ofSchedule('REPORTS.INCREMENT_DATE'),
  $runBy: ofLastRun('REPORTS.RUN_BY'),
  $submittedAt: ofLastRun('REPORTS.LAST_SUBMITTED', 'datetime'),
  $lastStart: ofLastRun('REPORTS.LAST_RUN_START_DATE', 'datetime'),
  $lastEnd: ofLastRun('REPORTS.LAST_RUN_END_DATE', 'datetime'),
};
