import { expect, it } from 'vitest';
import { isWithin, metersBetween } from './clue-checks.ts';
import { formatTime, leaderboardOf } from './treasure-hunt-run.ts';
import { huntStatus } from './hunt-status.ts';

it.each([
  ['09:59:59.999', 'YET_TO_START'],
  ['10:00:00.000', 'IN_PROGRESS'],
  ['12:00:00.000', 'IN_PROGRESS'],
  ['12:00:00.001', 'CLOSED'],
])('a hunt from ten to twelve is at %s %s', (time, status) => {
  const hunt = { start_datetime: '2030-05-01T10:00:00.000Z', end_datetime: '2030-05-01T12:00:00.000Z' };
  expect(huntStatus(hunt, new Date(`2030-05-01T${time}Z`))).toBe(status);
});

it('measures on the sphere, and lets a point on the circle pass', () => {
  const north = { latitude: 10.001, longitude: 20 };
  const passes = (radius_meters: number) => isWithin({ geo_coordinates: [10, 20], radius_meters }, north);
  expect([111, metersBetween([10, 20], north), 112].map(passes)).toEqual([false, true, true]);
  expect(metersBetween([60, 0], { latitude: 60, longitude: 0.001 })).toBeCloseTo(55.6, 2);
});

it.each([
  [undefined, 'cad'],
  [null, 'cad'],
  [2, 'ca'],
  [0, ''],
])('a leaderboard of %s places lists "%s"', (count, names) => {
  const runs = [
    { name: 'a', duration: 90, end_datetime: 'then' },
    { name: 'b' },
    { name: 'c', duration: 8, end_datetime: 'then' },
    { name: 'd', duration: 90, end_datetime: 'then' },
  ];
  expect(leaderboardOf(runs, count).map(({ name }) => name)).toEqual([...names]);
});

it('writes seconds as minutes', () => {
  expect([0, 65, 4503].map(formatTime)).toEqual(['0:00', '1:05', '75:03']);
});
