const MINUTE_MS = 60_000;
const DAY_MS = 86_400_000;

/** Sets an entry apart that is not settled yet, or has gone wrong. Its title must say so too. */
export type EntryTone = 'pending' | 'fault';

export interface CalendarEntry {
  readonly id: number;
  readonly title: string;
  /** Instants, or for an all-day entry its first and its last date. */
  readonly start: string;
  readonly end?: string;
  readonly isAllDay: boolean;
  /** The end is when something is due: its day belongs to the entry, even at midnight. */
  readonly endsDue?: boolean;
  readonly tone?: EntryTone;
}

/** The calendar runs in UTC, so an instant is moved until its UTC clock reads as the person's clock. */
export const onOwnClock = (instant: string | number, offsetMinutes: number): Date =>
  new Date(new Date(instant).getTime() + offsetMinutes * MINUTE_MS);

/** Where the calendar draws an entry; its `end` is exclusive. */
export function placeOf(
  { start, end, isAllDay, endsDue }: CalendarEntry,
  offsetMinutes: number,
): { start: Date; end?: Date } {
  // A date stored as midnight UTC means that day everywhere; any other instant is read in the person's zone.
  const shown = (text: string) => onOwnClock(text, isAllDay && Date.parse(text) % DAY_MS === 0 ? 0 : offsetMinutes);
  if (!isAllDay) {
    const last = end ? shown(end) : undefined;
    return { start: shown(start), end: last && endsDue ? new Date(last.getTime() + MINUTE_MS) : last };
  }
  const dayOf = (text: string) => Math.floor(shown(text).getTime() / DAY_MS) * DAY_MS;
  return { start: new Date(dayOf(start)), end: new Date(dayOf(end || start) + DAY_MS) };
}

/** The instants to read for the days shown: wide enough for both dates and moments. */
export const periodOf = (first: Date, behind: Date, offsetMinutes: number): { from: string; to: string } => ({
  from: onOwnClock(first.getTime(), Math.min(0, -offsetMinutes)).toISOString(),
  to: onOwnClock(behind.getTime(), Math.max(0, -offsetMinutes)).toISOString(),
});
