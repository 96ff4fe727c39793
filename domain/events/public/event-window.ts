import dayjs from 'dayjs';
import { showDate } from '../../dates/date-text.ts';

export type WindowMode = 'Date' | 'Week' | 'Month';

/** A day, a week or a month. Both days are included, and read "2027-03-01". */
export interface EventWindow {
  readonly mode: WindowMode;
  readonly first: string;
  readonly last: string;
}

export const DAY_PATTERN = 'YYYY-MM-DD';
const UNITS = { Date: 'day', Week: 'week', Month: 'month' } as const;

/** Weeks begin on Sunday. */
export function windowAround(mode: WindowMode, day: Date | string): EventWindow {
  const [date, unit] = [dayjs(day), UNITS[mode]];
  return { mode, first: date.startOf(unit).format(DAY_PATTERN), last: date.endOf(unit).format(DAY_PATTERN) };
}

export const movedWindow = ({ mode, first }: EventWindow, steps: number): EventWindow =>
  windowAround(mode, dayjs(first).add(steps, UNITS[mode]).toDate());

export function windowTitle({ mode, first, last }: EventWindow): string {
  if (mode === 'Week') return [first, last].map((day) => dayjs(day).format('MMM D, YY')).join(' - ');
  return dayjs(first).format(mode === 'Date' ? 'MMM D, YYYY' : 'MMM, YYYY');
}

/** Days and months go by the device's clock; weeks by the person's zone, which is `offset` minutes ahead of UTC. */
export function startsIn({ mode, first, last }: EventWindow, start: string, offset: number): boolean {
  if (mode !== 'Week') return dayjs(start).isSame(first, UNITS[mode]);
  const day = showDate(dayjs(start).add(offset, 'minute').toDate(), DAY_PATTERN);
  return first <= day && day <= last;
}
