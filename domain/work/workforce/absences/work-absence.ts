import type { LogAction } from '../../../records/action-history.ts';
import { future, past } from '../../../records/criteria.ts';
import { date, list, lookup, number, text } from '../../../records/fields.ts';
import { endsAfter } from '../../../records/period-rules.ts';
import { core } from '../../../records/record-core.ts';
import type { LookupRef } from '../../../records/references.ts';
import { NOT_VALID } from '../../../records/rules.ts';
import { type Concerned, isApprover, isOwn, rolesOn, type Standing } from '../standing.ts';
import { dayOf, daysBetween, isIn, may, snapshotSpecs, type TimeRecord } from '../time-record.ts';
import { type WorkResourceRef, workResourceRef } from '../work-resource.ts';

export interface WorkAbsence extends TimeRecord {
  absence_type: LookupRef;
  from_date: string;
  to_date: string;
  duration: number;
  /** The balance of the type before and after this absence, as it was when the absence was saved. */
  available_pre: number;
  available_post: number;
  /** The year whose allowance the absence is charged to: that in which it was asked for. */
  allowance_year: number;
  reason?: string;
  replacement?: WorkResourceRef | null;
  contact_number?: string;
  /** Who is to answer, and afterwards who has. */
  approver: string;
  absence_log_actions: LogAction[];
  /** In the reply for one record, to those who may answer it: effort that is logged for its days. */
  logged?: { day: string; hours: number }[];
}

export const LOSS_OF_PAY = 'REDUCED_WORK_HRS/LOSS_OF_PAY';

export const isLossOfPay = (type: LookupRef | null | undefined): boolean => type?.lookup_name === LOSS_OF_PAY;

/** In calendar days, of which the first and the last count too. */
export const durationOf = (from: string, to: string): number => Math.max(0, daysBetween(from, to) + 1);

/** Whether two versions of an absence cost the same days. */
export const isSameRequest = (one: Partial<WorkAbsence>, other: Partial<WorkAbsence>): boolean =>
  one.from_date === other.from_date &&
  one.to_date === other.to_date &&
  one.absence_type?.lookup_id === other.absence_type?.lookup_id;

/** Other days or another type need a new answer, as does a rejected absence that is sent again. */
export const needsNewAnswer = (before: Partial<WorkAbsence>, absence: Partial<WorkAbsence>): boolean =>
  !isSameRequest(before, absence) || isIn(before, 'REJECTED');

/** People ask for themselves; line managers and administrators also for others. */
export const mayAskFor = (standing: Standing, person: Concerned): boolean =>
  standing.isAdmin || isOwn(standing, person) || isApprover(standing, person);

/** Also decides who may delete. */
export function mayEditAbsence(standing: Standing, absence: WorkAbsence): boolean {
  if (standing.isPlatform || standing.role === 'ENTERPRISE_ADMIN') return true;
  const isConcerned = rolesOn(standing, absence).includes('self') || isApprover(standing, absence);
  return standing.role === 'ENTERPRISE_END_USER' && isConcerned && dayOf(absence.from_date) > standing.today;
}

const LONGEST_DAYS = 3 * 366;

export const workAbsence = core<WorkAbsence>({
  path: 'workabsences',
  page: 'WORK_ABSENCES',
  display: 'work_resource.work_resource_name',
  fields: {
    ...snapshotSpecs,
    absence_type: lookup('WORK_ABSENCE_TYPES', { required: true }),
    from_date: date({ required: true }),
    to_date: date({ required: true }),
    duration: number({ owned: true }),
    available_pre: number({ owned: true }),
    available_post: number({ owned: true }),
    reason: text({ max: 500 }),
    replacement: workResourceRef(),
    contact_number: text({ max: 30 }),
    status: lookup('WORK_ABSENCE_STATUSES', { owned: true }),
    approver: text({ owned: true, max: 200 }),
    allowance_year: number({ owned: true }),
    absence_log_actions: list({ owned: true }),
  },
  rules: [
    endsAfter('from_date', 'to_date', { or: 'sameDay' }),
    ({ from_date, to_date }) =>
      from_date && to_date && durationOf(from_date, to_date) > LONGEST_DAYS
        ? { text: NOT_VALID, field: 'to_date' }
        : undefined,
  ],
  actions: {
    EDIT: { who: may('edit') },
    DELETE: { who: may('remove') },
    respond: { right: 'RESPOND', who: may('approve') },
  },
  indexed: [
    'work_resource.work_resource_id',
    'supervisor.work_resource_id',
    'department_head.work_resource_id',
    'business_entity_name.lookup_id',
    'from_date',
    'to_date',
    'status.lookup_name',
  ],
  period: { start: 'from_date', end: 'to_date' },
  tiles: {
    TOTAL_ABSENCE_REQUESTS: {},
    TOTAL_AWAITING_ANSWER: { 'status.lookup_name': 'SUBMITTED' },
    TOTAL_ABSENT_TODAY: { 'status.lookup_name': 'APPROVED', from_date: { not: future }, to_date: { not: past } },
    TOTAL_ABSENCES_AHEAD: { 'status.lookup_name': 'APPROVED', from_date: future },
  },
});
