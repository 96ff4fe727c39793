import { readDate } from '../../../domain/dates/date-text.ts';

const isDate = (date: Date) => !Number.isNaN(date.getTime());
const withBlanks = (text: string) => text.trim().replace(/[^\p{L}\d]+/gu, ' ');

/** Parses a typed day leniently: any separators, no leading zeros, a numeric month or a two-digit year. */
export function typedDay(text: string, pattern: string): Date {
  const exact = readDate(text, pattern);
  if (isDate(exact)) return exact;
  const parts = withBlanks(text).replace(/(?<!\d)0+(?=\d)/g, '');
  const short = withBlanks(pattern)
    .replace(/D+/, 'D')
    .replace(/\bMM\b/, 'M');
  const patterns = [short, short.replace(/M+/, 'M')].flatMap((one) => [one, one.replace('YYYY', 'YY')]);
  return patterns.map((one) => readDate(parts, one)).find(isDate) ?? exact;
}

/** Minutes of the day for a time that a person typed: "9", "930", "9:30", "09.30" or "9:30 pm". */
export function typedMinutes(text: string): number | undefined {
  const found = /^(\d{1,2})(?:[:.h ]?(\d{2}))?\s*(am|pm)?$/i.exec(text.trim());
  if (!found) return undefined;
  const [, hour = '', minute = '0', half = ''] = found;
  const hours = half ? (Number(hour) % 12) + (half.toLowerCase() === 'pm' ? 12 : 0) : Number(hour);
  const minutes = Number(minute);
  return hours < 24 && minutes < 60 ? hours * 60 + minutes : undefined;
}
