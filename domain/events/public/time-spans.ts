import { minuteOf } from '../event-rules.ts';

/** A length of time in its largest unit. */
export interface Span {
  readonly unit: 'DAYS' | 'HOURS' | 'MINUTES';
  readonly count: number;
}

const MINUTE = 60_000;
const DAY_IN_MINUTES = 24 * 60;

function spanOf(minutes: number, fewestHours: number): Span | undefined {
  if (minutes >= DAY_IN_MINUTES) return { unit: 'DAYS', count: Math.floor(minutes / DAY_IN_MINUTES) };
  if (minutes >= fewestHours * 60) return { unit: 'HOURS', count: Math.floor(minutes / 60) };
  return minutes > 0 ? { unit: 'MINUTES', count: minutes } : undefined;
}

export const minutesToGo = (start: string, now: Date): number => minuteOf(start) - minuteOf(now);

/** The last two hours count in minutes. Nothing once the start has come. */
export const timeToGo = (start: string, now: Date) => spanOf(minutesToGo(start, now), 2);

export const durationOf = (start: string, end: string) =>
  spanOf(Math.floor((Date.parse(end) - Date.parse(start)) / MINUTE), 1);
