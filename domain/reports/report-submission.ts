/*
 * Describes one run of a report and the report as a reader sees it with a run of theirs. A
 * submission copies the script and the parameters with their values, so it can run without going
 * back to the definition. It also holds the schedule, from which nextRun works out the due time
 * and parameters of the run that follows. Its rules check the schedule only when the scheduled
 * flag is set. The status starts at PENDING, and the one transition listed here cancels a run that
 * is pending or running.
 */
import { datetime, flag, list, lookup, number, object, text, unstored } from '../records/fields.ts';
import { endsAfter } from '../records/period-rules.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, NamedPerson, TenantRecord } from '../records/references.ts';
import { NOT_VALID } from '../records/rules.ts';
import { workflow } from '../records/workflow.ts';
import type { ReportDefinition, ReportParameter } from './report-definition.ts';
import { isKnownPeriod } from './schedule.ts';

export type RunStatus = 'PENDING' | 'RUNNING' | 'COMPLETED' | 'CANCELLED' | 'FAILED';

export interface SubmittedParameter extends ReportParameter {
  report_parameter_id?: number;
  /** As the query takes it: a list's id, a date's day as "2026-03-31". */
  param_value?: string;
  /**
   * When a schedule moves a date on, nextRun writes the new day both here and in param_value, so
   * the two stay alike.
   */
  parameter_value?: string;
  /** The name of a list's chosen option. */
  parameter_display_value?: string;
}

/** One run of a report. A schedule queues its next run when this one is completed. */
export interface ReportSubmission extends TenantRecord {
  report_id: number;
  report: { report_id: number; report_name: string };
  report_group?: LookupRef;
  /** The script's JSON part, as it was when the report was submitted. */
  report_query: string;
  parameters: SubmittedParameter[];
  scheduled: boolean;
  /**
   * From 0 to 999, but a scheduled run needs a whole number of at least 1. So 0 passes on a single
   * run, while 0 and 1.5 are both refused on a scheduled one.
   */
  periodicity_count?: number;
  /**
   * A scheduled run needs a name that isKnownPeriod accepts: HOURS, DAYS, WEEKS or MONTHS. With
   * another name nextRun would find no length for the period and end the series.
   */
  periodicity_type?: LookupRef;
  /**
   * Only FROM_THE_END_OF_THE_LAST_RUN counts from the time a run ended. Another value, or none,
   * counts from due_at, which keeps the series at its hour however long a run takes.
   */
  interval_application?: LookupRef;
  schedule_start_date?: string;
  /**
   * A schedule that is already over when it is saved is refused. A following run that is due
   * exactly at this time is still queued; one due later is not.
   */
  schedule_end_date?: string;
  /**
   * The switch for the whole run. A date moves on only if its parameter has
   * auto_increment_date_param as well.
   */
  increment_date_param: boolean;
  status: LookupRef;
  run_by: NamedPerson;
  /** The enterprise that the person was signed in to, which decides their rights, and their language. */
  run_as: { enterprise_id: number; language: string };
  language?: string;
  /**
   * The planned time, not the time the run began. The next run is counted from here unless the
   * interval counts from the end.
   */
  due_at: string;
  attempts?: number;
  submission_start_date?: string;
  submission_end_date?: string;
  /** "00:01:07" */
  run_time?: string;
  recCount?: number;
  report_dump_path?: string;
  report_dump_name?: string;
  failure?: { reason: 'QUERY' | 'RIGHTS' | 'SIZE' | 'INTERRUPTED' | 'SERVER'; detail?: string };
}

/**
 * Makes the count and the period required only for a schedule. Records may be partial here, and a
 * missing flag counts as not scheduled.
 */
const isScheduled = ({ scheduled }: Partial<ReportSubmission>) => scheduled === true;

export const reportSubmission = core<ReportSubmission>({
  path: 'reportsubmissions',
  display: 'report.report_name',
  search: ['report.report_name', 'run_by.f_name', 'run_by.l_name'],
  page: 'REPORTS',
  fields: {
    report_id: number({ required: true }),
    parameters: list(),
    language: unstored(),
    scheduled: flag(false),
    periodicity_count: number({ min: 0, max: 999, required: isScheduled }),
    periodicity_type: lookup('REPORT_SUB_PERIODICITY_TYPES', { required: isScheduled }),
    interval_application: lookup('REPORT_SUB_INTERVAL_APPLICATION'),
    schedule_start_date: datetime(),
    schedule_end_date: datetime(),
    increment_date_param: flag(false),
    status: lookup('REPORT_RUN_STATUSES'),
    due_at: datetime({ owned: true }),
    submission_start_date: datetime({ owned: true }),
    submission_end_date: datetime({ owned: true }),
    report: object({ owned: true }),
    report_group: object({ owned: true }),
    report_query: text({ owned: true }),
    run_by: object({ owned: true }),
    run_as: object({ owned: true }),
    attempts: number({ owned: true }),
    run_time: text({ owned: true }),
    recCount: number({ owned: true }),
    report_dump_path: text({ owned: true }),
    report_dump_name: text({ owned: true }),
    failure: object({ owned: true }),
  },
  rules: [
    endsAfter('schedule_start_date', 'schedule_end_date', { or: 'sameTime' }),
    ({ scheduled, periodicity_count: count }) =>
      scheduled && !(Number.isInteger(count) && count! > 0)
        ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK_VALUE', field: 'periodicity_count' }
        : undefined,
    ({ scheduled, periodicity_type: type }) =>
      scheduled && type && !isKnownPeriod(type.lookup_name)
        ? { text: NOT_VALID, field: 'periodicity_type' }
        : undefined,
    ({ scheduled, schedule_end_date: end }, { now }) =>
      scheduled && end && new Date(end) < now
        ? { text: 'REPORTS.SCHEDULE_OVER', field: 'schedule_end_date' }
        : undefined,
  ],
  indexed: ['report.report_id', 'status.lookup_name', 'due_at'],
  workflow: workflow<ReportSubmission, RunStatus>({
    field: 'status',
    lookup: 'REPORT_RUN_STATUSES',
    start: 'PENDING',
    transitions: {
      cancel: { from: ['PENDING', 'RUNNING'], to: 'CANCELLED', who: ['CANCEL'], body: { status: 'CANCELLED' } },
    },
  }),
});

/**
 * Also takes a Report, whose status may hold no lookup because there is no run to show; that gives
 * false before lookup_name is read. The two names are the same ones that the cancel transition
 * starts from.
 */
export const isOpenRun = ({ status }: { readonly status: LookupRef | '' }): boolean =>
  !!status && ['PENDING', 'RUNNING'].includes(status.lookup_name);

/**
 * Reads the lookup without a guard, so it needs a submission that has its status. hasDumpFor adds
 * to this that the run was made by the same profile.
 */
export const isCompletedRun = ({ status }: ReportSubmission): boolean => status.lookup_name === 'COMPLETED';
/** A workbook holds what its submitter could list, which may be more than an administrator can. */
export const hasDumpFor = (run: ReportSubmission, profileId: number): boolean =>
  isCompletedRun(run) && run.run_by.user_profile_id === profileId;

/** A report that can be run, with the latest of its runs that the reader may see. */
export interface Report extends ReportDefinition {
  status: LookupRef | '';
  submittedAt?: string;
  start_date?: string;
  end_date?: string;
  run_time?: string;
  recCount?: number;
  run_by?: NamedPerson;
  /** Of the reader's own run, once it has a file. */
  report_dump_path?: string;
  report_dump_name?: string;
  submissionData: Partial<
    Pick<
      ReportSubmission,
      'schedule_start_date' | 'schedule_end_date' | 'periodicity_count' | 'increment_date_param' | 'due_at'
    >
  > & { submittedAt?: string };
}

/**
 * A second core for the list of reports, with few fields and no rules or workflow of its own,
 * since the definition and the submission have theirs.
 */
export const report = core<Report>({
  path: 'reports',
  display: 'report_name',
  page: 'REPORTS',
  fields: {
    report_group: lookup('APPLICATION_NAMES', { required: true, fixed: true }),
    submittedAt: datetime(),
    start_date: datetime(),
    end_date: datetime(),
  },
});
