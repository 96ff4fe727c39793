import { valueAt } from '../../../domain/records/paths.ts';
import type { ListRow, ShownCell } from './list-row.ts';

/** How a status is meant: all is well, somebody has something to do, something went wrong, or it is finished. */
export type Tone = 'good' | 'waiting' | 'bad' | 'over';

/** The status names of all lookups; enterprises can rename their texts, and add others, which stay neutral. */
const NAMES: Readonly<Record<Tone, string>> = {
  good: `ACCEPTED ACTIVE APPROVED AC_DONE CHECKED_IN COMPLETED CONFIRMED IN_PROGRESS IN_STOCK IN_USE JOINED ON ON_TRACK PAID
    POSTED PUBLISHED RESERVED RESOLVED RUNNING SENT WON`,
  waiting: `ACCOUNT_ADMIN ACCOUNT_EXECUTIVE ACCOUNT_MANAGER ADDED APPROVED_HR_ADMIN APPROVED_HR_EXECUTIVE
    APPROVED_HR_MANAGER ASSIGNED AT_RISK BUILDING CORRECTED CREATED DEFERRED DEPARTMENT_HEAD_DONE DRAFT DUE ERRORS_ONLY FUTURE INVITED IN_REPAIR
    IN_REVIEW NEW ON_HOLD OPEN PARTLY_PAID PENDING PL_DONE QUERIED QUEUED REOPENED REPORTED REQUESTED SELF_DONE SENDING SUBMITTED
    SUPERVISOR_DONE UNREAD YET_TO_START`,
  bad: `BLOCKED CANCELED CANCELLED DELAYED ESCALATED FAILED LOST MISSED NOT_AVAILABLE OFF_TRACK OVERDUE REJECTED SELF_REJECTED`,
  over: `CLOSED DEACTIVATE DISMISSED ENDED EXPIRED INACTIVE LEFT OFF READ REFUNDED RETIRED`,
};
const TONES = new Map(
  Object.entries(NAMES).flatMap(([tone, names]) => names.split(/\s+/).map((name) => [name, tone as Tone] as const)),
);

export const toneOf = (status: unknown): Tone | undefined => TONES.get(String(status).toUpperCase());

/** A cell that words a status which the record holds in another form, or not at all. */
export const stateCell = (text: string, status: unknown): ShownCell => ({ text, tone: toneOf(status) });

/** A status is a lookup, or its bare name. */
function nameAt(row: ListRow, status: string): string {
  const value = valueAt(row, status);
  return typeof value === 'string' ? value : String(valueAt(row, `${status}.lookup_name`));
}

/** The tone of a column that says how a record stands; nothing for other columns. */
export function stateIn(row: ListRow, field: string): Tone | undefined {
  if (field === 'is_enabled') return row.is_enabled ? 'good' : 'over';
  const computed = row.shown?.[field];
  if (computed?.tone) return computed.tone;
  const status = /^((?:\w+\.)*\w*status)(\.lookup_(id|name|display_name))?$/.exec(field)?.[1];
  return status ? toneOf(nameAt(row, status)) : undefined;
}

export const isOutOfUse = (row: ListRow): boolean =>
  row.is_enabled === false || ['INACTIVE', 'DEACTIVATE'].includes(nameAt(row, 'status'));
