const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

/** The offset in a time zone's description, which begins like "(UTC+05:30)": the text after "(UTC". */
export const offsetText = (description: string | undefined): string =>
  /\(UTC([^)]*)\)/.exec(description ?? '')?.[1] ?? '';

/** The minutes that a zone is ahead of UTC, negative when it is behind; 0 for a text without a sign. */
export function offsetMinutes(offset: string): number {
  const [, sign, hours, minutes = 0] = /^([+-])(\d{1,2})(?::(\d{1,2}))?/.exec(offset.trim()) ?? [];
  if (!sign) return 0;
  const size = Number(hours) * 60 + Number(minutes);
  return sign === '-' ? -size : size;
}

/** Shifts a date so that its UTC fields show the local time of a zone this many minutes ahead. */
export const moved = (date: Date, minutes: number): Date => new Date(date.getTime() + minutes * MINUTE);

/** The day, as "2026-01-05", that it is at this moment in a zone this many minutes ahead. */
export const dayIn = (date: Date, minutes = 0): string => moved(date, minutes).toISOString().slice(0, 10);

/** A day that was picked without a time is kept as its midnight in UTC: a birthday is the same day in every zone. */
export const isPlainDay = (date: Date): boolean => date.getTime() % DAY === 0;

/** Shifts a text like "2026-1-5 9:07" and keeps its format: only the minutes have a leading zero. */
export function moveCompactText(text: string, minutes: number): string {
  const parts = /^\s*(\d+)[-/](\d+)[-/](\d+)\s+(\d+):(\d+)/.exec(text)?.slice(1).map(Number);
  if (!parts) return '';
  const [year, month, day, hour, minute] = parts as [number, number, number, number, number];
  const date = moved(new Date(Date.UTC(year, month - 1, day, hour, minute)), minutes);
  const clock = `${date.getUTCHours()}:${String(date.getUTCMinutes()).padStart(2, '0')}`;
  return `${date.getUTCFullYear()}-${date.getUTCMonth() + 1}-${date.getUTCDate()} ${clock}`;
}
