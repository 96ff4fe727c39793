import { expect, it } from 'vitest';
import { mapQueryOf, timeLeft } from '../live/live-event.ts';
import { movedWindow, startsIn, windowAround, windowTitle } from './event-window.ts';
import { headerImageOf } from './public-event.ts';
import { durationOf, timeToGo } from './time-spans.ts';

const now = new Date('2027-01-31T12:00:00Z');
const after = (minutes: number) => new Date(now.getTime() + minutes * 60_000).toISOString();

it('moves from the end of January through February', () => {
  const february = movedWindow(windowAround('Month', '2027-01-31'), 1);
  expect([february, movedWindow(february, 1)].map(windowTitle)).toEqual(['Feb, 2027', 'Mar, 2027']);
});

it('keeps both ends of a week, and counts weeks in the zone of the person', () => {
  const week = windowAround('Week', '2027-03-03');
  expect(windowTitle(week)).toBe('Feb 28, 27 - Mar 6, 27');
  const starts = ['02-27T23:59', '02-28T00:00', '03-06T23:59', '03-07T00:00'].map((time) => `2027-${time}:00Z`);
  expect(starts.map((start) => startsIn(week, start, 0))).toEqual([false, true, true, false]);
  expect(starts.map((start) => startsIn(week, start, 330))).toEqual([true, true, false, false]);
  const lateOnDevice = new Date(2027, 2, 5, 23, 30).toISOString();
  expect(startsIn(windowAround('Date', '2027-03-05'), lateOnDevice, 330)).toBe(true);
});

it.each([
  [74 * 60, 'DAYS 3', 'DAYS 3'],
  [120, 'HOURS 2', 'HOURS 2'],
  [90, 'MINUTES 90', 'HOURS 1'],
  [1, 'MINUTES 1', 'MINUTES 1'],
  [0, '', ''],
  [-5, '', ''],
])('%i minutes are %s to go and last %s', (minutes, ...expected) => {
  const spans = [timeToGo(after(minutes), now), durationOf(after(0), after(minutes))];
  expect(spans.map((span) => (span ? `${span.unit} ${span.count}` : ''))).toEqual(expected);
});

it.each([
  [[{ thumbnailPath: 'own' }], 'read', false, 'own'],
  [[{ thumbnailPath: 'own' }], 'read', true, ''],
  [[{}], 'read', false, ''],
  [[{ thumbnailPath: 'own' }], 'failed', false, 'hall/1'],
  [[], 'read', false, 'hall/1'],
  [[], 'offline', false, 'top'],
  [[], 'offline', true, 'hall/1'],
] as const)('the header of %j with promotions %s (device: %s) is "%s"', (visuals, read, isDevice, header) => {
  const facility = {
    facilityObj: {},
    visuals: [
      { visual_file_path: 'hall', visual_file_name: '1', visual_file_type: 'IMAGE' as const, visual_createdAt: '' },
    ],
  };
  expect(headerImageOf({ visuals: [...visuals], facility }, read, isDevice, 'top')).toBe(header);
});

it('counts down to zero and no further', () => {
  expect(timeLeft(after(25 * 60 + 1.5), now)).toEqual({ days: 1, hours: 1, minutes: 1, seconds: 30 });
  expect(timeLeft(after(-1), now)).toEqual({ days: 0, hours: 0, minutes: 0, seconds: 0 });
});

it('locates by coordinates, latitude first, unless one of them is 0', () => {
  const address = { address_line1: '8 Stadium Road', city: 'Pune', ZIP: '411001' };
  expect(mapQueryOf({ ...address, geo_coordinates: [73.8, 18.5] })).toBe('18.5,73.8');
  expect(mapQueryOf({ ...address, geo_coordinates: [0, 18.5] })).toBe('8 Stadium Road,Pune,411001');
});
