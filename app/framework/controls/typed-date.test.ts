import { describe, expect, it } from 'vitest';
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
    ['31/02/2026', 'DD/MM/YYYY', undefined],
    ['soon', 'DD/MM/YYYY', undefined],
  ])('%s in %s is %s', (text, pattern, day) => {
    const date = typedDay(text, pattern);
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
