import { sumOf } from '../../../records/amounts.ts';
import { dayOf } from '../dated-lines.ts';
import type { PayDetail, PayProfile } from '../pay-profile.ts';
import { fraction, type Fraction, plus, ratio, times, toMoney, ZERO } from './fraction.ts';
import { HOURS_A_DAY, isWorkingDay } from './pay-hours.ts';
import type { PayFigures } from './work-payroll.ts';

export const isDeduction = ({ group }: PayDetail): boolean => group === 'DEDUCTIONS' || group === 'TAXES';
/** What the employer pays on top is neither earned nor deducted. */
export const isContribution = ({ group }: PayDetail): boolean => group === 'EMPLOYER_CONTRIBUTIONS';
export const isEarning = (detail: PayDetail): boolean => !isDeduction(detail) && !isContribution(detail);

export const inOrderOfStart = <P extends Pick<PayProfile, '_id' | 'effective_start_date'>>(profiles: readonly P[]) =>
  profiles.toSorted(
    (a, b) => dayOf(a.effective_start_date).localeCompare(dayOf(b.effective_start_date)) || a._id - b._id,
  );

/** Of a person's enabled profiles in the order of their start: the one in force on a day. */
export const profileOn = (profiles: readonly PayProfile[], day: string): PayProfile | undefined =>
  profiles.findLast(({ effective_start_date }) => dayOf(effective_start_date) <= day);

const daysInMonth = (day: string) =>
  new Date(Date.UTC(Number(day.slice(0, 4)), Number(day.slice(5, 7)), 0)).getUTCDate();

function daysInPayPeriod(frequency: string | undefined, day: string): number {
  if (frequency === 'WEEKLY') return 7;
  if (frequency === 'EVERY_TWO_WEEKS') return 14;
  if (frequency === 'TWICE_A_MONTH') return Number(day.slice(8)) <= 15 ? 15 : daysInMonth(day) - 15;
  return daysInMonth(day);
}

/** How many of a profile's pay periods these days make: 1 for a calendar month that is paid monthly. */
function payPeriodsIn(days: readonly string[], { pay_frequencies }: PayProfile): Fraction {
  const byLength = Map.groupBy(days, (day) => daysInPayPeriod(pay_frequencies?.lookup_name, day));
  return [...byLength].reduce((sum, [length, some]) => plus(sum, ratio(some.length, length)), ZERO);
}

const total = (details: readonly PayDetail[], which: (detail: PayDetail) => boolean) =>
  sumOf(details.filter(which).map(({ value }) => value));

/**
 * Each element is paid in the ratio of the hours to pay to the period's regular hours. Where the profile changes within
 * the period, each counts by its share of the working days.
 */
export function payFiguresOf(
  profiles: readonly PayProfile[],
  period: readonly string[],
  employed: readonly string[],
  hours: number,
): PayFigures {
  const last = profileOn(profiles, employed.at(-1) ?? period.at(-1) ?? '');
  const working = (days: readonly string[]) => days.filter((day) => isWorkingDay(day, last?.saturday_off ?? true));
  // Hours that are paid to somebody who has left before are worth what the last profile says.
  const days = employed.length ? employed : period;
  const counted = working(days).length ? working(days) : days;
  // Amounts in another currency can't be added up, and a first profile also covers the days before it was entered.
  const currency = last?.currency_code;
  const usable = profiles.filter((one) => one.currency_code.lookup_id === currency?.lookup_id);
  const exact = new Map<string, { detail: PayDetail; amount: Fraction }>();
  for (const [profile, some] of last ? Map.groupBy(counted, (day) => profileOn(usable, day) ?? usable[0]!) : []) {
    const share = times(payPeriodsIn(period, profile), ratio(some.length, counted.length));
    for (const detail of profile.pay_details) {
      const key = `${detail.group} ${detail.name}`;
      exact.set(key, { detail, amount: plus(exact.get(key)?.amount ?? ZERO, times(fraction(detail.value), share)) });
    }
  }
  const at = (part: Fraction) =>
    [...exact.values()].map(({ detail, amount }) => ({
      ...detail,
      value: toMoney(times(amount, part), currency?.lookup_name),
    }));
  const pay_details = at(ratio(Math.max(0, hours), HOURS_A_DAY * (working(period).length || period.length)));
  return {
    earnings: total(at([1n, 1n]), isEarning),
    gross_pay: total(pay_details, isEarning),
    deductions: total(pay_details, isDeduction),
    pay_details,
  };
}
