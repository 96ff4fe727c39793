import type { Event } from './event.ts';

export const MOST_OCCURRENCES = 60;

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

type Recurring = Pick<Event, 'start_datetime' | 'period' | 'weekdays' | 'repeat_until' | 'utc_offset'>;

export const repeats = ({ period }: { readonly period?: Event['period'] | null }) =>
  !!period && period.lookup_name !== 'ONCE';
export const repeatsByWeekday = ({ period }: { readonly period?: Event['period'] | null }) =>
  period?.lookup_name === 'DAILY' || period?.lookup_name === 'WEEKLY';

const lastOfMonth = (day: Date) => new Date(Date.UTC(day.getUTCFullYear(), day.getUTCMonth() + 1, 0)).getUTCDate();

/** Both dates show the local time in their UTC fields. A month that lacks the first one's day takes its last. */
function isDue(day: Date, first: Date, { period, weekdays }: Recurring): boolean {
  const sameDate = day.getUTCDate() === Math.min(first.getUTCDate(), lastOfMonth(day));
  if (period!.lookup_name === 'MONTHLY') return sameDate;
  if (period!.lookup_name === 'YEARLY') return sameDate && day.getUTCMonth() === first.getUTCMonth();
  if (weekdays?.length) return weekdays.includes(day.getUTCDay());
  return period!.lookup_name === 'DAILY' || day.getUTCDay() === first.getUTCDay();
}

/** Sunday is 0. Any other number would never come. */
export const areWeekdays = (days: readonly unknown[]): boolean =>
  days.every((day) => Number.isInteger(day) && Number(day) >= 0 && Number(day) <= 6);

/** The starts of an event's occurrences up to its last day; one more than allowed where there are too many. */
export function occurrenceStarts(event: Recurring): string[] {
  if (!repeats(event)) return [event.start_datetime];
  const offset = (event.utc_offset ?? 0) * MINUTE;
  const first = new Date(Date.parse(event.start_datetime) + offset);
  const behind = Date.parse(event.repeat_until?.slice(0, 10) ?? '') + DAY;
  const starts: string[] = [];
  for (let time = first.getTime(); time < behind && starts.length <= MOST_OCCURRENCES; time += DAY)
    if (isDue(new Date(time), first, event)) starts.push(new Date(time - offset).toISOString());
  return starts;
}
