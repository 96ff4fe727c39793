/*
 * Declares the submissions of a report: how they are listed, started, run again, cancelled and
 * downloaded. A first run and a rerun both start from `opened`, which joins the report's present
 * definition with the values of an earlier run, if there is one. The names with a leading `$` that
 * it sets are read by the form's fields, for display and for conditions. The list stays live while
 * a row is under way, and `statusText` gives the reason for a failure or the time that a waiting
 * run is due.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { fullName } from '../../../domain/records/person.ts';
import { askedParameters } from '../../../domain/reports/report-definition.ts';
import {
  hasDumpFor,
  isCompletedRun,
  isOpenRun,
  report,
  reportSubmission,
  type Report,
  type ReportSubmission,
  type SubmittedParameter,
} from '../../../domain/reports/report-submission.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import { whileAnyRow } from '../../framework/lists/polling.ts';
import { isUnderWay } from './reports.ts';
import { failureText, firstSchedule, submissionFields } from './submission-fields.ts';
import { saveWorkbook } from './workbook.ts';

const BASE = '/reports/:parentId/submissions';

/** The report's parameters as they are defined now, with the values of an earlier run or else their defaults. */
const firstValues = (of: Report, earlier: readonly SubmittedParameter[] = []): SubmittedParameter[] =>
  askedParameters(of).map((one) => {
    // Name and type must both match. If a parameter kept its name but changed from a number to a
    // date, the old value would not fit the new control, so it counts as unknown and the default
    // is used.
    const known = earlier.find(
      ({ parameter_name, parameter_type }) =>
        parameter_name === one.parameter_name && parameter_type.lookup_id === one.parameter_type.lookup_id,
    );
    // The default is for unknown parameters only. A known one whose earlier value was null becomes
    // an empty string, so what was left blank stays blank in a rerun.
    const value = (known ? known.param_value : one.default_value) ?? '';
    // Taken from the same source as the value, so that the text on display cannot belong to a
    // different choice.
    const parameter_display_value = known ? known.parameter_display_value : one.default_value_to_display;
    // The present definition is spread first and the values are laid over it, so limits, labels
    // and the mandatory flag are those of today even in a rerun.
    return {
      ...one,
      report_parameter_id: one._id,
      param_value: value,
      parameter_value: value,
      parameter_display_value,
    };
  });

function opened(of: Report, earlier?: ReportSubmission) {
  // One reading of the clock serves both the proposed dates and `$opened`, from which the form
  // proposes the same dates again when `scheduled` is switched on.
  const now = Date.now();
  // The report's flag has the last word: an earlier scheduled run of a report that may no longer
  // be scheduled starts unscheduled, with a count of 0. Otherwise a first run starts scheduled
  // with a count of 1, and a rerun follows the earlier run and its count.
  const scheduled = of.schedulable_flag && (earlier?.scheduled ?? true);
  // The dates are fresh even in a rerun, since nothing below overrides `firstSchedule`.
  // `$schedulable` is narrower in a rerun: if the earlier run was unscheduled it is false, which
  // locks the switch in the form.
  return {
    ...firstSchedule(now),
    report: { report_id: of._id, report_name: of.report_name },
    report_group: of.report_group,
    parameters: firstValues(of, earlier?.parameters),
    scheduled,
    periodicity_count: scheduled ? (earlier?.periodicity_count ?? 1) : 0,
    increment_date_param: (earlier ?? of.submissionData).increment_date_param === true,
    $opened: now,
    $description: of.description,
    $schedulable: earlier ? scheduled : of.schedulable_flag,
    $runBy: fullName((earlier ?? of).run_by),
    $submittedAt: earlier?.createdAt ?? of.submittedAt,
    $lastStart: earlier ? earlier.submission_start_date : of.start_date,
    $lastEnd: earlier ? earlier.submission_end_date : of.end_date,
  };
}

/** A failed run says why, and a waiting one until when. */
function statusText(run: ReportSubmission): string | undefined {
  if (run.failure) return failureText(run);
  // Only a pending run with its due time still ahead gets this text; once the time has passed, the
  // function returns undefined. A date that cannot be parsed gives NaN, for which the comparison
  // is false, so such a run goes on to the text.
  if (run.status.lookup_name !== 'PENDING' || Date.parse(run.due_at) <= Date.now()) return undefined;
  const due = inject(DatesService).dbTimezoneFormatWithHours(run.due_at);
  return inject(TranslateService).instant('REPORTS.PENDING_UNTIL', { due }) as string;
}

export const reportSubmissions = kind(reportSubmission, {
  page: 'REPORT_SUBMISSIONS',
  rightsPage: 'REPORTS',
  title: 'COMMON_PAGE_TITLES.SUBMISSIONS',
  recordTitle: 'REPORTS.SUBMISSION',
  module: 'reports',
  base: BASE,
  paths: {
    list: `${BASE}/list`,
    create: '/reports/:parentId/reportsubmission-create',
    rerun: '/reports/:id/reportsubmission-rerun',
  },
  parent: under(report, { key: 'report.report_id' }),
  fields: submissionFields,
  actions: {
    CANCELLED: {
      action: 'cancel',
      label: 'REPORTS.CANCEL_RUN',
      // Cancelling sends these two properties of the run and not the whole record.
      send: ({ report, enterprise }) => ({ report, enterprise }),
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
      view: true,
      logAs: 'cancelReportGeneration',
    },
    DOWNLOAD_REPORT: {
      label: 'COMMON_BUTTONS.BUTTON_DOWNLOAD',
      icon: 'file-arrow-down',
      right: true,
      // Whether there is a file to offer depends on the person as well as on the run, hence `me`.
      when: (run, { me }) => hasDumpFor(run, me),
      ask: (run) => [
        { name: '$report', ...shown('REPORTS.REPORT_NAME', () => run.report.report_name) },
        { name: '$runBy', ...shown('REPORTS.RUN_BY', () => fullName(run.run_by)) },
        {
          name: '$file',
          ...shown('REPORTS.FILE', () => `${run.report_dump_path}/${run.report_dump_name}`),
          wide: true,
        },
      ],
      send: saveWorkbook,
      after: 'stay',
      view: true,
    },
    REBOOK: {
      label: 'COMMON_BUTTONS.RERUN',
      icon: 'rotate-right',
      right: 'GENERATE',
      // A run that is still open cannot be started again. The sheet asks for more than that: its
      // button needs a completed run.
      when: (run) => !isOpenRun(run),
      go: (run, { pathTo }) => pathTo('rerun', run),
      sheet: { label: 'COMMON_BUTTONS.BUTTON_GENERATE', when: isCompletedRun },
      view: true,
    },
    VIEW: {},
  },
  list: {
    columns: 'getreportsubmissionColumnHeaders',
    rowPage: 'Report_submissions',
    cells: { run_by: ({ run_by }) => fullName(run_by), status: statusText, 'status.lookup_id': statusText },
    lines: ['status', ['createdAt', 'run_by']],
    wraps: true,
    track: 'REPORTSUBMISSION_LISTING',
    empty: 'REPORTS.NO_SUBMISSIONS',
    live: whileAnyRow<ReportSubmission>(({ status, due_at }) => isUnderWay(status, due_at)),
  },
  create: {
    track: 'REPORTSUBMISSION_CREATE',
    start: ({ parent }) => opened(parent as Report),
    order: ['parameters'],
    // The report is held as a nested object in the form, and its id is taken out here. The
    // language is read at the time of sending, so a switch made while the form was open counts.
    body: ({ values }) => ({
      report_id: values.report?.report_id,
      language: inject(TranslateService).getCurrentLang(),
    }),
    toast: 'COMMON_VALIDATION_MESSAGES.VALID_REPORT_IS_UNDER_PROGRESS_STATUS',
  },
  variants: {
    rerun: {
      saves: 'create',
      label: 'REPORTS.RERUN',
      right: 'GENERATE',
      track: 'REPORTSUBMISSION_RERUN',
      title: ({ report }) => report.report_name,
      // The run's report is fetched by its id, because `opened` needs the full definition with the
      // parameters as they are now. `inject` is evaluated before the first `await`, while the
      // injection context still holds; after it, the call would throw.
      start: async ({ record }) =>
        opened(await inject(Collections).of(report).get(record!.report.report_id, [], true), record),
    },
  },
  view: { track: 'REPORTSUBMISSION_VIEW' },
});
