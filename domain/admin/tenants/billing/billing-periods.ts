import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc.js';
import type { Contract } from './contract.ts';

dayjs.extend(utc);

export interface BillingPeriod {
  /** Counts from 1. */
  readonly number: number;
  readonly start: string;
  readonly end: string;
}

type Terms = Pick<Contract, 'start_date' | 'end_date' | 'payment_terms' | 'periods_billed' | 'resumed_on'>;

/** Any other terms make the whole contract one period. */
const MONTHS: Readonly<Record<string, number>> = { MONTHLY: 1, QUARTERLY: 3, HALF_YEARLY: 6, YEARLY: 12 };

const dayOf = (date: string | Date) => dayjs.utc(date).startOf('day');

/** The periods that have begun. Each counts from the contract's start, so a short month moves none after it. */
export function periodsBegun(contract: Terms, now: Date): BillingPeriod[] {
  const [first, last, today] = [dayOf(contract.start_date), dayOf(contract.end_date), dayOf(now)];
  const months = MONTHS[contract.payment_terms.lookup_name];
  const periods: BillingPeriod[] = [];
  for (let start = first, number = 1; !start.isAfter(last) && !start.isAfter(today); number++) {
    const next = months ? first.add(number * months, 'month') : last.add(1, 'day');
    const end = next.isAfter(last) ? last : next.subtract(1, 'day');
    periods.push({ number, start: start.toISOString(), end: end.toISOString() });
    start = next;
  }
  return periods;
}

/** The periods to bill now: not those billed before, nor those that went by while the contract was switched off. */
export const periodsDue = (contract: Terms, now: Date): BillingPeriod[] =>
  periodsBegun(contract, now)
    .slice(contract.periods_billed ?? 0)
    .filter(({ end }) => !contract.resumed_on || !dayOf(end).isBefore(dayOf(contract.resumed_on)));
