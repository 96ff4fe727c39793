import { expect, it } from 'vitest';
import { pageSizeFor, withAll, withEntry, type TripCartEntry } from './trip.ts';

const places = (...ids: number[]) => ids.map((facilityId) => ({ facilityId }) as TripCartEntry);
const ids = (trip?: readonly TripCartEntry[]) => trip?.map(({ _id }) => _id);

it('takes a first entry whatever the limit, each facility once, and no more than the limit', () => {
  const [a, b] = places(1, 2) as [TripCartEntry, TripCartEntry];
  const trip = withEntry([], a, 0)!;
  expect(trip).toEqual([{ facilityId: 1, _id: 1, addedToCart: true }]);
  expect(withEntry(trip, b, 0)).toBeUndefined();
  expect(ids(withEntry(trip, a, 5))).toEqual([1]);
  expect(ids(withEntry(trip, b, 2))).toEqual([1, 2]);
  expect(ids(withAll(places(1, 2), places(2, 3, 4), 3))).toEqual([1, 2, 3]);
});

it.each([
  [true, 390, 844, 24],
  [false, 390, 844, 19],
  [true, 1300, 900, 99],
  [true, 1500, 900, undefined],
])('fills the screen (grid: %s, %i × %i)', (isGrid, width, height, size) => {
  expect(pageSizeFor(isGrid, width, height)).toBe(size);
});
