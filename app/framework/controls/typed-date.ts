import dayjs from 'dayjs';
import { readDate, STORED_LOCALE } from '../../../domain/dates/date-text.ts';

const isDate = (date: Date) => !Number.isNaN(date.getTime());
// Marks are the vowel signs of Indian scripts.
const withBlanks = (text: string) => text.trim().replace(/[^\p{L}\p{M}\d]+/gu, ' ');
const folded = (word: string) => word.normalize('NFC').toLowerCase();

/** "5 ENE 2026" as "5 1 2026": a month by the beginning of its name, in the app's language or English. */
const withMonthNumbers = (text: string) =>
  text.replace(/\p{L}[\p{L}\p{M}]+/gu, (word) => {
    for (const locale of [dayjs.locale(), STORED_LOCALE]) {
      const names = dayjs.Ls[locale]?.months ?? [];
      const found = names.filter((name) => folded(name).startsWith(folded(word)));
      if (found.length === 1) return String(names.indexOf(found[0]!) + 1);
    }
    return word;
  });

/** Parses a typed day leniently: any separators, no leading zeros, a month by number or name, a two-digit year. */
export function typedDay(text: string, pattern: string): Date {
  const exact = readDate(text, pattern);
  if (isDate(exact)) return exact;
  const parts = withMonthNumbers(withBlanks(text)).replace(/(?<!\d)0+(?=\d)/g, '');
  const short = withBlanks(pattern).replace(/D+/, 'D').replace(/M+/, 'M');
  return [short, short.replace('YYYY', 'YY')].map((one) => readDate(parts, one)).find(isDate) ?? exact;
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
