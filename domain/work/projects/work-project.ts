import { date, datetime, lines, lookup, number, reference, text } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { type DatedLine, LINE_STAMPS } from '../workforce/dated-lines.ts';
import { workResourceRef } from '../workforce/work-resource.ts';
import { closingDay } from './periods.ts';
import { figureSpecs, type WorkFigures } from './work-figures.ts';

export interface ClientRef {
  client_id: number;
  client_name: string;
  client_short_name: string;
}

export interface ProjectRef {
  project_id: number;
  project_name: string;
  project_short_name: string;
  project_number: string;
}

export interface ProjectLeader extends Pick<DatedLine, '_id' | (typeof LINE_STAMPS)[number]> {
  work_resource_id: number;
  work_resource_name: string;
  start_date: string;
  end_date?: string | null;
}

export interface ProjectStatusEntry extends LookupRef {
  start_date: string;
  end_date?: string | null;
  last_updatedAt: string;
}

export interface WorkProject extends TenantRecord, WorkFigures {
  project_name: string;
  project_short_name: string;
  project_number: string;
  project_description: string;
  project_type: LookupRef;
  project_category: LookupRef;
  department: LookupRef;
  project_priority: LookupRef;
  project_severity: LookupRef;
  project_on_track_status: LookupRef;
  /** The history, oldest first. */
  project_status: ProjectStatusEntry[];
  /** The status of its last entry, by which lists are sorted and counted. */
  current_status: LookupRef;
  client: ClientRef;
  parent_project?: number | null;
  parent_project_name?: string | null;
  actual_delivery_date?: string | null;
  project_leaders: ProjectLeader[];
}

/** The statuses in which nobody works on a project, a task or a ticket any longer. */
export const FINISHED = ['CANCELLED', 'CLOSED', 'COMPLETED', 'RESOLVED'];

export const clientRef = (required = false) =>
  reference('clients', { id: 'client_id', copy: ['client_name', 'client_short_name'], by: 'client_name', required });

export const projectRef = (required = false) =>
  reference('workprojects', {
    id: 'project_id',
    copy: ['project_name', 'project_short_name', 'project_number'],
    by: 'project_number',
    required,
  });

/** A new leader without an end takes over from the first one who has none. */
export function leadersBefore(leaders: readonly ProjectLeader[], added: ProjectLeader, today: string): ProjectLeader[] {
  const open = added.end_date ? undefined : leaders.find(({ end_date }) => !end_date);
  return leaders.map((one) => (one === open ? { ...one, end_date: closingDay(one.start_date, today) } : one));
}

/** The history once the project is in this status. */
export function withStatus(
  history: readonly ProjectStatusEntry[],
  status: LookupRef,
  now: string,
): ProjectStatusEntry[] {
  const last = history.at(-1);
  if (last?.lookup_id === status.lookup_id) return [...history];
  const ended = last ? history.with(-1, { ...last, end_date: now, last_updatedAt: now }) : [];
  const { lookup_id, lookup_name } = status;
  return [...ended, { lookup_id, lookup_name, start_date: now, end_date: null, last_updatedAt: now }];
}

export const workProject = core<WorkProject>({
  path: 'workprojects',
  page: 'WORK_PROJECTS',
  display: 'project_short_name',
  search: ['project_short_name', 'project_name', 'project_number', 'client.client_name'],
  fields: {
    project_name: text({ required: true, fixed: true, max: 120 }),
    project_short_name: text({ required: true, fixed: true, max: 40 }),
    project_number: text({ required: true, fixed: true, max: 30 }),
    project_description: text({ required: true, max: 2000 }),
    project_type: lookup('WORK_PROJECT_TYPES', { required: true }),
    project_category: lookup('WORK_PROJECT_CATEGORIES', { required: true }),
    department: lookup('WORK_DEPARTMENTS', { required: true, fixed: true }),
    project_priority: lookup('WORK_PROJECT_PRIORITIES', { required: true }),
    project_severity: lookup('WORK_PROJECT_SEVERITIES', { required: true }),
    project_on_track_status: lookup('WORK_PROJECT_ONTRACK_STATUSES', { required: true }),
    current_status: lookup('WORK_PROJECT_STATUSES', { required: true }),
    // Tasks, tickets and effort logs carry it too.
    client: { ...clientRef(true), fixed: true },
    parent_project: reference('workprojects', {
      fixed: true,
      flat: true,
      copy: { parent_project_name: 'project_name' },
    }),
    actual_delivery_date: date(),
    ...figureSpecs,
    currency: lookup('CURRENCIES', { required: true, fixed: true }),
    project_leaders: lines<ProjectLeader>({
      fields: {
        work_resource_id: workResourceRef({ flat: true, required: true }),
        start_date: date({ required: true }),
        end_date: date(),
      },
      owned: LINE_STAMPS,
      rules: [endsAfter('start_date', 'end_date', { or: 'sameDay' })],
    }),
    project_status: lines<ProjectStatusEntry>({
      owned: true,
      fields: { lookup_id: number(), start_date: datetime(), end_date: datetime(), last_updatedAt: datetime() },
      withoutIds: true,
    }),
  },
  unique: [['project_number']],
  indexed: ['project_short_name', 'current_status.lookup_name', 'client.client_id'],
});
