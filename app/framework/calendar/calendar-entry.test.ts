import { expect, test } from 'vitest';
import { periodOf, placeOf } from './calendar-entry.ts';

test.for([
  ['a date stays on its day west of UTC', true, '2027-03-01T00:00Z', undefined, -300, '03-01T00:00 03-02T00:00'],
  ['the last date is included', true, '2027-03-01T00:00Z', '2027-03-03T00:00Z', 330, '03-01T00:00 03-04T00:00'],
  ['a date stored as local midnight', true, '2027-02-28T18:30Z', undefined, 330, '03-01T00:00 03-02T00:00'],
  [
    'a moment moves to the evening before',
    false,
    '2027-03-01T02:00Z',
    '2027-03-01T03:00Z',
    -300,
    '02-28T21:00 02-28T22:00',
  ],
] as const)('%s', ([, isAllDay, start, end, offset, expected]) => {
  const place = placeOf({ id: 1, title: '', start, end, isAllDay }, offset);
  expect([place.start, place.end].map((date) => date?.toISOString().slice(5, 16)).join(' ')).toBe(expected);
});

test('something due at midnight reaches into that day', () => {
  const [start, end] = ['2027-03-01T10:00Z', '2027-03-03T00:00Z'];
  const endOf = (endsDue: boolean) => placeOf({ id: 1, title: '', start, end, isAllDay: false, endsDue }, 0).end;
  expect([endOf(true)! > new Date(end), endOf(false)]).toEqual([true, new Date(end)]);
});

test("the period covers the shown days in UTC and in the person's zone", () => {
  const [first, behind] = [new Date('2027-03-01'), new Date('2027-04-01')];
  expect(periodOf(first, behind, 330)).toEqual({ from: '2027-02-28T18:30:00.000Z', to: '2027-04-01T00:00:00.000Z' });
  expect(periodOf(first, behind, -300)).toEqual({ from: '2027-03-01T00:00:00.000Z', to: '2027-04-01T05:00:00.000Z' });
});
