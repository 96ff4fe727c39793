import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc.js';
import { dateLocale } from './date-locale.ts';

dayjs.extend(utc);

/** A calendar day such as "2027-03-01" for people who read this language. */
export const dayText = (day: string, language: string): string =>
  dayjs.utc(day).locale(dateLocale(language)).format('DD-MMM-YYYY');
