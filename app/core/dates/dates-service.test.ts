import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils } from '../local-storage.ts';
import { DatesService } from './dates-service.ts';

const EVENING = '2026-01-05T20:00:00.000Z';
const person = (pattern?: string, description = '(UTC+05:30) Chennai, Kolkata', code = 'IST') => {
  LocalStorageUtils.storeValue(storageKeysEnum.TIMEZONE_OBJ, { lookup_id: 7, lookup_name: code, description });
  if (!pattern) return;
  LocalStorageUtils.storeValue(storageKeysEnum.DATE_FORMATE_OBJ, { lookup_id: 12, lookup_name: 'SOME_FORMAT' });
  LocalStorageUtils.storeValue(storageKeysEnum.LOOKUPS_VIEW_JSON, { 12: { lookup_display_name: pattern } });
};

let dates: DatesService;
beforeEach(() => {
  localStorage.clear();
  TestBed.resetTestingModule();
  dates = TestBed.inject(DatesService);
});

test('the format of a person, and of nobody', () => {
  expect(dates.getLoginUserTimeZoneDateFormat()).toEqual({
    dateFormat: 'YYYY-MM-DD',
    timeZoneID: '',
    timeZoneCode: '',
    timeZoneDescription: '',
  });
  person('DD/MM/YYYY');
  expect(dates.getLoginUserTimeZoneDateFormat()).toEqual({
    dateFormat: 'DD/MM/YYYY',
    timeZoneID: 7,
    timeZoneCode: 'IST',
    timeZoneDescription: '(UTC+05:30) Chennai, Kolkata',
  });
  expect(dates.lastDateFormat).toBe('DD/MM/YYYY');
});

describe('from UTC to a zone', () => {
  test.each([
    [EVENING, '+05:30', [], '2026-01-06 01:30'],
    [EVENING, '+05:30', [true], '2026-01-06 01:30 AM'],
    ['2026-01-05T07:35:00Z', '+05:30', [true], '2026-01-05 13:05 PM'],
    ['2026-01-05T02:00:00Z', '-03:30', [], '2026-01-04 22:30'],
    [EVENING, '+05:30', [true, false, true], '2026-01-06'],
    [EVENING, '+05:30', [false, false, false, true], '2026-01-06 01:30 IST'],
    [EVENING, '', [], '2026-01-05 20:00'],
    ['', '+05:30', [true, false, false, true], ''],
  ] as const)('%s at %s with %j is %s', (date, offset, flags, text) => {
    person();
    expect(
      dates.convertToUserTimeZone(date, offset, ...(flags as readonly [boolean?, false?, boolean?, boolean?])),
    ).toBe(text);
  });

  test('the shifted value itself', () => {
    expect(dates.convertToUserTimeZone(EVENING, '+05:30', false, true)).toEqual(new Date('2026-01-06T01:30:00Z'));
  });

  test('and back', () => {
    const { utcMinutes, utcMinutesSign } = dates.getUTCMinuteAndSign('(UTC-03:30) Newfoundland');
    const there = dates.convertDateToUserTimeZone(EVENING, utcMinutes, utcMinutesSign);
    const entered = dates.convertDateToUserFormat(there, 'HH:mm');
    expect(entered).toBe('2026-01-05 16:30');
    expect(dates.convertUserTimeZoneDateToUTC(entered, utcMinutes, utcMinutesSign)).toBe(EVENING);
    expect(dates.convertToUtcTimeZone(entered, '-03:30')).toBe(EVENING);
    expect(dates.convertToUserTZ('2026-1-5 9:7', 'reverse', 'EST-(UTC-05:00) New York')).toBe('2026-1-5 14:07');
  });
});

test('stored dates are shown in the zone and format of the person', () => {
  person('DD-MMM-YYYY');
  expect(dates.dbTimezoneFormat(EVENING)).toBe('06-Jan-2026');
  expect(dates.dbTimezoneFormatWithHours(Date.parse(EVENING))).toBe('06-Jan-2026 01:30');
  expect(dates.convertDateToUserFormat(EVENING, '', true, 'India', false)).toBe('05-Jan-2026 India');
  expect(dates.dbTimezoneFormatWithHours(undefined)).toBe('');
});

test('a day without a time is the same day west of Greenwich', () => {
  person('DD-MMM-YYYY', '(UTC-05:00) New York', 'EST');
  const picked = dates.getUTCDateObj('26-Jan-2026');
  expect(dates.dbTimezoneFormat(picked.toISOString())).toBe('26-Jan-2026');
  expect(dates.getDateObj(picked, 'DD-MMM-YYYY')).toEqual(picked);
  expect(dates.getDateObj('2026-01-27T03:00:00Z', 'DD-MMM-YYYY')).toEqual(picked);
});

test('dates of forms are ordered by time, not by their text', () => {
  person('DD-MMM-YYYY');
  expect(dates.getUTCDateObj('10-Dec-2025 23:00') < dates.getUTCDateObj('02-Jan-2026 01:00')).toBe(true);
});
