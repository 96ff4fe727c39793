import { describe, expect, it } from 'vitest';
import dayjs from 'dayjs';
import { dateLocale } from '../../../domain/dates/date-locale.ts';
import { typedDay, typedMinutes } from './typed-date.ts';

describe('what people type for a date', () => {
  it.each([
    ['05/01/2026', 'DD/MM/YYYY', '2026-01-05'],
    ['5/1/2026', 'DD/MM/YYYY', '2026-01-05'],
    ['5/01/2026', 'DD/MM/YYYY', '2026-01-05'],
    ['10/10/2026', 'MM/DD/YYYY', '2026-10-10'],
    ['5-Jan-2026', 'DD-MMM-YYYY', '2026-01-05'],
    ['2026-01-05', 'DD/MM/YYYY', '2026-01-05'],
    ['5.1.26', 'DD/MM/YYYY', '2026-01-05'],
    ['5 1 2026', 'DD-MMM-YYYY', '2026-01-05'],
    ['1/5/2026', 'MMM D, YYYY', '2026-01-05'],
    ['Jan 5, 2026', 'MMM D, YYYY', '2026-01-05'],
    ['5 sept. 26', 'DD-MMM-YYYY', '2026-09-05'],
    ['31/02/2026', 'DD/MM/YYYY', undefined],
    ['soon', 'DD/MM/YYYY', undefined],
  ])('%s in %s is %s', (text, pattern, day) => {
    const date = typedDay(text, pattern);
    expect(Number.isNaN(date.getTime()) ? undefined : date.toISOString().slice(0, 10)).toBe(day);
  });

  it.each([
    ['sp', '5 ENE 2026', '2026-01-05'],
    ['sp', '5 septiembre 26', '2026-09-05'],
    ['sp', '5-Dec-2026', '2026-12-05'],
    ['hd', '5 सित 2026', '2026-09-05'],
    ['te', '5/సెప్టెం/2026', '2026-09-05'],
    ['sp', '5 ma 2026', undefined],
  ])('in %s, %s is %s', (language, text, day) => {
    dayjs.locale(dateLocale(language));
    const date = typedDay(text, 'DD-MMM-YYYY');
    dayjs.locale('en');
    expect(Number.isNaN(date.getTime()) ? undefined : date.toISOString().slice(0, 10)).toBe(day);
  });

  it.each([
    ['9', 540],
    ['930', 570],
    ['09:30', 570],
    ['9.30', 570],
    ['9:30 pm', 1290],
    ['12:05 am', 5],
    ['23:59', 1439],
    ['24:00', undefined],
    ['9:75', undefined],
    ['noon', undefined],
    ['', undefined],
  ])('the time %s is minute %s', (text, minutes) => expect(typedMinutes(text)).toBe(minutes));
});
