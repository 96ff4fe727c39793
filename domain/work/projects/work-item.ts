import { dayIn } from '../../dates/utc-offset.ts';
import { date, datetime, lookup, text } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core, coreFor, type RecordCore } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { dayOf } from '../workforce/time-record.ts';
import { assignmentLines, type ResourceAssignment } from './resource-assignment.ts';
import { figureSpecs, type WorkFigures } from './work-figures.ts';
import { type ClientRef, clientRef, type ProjectRef, projectRef } from './work-project.ts';

/** Tasks and tickets differ in nothing but this word, with which their own fields and lookups are named. */
export type ItemWord = 'task' | 'ticket';

/** What tasks and tickets call alike. */
export interface WorkItem extends TenantRecord, WorkFigures {
  project: ProjectRef;
  /** The project's. */
  client?: ClientRef;
  department: LookupRef;
  target_start_date?: string | null;
  target_delivery_date?: string | null;
  actual_start_date?: string | null;
  actual_delivery_date?: string | null;
  /** The latest day for which hours were logged. */
  last_worked_date?: string | null;
  resource_assignments: ResourceAssignment[];
}

type Text = 'number' | 'name' | 'short_name' | 'description';
type Code = 'type' | 'category' | 'severity' | 'priority' | 'status' | 'on_track_status';
type Named<W extends ItemWord> = Record<`${W}_${Text}`, string> & Record<`${W}_${Code}`, LookupRef>;

export interface WorkTask extends WorkItem, Named<'task'> {}
export interface WorkTicket extends WorkItem, Named<'ticket'> {}

/** The name of a task's or a ticket's own field. Code that serves both is typed as if for tasks. */
export const itemField = <F extends Text | Code>(word: ItemWord, field: F) => `${word}_${field}` as `task_${F}`;

/** Whether the person may log hours of `day`: any day up to the end of an assignment that has begun by now. */
export function isAssigned(
  { resource_assignments = [] }: WorkItem,
  resourceId: number,
  day: string,
  { now, utcOffset }: { now: Date; utcOffset?: number },
): boolean {
  const dayAt = (time: string) => dayIn(new Date(time), utcOffset);
  return resource_assignments.some(
    ({ work_resource_id, enabled, effective_start_date: start, effective_end_date: end }) =>
      work_resource_id === resourceId &&
      enabled &&
      dayAt(start) <= dayIn(now, utcOffset) &&
      (!end || dayOf(day) <= dayAt(end)),
  );
}

function itemCore(word: ItemWord): RecordCore<WorkTask> {
  const WORK = word === 'task' ? 'WORK_TASK' : 'WORK_TICKET';
  const own = <F extends Text | Code>(field: F) => itemField(word, field);
  const required = { required: true };
  return core<WorkTask>({
    path: `work${word}s`,
    page: `${WORK}S`,
    display: own('short_name'),
    search: [own('short_name'), own('name'), own('number'), 'project.project_short_name'],
    fields: {
      [own('name')]: text({ required: true, fixed: true, max: 120 }),
      [own('short_name')]: text({ required: true, fixed: true, max: 40 }),
      [own('number')]: text({ required: true, fixed: true, max: 30 }),
      [own('description')]: text({ required: true, max: 2000 }),
      // Its hours are part of the project's totals.
      project: { ...projectRef(true), fixed: true },
      client: { ...clientRef(), owned: true },
      [own('status')]: lookup(`${WORK}_STATUSES`, required),
      [own('type')]: lookup(`${WORK}_TYPES`, required),
      [own('category')]: lookup(`${WORK}_CATEGORIES`, required),
      [own('priority')]: lookup(`${WORK}_PRIORITIES`, required),
      [own('severity')]: lookup(`${WORK}_SEVERITIES`, required),
      [own('on_track_status')]: lookup(`${WORK}_ONTRACK_STATUSES`, required),
      department: lookup('WORK_DEPARTMENTS', { required: true, fixed: true }),
      target_start_date: datetime(),
      target_delivery_date: datetime(),
      actual_start_date: datetime(),
      actual_delivery_date: datetime(),
      last_worked_date: date({ owned: true }),
      ...figureSpecs,
      resource_assignments: assignmentLines(`${WORK}_ROLES`),
    },
    rules: [
      endsAfter('target_start_date', 'target_delivery_date', { or: 'sameTime' }),
      endsAfter('actual_start_date', 'actual_delivery_date', { or: 'sameTime' }),
    ],
    decided: {
      made: ({ total_billed_hours }) => !!total_billed_hours,
      about: ['currency'],
      reason: 'WORK_PROJECTS.CURRENCY_BILLED',
    },
    unique: [[own('number')]],
    indexed: [own('short_name'), `${own('status')}.lookup_name`, 'project.project_id', 'client.client_id'],
  });
}

export const workTask = itemCore('task');
export const workTicket = coreFor<WorkTicket>(itemCore('ticket'));

/** Either core, for code that names the fields by `itemField`. */
export const itemCores = { task: workTask, ticket: coreFor<WorkTask>(workTicket) };
