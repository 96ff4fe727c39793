import dayjs from 'dayjs';
import advancedFormat from 'dayjs/plugin/advancedFormat.js';
import customParseFormat from 'dayjs/plugin/customParseFormat.js';
import utc from 'dayjs/plugin/utc.js';

declare module 'dayjs' {
  // The plugin passes on the locale, too.
  function utc(text: string, pattern: string, locale: string, strict: boolean): Dayjs;
}

dayjs.extend(utc);
dayjs.extend(customParseFormat);
dayjs.extend(advancedFormat);

export const STANDARD_DATE_PATTERN = 'YYYY-MM-DD';
/** The month names of texts that are stored or sent, whatever the language. */
export const STORED_LOCALE = 'en';

/** A date as records, form fields and callers hold it: an ISO text, a text in the person's pattern, or an instant. */
export type DateValue = string | number | Date | null | undefined;

const TIMES = ['', ' HH:mm', ' HH:mm:ss', ' HH:mm A'];
const ISO = /^\d{4}-\d{2}-\d{2}T/;
const ZONE = /(?:Z|[+-]\d{2}:?\d{2})$/;

/**
 * The date that a value stands for, and an invalid one when it stands for none. A text without a zone is read as it
 * stands, in UTC, so that the device's own zone never plays a part.
 */
export function readDate(value: DateValue, pattern = STANDARD_DATE_PATTERN): Date {
  if (value === null || value === undefined || value === '') return new Date(NaN);
  if (typeof value !== 'string') return new Date(value);
  const text = value.trim();
  if (ISO.test(text)) return new Date(ZONE.test(text) ? text : `${text}Z`);
  for (const locale of new Set([dayjs.locale(), STORED_LOCALE]))
    for (const day of new Set([pattern, STANDARD_DATE_PATTERN]))
      for (const time of TIMES) {
        const date = dayjs.utc(text, day + time, locale, true);
        if (date.isValid()) return date.toDate();
      }
  return new Date(NaN);
}

/** The date as it reads in UTC, with the month names of the app's language; nothing for an invalid one. */
export function showDate(date: Date, pattern: string, locale = dayjs.locale()): string {
  return Number.isNaN(date.getTime()) ? '' : dayjs.utc(date).locale(locale).format(pattern);
}

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

/** Truncates a date to the pattern's precision, so that two times of one day are equal in a date field. */
export function asShown(date: Date, pattern: string): Date {
  const size = /h/i.test(pattern) ? MINUTE : DAY;
  return new Date(Math.floor(date.getTime() / size) * size);
}

export const later = (date: Date, count: number, unit: 'minute' | 'hour' | 'day' | 'month' | 'year'): Date =>
  dayjs.utc(date).add(count, unit).toDate();
