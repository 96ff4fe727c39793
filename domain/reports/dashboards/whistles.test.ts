/*
 * Follows the whistles that cheers earn through earning, using and restoring.
 */
import { expect, it } from 'vitest';
import { afterCheer, afterWhistle, NO_WHISTLES, restoredWhistles } from './whistles.ts';

it.each([
  [24, 0],
  [25, 1],
  [49, 1],
  [50, 2],
])('%i cheers earn %i whistles', (cheers, whistles) => {
  // The cheers are added one at a time, so 24 and 25 show the exact step.
  expect(Array.from({ length: cheers }).reduce(afterCheer, NO_WHISTLES).totalWhistles).toBe(whistles);
});

it.each([
  [3, 1, 2, 1],
  [3, 3, 3, 0],
  [3, '', '', 3],
  [0, 0, 0, undefined],
] as const)('using one of %s whistles with %s used leaves %s used and %s', (totalWhistles, before, used, left) => {
  // With all 3 used, another use leaves the count at 3.
  const after = afterWhistle({ cheers: 0, totalWhistles, reddemedWhistles: before });
  expect([after.reddemedWhistles, after.remainingWhistles]).toEqual([used, left]);
});

it.each([
  ['0', '0', ''],
  ['3', null, 3],
  ['3', '1', 2],
  ['3', '4', ''],
])('restores %s earned and %s used as "%s" left', (earned, used, left) => {
  // More used than earned, 4 of 3, gives an empty string, not -1.
  expect(restoredWhistles(NO_WHISTLES, earned, used).remainingWhistles).toBe(left);
});
