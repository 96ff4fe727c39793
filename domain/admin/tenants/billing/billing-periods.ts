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

/**
 * The periods to bill now, at most so many: those that have begun, but not those billed before, nor those that went by
 * while the contract was switched off. Each counts from the contract's start, so a short month moves none after it.
 */
export function periodsDue(contract: Terms, now: Date, most = Infinity): BillingPeriod[] {
  const [first, last, today] = [dayOf(contract.start_date), dayOf(contract.end_date), dayOf(now)];
  const months = MONTHS[contract.payment_terms.lookup_name];
  const startOf = (number: number) =>
    number === 1 ? first : months ? first.add((number - 1) * months, 'month') : last.add(1, 'day');
  const resumed = contract.resumed_on ? dayOf(contract.resumed_on) : undefined;
  const endedBefore = resumed && months ? Math.floor(resumed.diff(first, 'month') / months) - 1 : 0;
  const periods: BillingPeriod[] = [];
  for (let number = Math.max(contract.periods_billed ?? 0, endedBefore, 0) + 1; periods.length < most; number++) {
    const start = startOf(number);
    if (start.isAfter(last) || start.isAfter(today)) break;
    const next = startOf(number + 1);
    const end = next.isAfter(last) ? last : next.subtract(1, 'day');
    if (!resumed || !end.isBefore(resumed))
      periods.push({ number, start: start.toISOString(), end: end.toISOString() });
  }
  return periods;
}
