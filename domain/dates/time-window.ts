import type { DateValue } from './date-text.ts';

const MINUTE = 60_000;

/** NaN for a missing date. */
const instant = (date: DateValue): number => (date ? new Date(date).getTime() : NaN);
/** Nothing for what is no date, or too far away to be one. */
const isoText = (time: number): string | null => {
  const date = new Date(time);
  return Number.isNaN(date.getTime()) ? null : date.toISOString();
};

export const wholeMinute = (now: Date): string => new Date(Math.floor(now.getTime() / MINUTE) * MINUTE).toISOString();

export const endAfter = (start: DateValue, minutes: number): string | null =>
  isoText(instant(start) + minutes * MINUTE);

/** The next instant on a grid of so many minutes; one that is on it stays. */
export const upToGrid = (date: DateValue, step: number): string | null =>
  isoText(Math.ceil(instant(date) / (step * MINUTE)) * step * MINUTE);

/** Rounded up to the step; nothing unless the end is after the start. */
export function minutesBetween(start: DateValue, end: DateValue, step = 1): number | undefined {
  const length = instant(end) - instant(start);
  return length > 0 ? Math.ceil(length / (step * MINUTE)) * step : undefined;
}

/** A window that lacks one of its ends is not reversed. */
export const isReversed = (start: DateValue, end: DateValue): boolean => instant(start) >= instant(end);
