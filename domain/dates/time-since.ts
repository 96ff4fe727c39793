const MINUTE = 60_000;
const DAY = 1440 * MINUTE;
const UNITS = [
  ['year', 365 * DAY],
  ['month', 30 * DAY],
  ['day', DAY],
  ['hour', 60 * MINUTE],
  ['minute', MINUTE],
] as const;

function ageOf(date: string, now: Date): readonly [count: number, unit: (typeof UNITS)[number][0]] {
  const passed = Math.max(MINUTE, now.getTime() - Date.parse(date));
  const [unit, length] = UNITS.find(([, size]) => passed >= size) ?? UNITS[4];
  return [Math.floor(passed / length), unit];
}

/** How long ago something was, in its largest unit and without "ago": "3 hours". At least one minute. */
export function timeSince(date: string, now: Date, locale: string): string {
  const [count, unit] = ageOf(date, now);
  return count.toLocaleString(locale, { style: 'unit', unit, unitDisplay: 'long' });
}

/** "3 hours ago". Some languages inflect the unit for this, so no text can add its own "ago". */
export function timeAgo(date: string, now: Date, locale: string): string {
  const [count, unit] = ageOf(date, now);
  return new Intl.RelativeTimeFormat(locale, { numeric: 'always' }).format(-count, unit);
}
