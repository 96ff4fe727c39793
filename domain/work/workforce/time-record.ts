import type { LogAction } from '../../records/action-history.ts';
import { lookup, text } from '../../records/fields.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import {
  type Employment,
  employmentOf,
  refOf,
  type WorkResource,
  type WorkResourceRef,
  workResourceRef,
} from './work-resource.ts';

/** A person and their employment, as it was when the record was made. */
export interface EmploymentSnapshot {
  work_resource: WorkResourceRef;
  business_entity_name?: LookupRef;
  role?: LookupRef;
  designation?: LookupRef;
  department?: LookupRef;
  department_head?: WorkResourceRef;
  team?: LookupRef;
  supervisor?: WorkResourceRef;
}

/** What effort logs and absences share: an employee submits them, and a line manager answers. */
export interface TimeRecord extends TenantRecord, EmploymentSnapshot {
  status: LookupRef;
  /** In the reply for one record, to those who may answer it: the closed run that has counted its days already. */
  closed_run?: string;
  /** In replies: whether the reader is an approver of the record, and what they may do with it now. */
  may?: { approve: boolean; edit: boolean; remove: boolean; respond: boolean };
  /** In replies: the name under which the reader's answer would be recorded. */
  answered_by?: LogAction['acted_by'];
}

/** For the rules of the actions: settings and relations decide, which the server alone knows. */
export const may =
  (what: keyof NonNullable<TimeRecord['may']>) =>
  (record: TimeRecord): boolean =>
    record.may?.[what] === true;

export const snapshotSpecs = {
  work_resource: workResourceRef({ required: true, fixed: 'kept' }),
  business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { owned: true }),
  role: lookup('WORK_EMPLOYMENT_ROLES', { owned: true }),
  designation: lookup('WORK_DESIGNATIONS', { owned: true }),
  department: lookup('WORK_DEPARTMENTS', { owned: true }),
  department_head: workResourceRef({ owned: true }),
  team: lookup('WORK_TEAMS', { owned: true }),
  supervisor: workResourceRef({ owned: true }),
  closed_run: text({ owned: true }),
};

export const snapshotFrom = (employment: Employment): Omit<EmploymentSnapshot, 'work_resource'> => ({
  business_entity_name: employment.business_entity_name,
  role: employment.employment_role,
  designation: employment.designation,
  department: employment.department,
  department_head: employment.department_head,
  team: employment.team,
  supervisor: employment.supervisor,
});

export const snapshotOf = (resource: WorkResource): EmploymentSnapshot => ({
  work_resource: refOf(resource),
  ...snapshotFrom(employmentOf(resource)),
});

export const isIn = (record: { status?: LookupRef }, ...statuses: string[]): boolean =>
  statuses.includes(record.status?.lookup_name ?? '');

const DAY_MS = 86_400_000;

/** The calendar day of a date, as "2027-03-01". */
export const dayOf = (date: string): string => date.slice(0, 10);

export const midnightOf = (date: string, daysLater = 0): string =>
  new Date(Date.parse(dayOf(date)) + daysLater * DAY_MS).toISOString();

/** Negative when `to` is the earlier day. */
export const daysBetween = (from: string, to: string): number =>
  (Date.parse(dayOf(to)) - Date.parse(dayOf(from))) / DAY_MS;
