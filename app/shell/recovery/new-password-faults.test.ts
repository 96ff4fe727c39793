import { expect, test } from 'vitest';
import { changeFault, resetFault } from './new-password-faults.ts';

const LENGTH = 'COMMON_VALIDATION_MESSAGES.VALID_CONFIRM_PASSWORD';
const DIFFERENT = 'COMMON_VALIDATION_MESSAGES.VALID_PASSWORD';

test.for([
  ['', '', 'REFUSALS.NEW_PASSWORD_MISSING', LENGTH],
  ['abc', '', 'REFUSALS.REPETITION_MISSING', DIFFERENT],
  ['four', 'four', LENGTH, LENGTH],
  ['four', 'more', LENGTH, DIFFERENT],
  ['fives', 'fives', '', ''],
  ['fives', 'other', DIFFERENT, DIFFERENT],
  ['fifteen letters', 'fifteen letters', '', ''],
  ['sixteen letters!', 'sixteen letters!', LENGTH, LENGTH],
] as const)('"%s" and "%s"', ([password, repeated, reset, change]) => {
  expect([resetFault(password, repeated), changeFault(password, repeated)]).toEqual([reset, change]);
});
