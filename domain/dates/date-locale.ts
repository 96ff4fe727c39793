import dayjs from 'dayjs';
import { languageTag } from '../admin/config/languages.ts';

const SUNDAY = Date.UTC(2023, 0, 1);
const DAY_MS = 86_400_000;

/** Gives date texts a language's names of months and weekdays, and returns dayjs's name for them. Weeks begin on Sunday in all. */
export function dateLocale(language: string): string {
  const name = languageTag(language);
  if (name in dayjs.Ls) return name;
  const names = (count: number, day: (index: number) => number, form: Intl.DateTimeFormatOptions) => {
    const format = new Intl.DateTimeFormat(name, { ...form, timeZone: 'UTC' });
    return Array.from({ length: count }, (_, index) => format.format(day(index)));
  };
  const months = (month: 'long' | 'short') => names(12, (index) => Date.UTC(2023, index, 1), { month });
  const weekdays = (weekday: 'long' | 'short') => names(7, (index) => SUNDAY + index * DAY_MS, { weekday });
  const words = {
    months: months('long'),
    monthsShort: months('short'),
    weekdays: weekdays('long'),
    weekdaysShort: weekdays('short'),
  };
  return dayjs.locale({ ...dayjs.Ls['en']!, ...words, name }, undefined, true);
}
