import type { LogAction } from '../../../records/action-history.ts';
import { sumOf } from '../../../records/amounts.ts';
import { date, lines, lookup, number, reference, text } from '../../../records/fields.ts';
import { core } from '../../../records/record-core.ts';
import type { LookupRef } from '../../../records/references.ts';
import { may, snapshotSpecs, type TimeRecord } from '../../workforce/time-record.ts';

export interface LoggedProject {
  work_project_id: number;
  work_project_name: string;
  work_project_short_name: string;
  work_project_number: string;
}

type LoggedItem<Word extends string> = Record<`work_${Word}_id`, number> &
  Record<`work_${Word}_${'number' | 'name' | 'short_name'}`, string>;

/** The hours of one task or of one ticket. */
export interface EffortLogDetail {
  work_task?: LoggedItem<'task'>;
  work_ticket?: LoggedItem<'ticket'>;
  hours_b: number;
  hours_nb: number;
  /** Never stored: pages add the two up. */
  hours_tot?: number;
  work_done_comment: string;
  internal_comment: string;
}

/** One person's hours on one project and day. */
export interface EffortLog extends TimeRecord {
  effort_log_date: string;
  work_project: LoggedProject;
  effort_log_details: EffortLogDetail[];
  effort_log_actions: LogAction[];
  project_hours_b: number;
  project_hours_nb: number;
  project_hours_tot: number;
  /** The person's totals over all logs of the day. */
  effort_log_status: { tot_hours_b: number; tot_hours_nb: number; tot_hours_tot: number };
  /** In the reply for one record, to those who may answer it: the type of an absence on its day. */
  absent?: LookupRef;
}

export const HOURS_OF_A_DAY = 24;
export const LONGEST_LINE_COMMENT = 1000;

type Hours = Pick<EffortLogDetail, 'hours_b' | 'hours_nb'>;

function totalsOf(details: readonly Hours[]): [billable: number, nonBillable: number, all: number] {
  const [billable, other] = [sumOf(details.map((one) => one.hours_b)), sumOf(details.map((one) => one.hours_nb))];
  return [billable, other, sumOf([billable, other])];
}

export function projectTotalsOf(details: readonly Hours[]) {
  const [project_hours_b, project_hours_nb, project_hours_tot] = totalsOf(details);
  return { project_hours_b, project_hours_nb, project_hours_tot };
}

export function dayTotalsOf(details: readonly Hours[]): EffortLog['effort_log_status'] {
  const [tot_hours_b, tot_hours_nb, tot_hours_tot] = totalsOf(details);
  return { tot_hours_b, tot_hours_nb, tot_hours_tot };
}

const named = (word: 'task' | 'ticket' | 'project') =>
  reference(`work${word}s`, {
    id: `work_${word}_id`,
    copy: Object.fromEntries(['short_name', 'name', 'number'].map((key) => [`work_${word}_${key}`, `${word}_${key}`])),
  });

export const effortLog = core<EffortLog>({
  path: 'workeffortlogs',
  page: 'WORK_EFFORT_LOGS',
  display: 'work_resource.work_resource_name',
  search: [
    'work_resource.work_resource_name',
    'work_project.work_project_name',
    'work_project.work_project_short_name',
  ],
  fields: {
    ...snapshotSpecs,
    effort_log_date: date({ required: true }),
    work_project: named('project'),
    effort_log_details: lines<EffortLogDetail>({
      fields: {
        work_task: named('task'),
        work_ticket: named('ticket'),
        hours_b: number({ decimals: true }),
        hours_nb: number({ decimals: true }),
        hours_tot: number({ decimals: true }),
        work_done_comment: text({ max: LONGEST_LINE_COMMENT }),
        internal_comment: text({ max: LONGEST_LINE_COMMENT }),
      },
      withoutIds: true,
    }),
    project_hours_b: number({ decimals: true }),
    project_hours_nb: number({ decimals: true }),
    project_hours_tot: number({ decimals: true }),
    status: lookup('WORK_EFFORT_LOG_STATUSES'),
  },
  actions: {
    EDIT: { when: may('edit') },
    DELETE: { when: may('remove') },
    respond: { right: 'RESPOND', who: may('approve'), when: may('respond') },
  },
  indexed: [
    'work_resource.work_resource_id',
    'supervisor.work_resource_id',
    'department_head.work_resource_id',
    'business_entity_name.lookup_id',
    'work_project.work_project_id',
    'effort_log_date',
    'status.lookup_name',
  ],
  period: { start: 'effort_log_date' },
  tiles: {
    TOTAL_EFFORT_LOGS: {},
    TOTAL_NOT_SUBMITTED: { 'status.lookup_name': 'CREATED' },
    TOTAL_AWAITING_ANSWER: { 'status.lookup_name': 'SUBMITTED' },
    TOTAL_LOGS_REJECTED: { 'status.lookup_name': 'REJECTED' },
  },
});
