import { readDate, showDate } from '../../../domain/dates/date-text.ts';

const NUMBER_WITH_ZERO = /(?<!\d)0+(?=\d)/g;

/** A day that a person typed, with or without leading zeros. */
export function typedDay(text: string, pattern: string): Date {
  const date = readDate(text, pattern);
  if (!Number.isNaN(date.getTime())) return date;
  const short = pattern.replace(/(?<!M)MM(?!M)/, 'M').replace(/(?<!D)DD(?!D)/, 'D');
  return readDate(text.trim().replace(NUMBER_WITH_ZERO, ''), short);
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

export const clockText = (date: Date): string => showDate(date, 'HH:mm');
