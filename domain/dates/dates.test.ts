import dayjs from 'dayjs';
import { afterEach, describe, expect, test } from 'vitest';
import { dateLocale } from './date-locale.ts';
import { asShown, later, readDate, showDate, STORED_LOCALE } from './date-text.ts';
import { durationMinutes, durationText } from './duration.ts';
import { moveCompactText, offsetMinutes, offsetText } from './utc-offset.ts';

describe('time zone offsets', () => {
  test.each([
    ['(UTC+05:30) Chennai, Kolkata', 330],
    ['IST-(UTC+05:30) Chennai', 330],
    ['(UTC-03:30) Newfoundland (summer)', -210],
    ['(UTC-00:30) Nowhere', -30],
    ['(UTC) Dublin, Lisbon', 0],
    ['Somewhere', 0],
    [undefined, 0],
  ])('%s is %d minutes ahead', (description, minutes) => {
    expect(offsetMinutes(offsetText(description))).toBe(minutes);
  });

  test.each([
    ['2026-1-5 9:7', 330, '2026-1-5 14:37'],
    ['2026-1-5 9:7', -330, '2026-1-5 3:37'],
    ['2026-12-31 23:50', 60, '2027-1-1 0:50'],
    ['2026/3/1 1:00', -300, '2026-2-28 20:00'],
    ['soon', 60, ''],
  ])('%s moved by %d minutes is %s', (text, minutes, result) => {
    expect(moveCompactText(text, minutes)).toBe(result);
  });
});

describe('dates as texts', () => {
  afterEach(() => void dayjs.locale('en'));

  test.each([
    ['2026-01-05T20:00:00.000Z', 'DD-MMM-YYYY', '2026-01-05T20:00:00.000Z'],
    ['2026-01-05T20:00:00+05:30', 'DD-MMM-YYYY', '2026-01-05T14:30:00.000Z'],
    ['2026-01-05T20:00', 'DD-MMM-YYYY', '2026-01-05T20:00:00.000Z'],
    ['05-Jan-2026 20:15', 'DD-MMM-YYYY', '2026-01-05T20:15:00.000Z'],
    ['01/05/2026 13:05 PM', 'MM/DD/YYYY', '2026-01-05T13:05:00.000Z'],
    ['2026-01-05', 'DD-MMM-YYYY', '2026-01-05T00:00:00.000Z'],
    [Date.UTC(2026, 0, 5), 'DD-MMM-YYYY', '2026-01-05T00:00:00.000Z'],
  ])('%s in the pattern %s is %s', (value, pattern, iso) => {
    expect(readDate(value, pattern).toISOString()).toBe(iso);
  });

  test.each(['en', 'sp', 'hd', 'te'])(
    'in the language %s a shown date can be read again, and a stored one too',
    (language) => {
      dayjs.locale(dateLocale(language));
      const pattern = 'DD-MMM-YYYY';
      for (let month = 0; month < 12; month++) {
        const date = new Date(Date.UTC(2026, month, 5));
        for (const text of [showDate(date, pattern), showDate(date, pattern, STORED_LOCALE)])
          expect(readDate(text, pattern)).toEqual(date);
      }
    },
  );

  test.each(['', null, undefined, '31-Feb-2026', 'tomorrow'])('%s is no date and shows nothing', (value) => {
    const date = readDate(value, 'DD-MMM-YYYY');
    expect(date.getTime()).toBeNaN();
    expect(showDate(date, 'YYYY')).toBe('');
  });

  test('a date field knows only what its pattern shows', () => {
    const date = new Date('2026-01-05T20:15:42.500Z');
    expect(asShown(date, 'DD-MMM-YYYY').toISOString()).toBe('2026-01-05T00:00:00.000Z');
    expect(asShown(date, 'DD-MMM-YYYY HH:mm').toISOString()).toBe('2026-01-05T20:15:00.000Z');
  });

  test.each([
    ['2026-01-31T10:00:00.000Z', 1, 'month', '2026-02-28T10:00:00.000Z'],
    ['2024-02-29T10:00:00.000Z', 1, 'year', '2025-02-28T10:00:00.000Z'],
    ['2026-03-28T10:00:00.000Z', 2, 'day', '2026-03-30T10:00:00.000Z'],
    ['2026-01-05T10:00:00.000Z', 120, 'hour', '2026-01-10T10:00:00.000Z'],
  ] as const)('%s and %d %s more', (iso, count, unit, result) => {
    expect(later(new Date(iso), count, unit).toISOString()).toBe(result);
  });
});

test('a duration is a number of minutes, and in words the numbers stand first, third and fifth', () => {
  expect(durationMinutes({ days: '1', hours: 2, minutes: '30' })).toBe(1590);
  expect(durationMinutes({ minutes: 5 })).toBe(5);
  expect(durationText({ days: '1', hours: 2 })).toBe('1 day 2 hours 0 minutes');
});
