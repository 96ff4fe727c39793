import { expect, test } from 'vitest';
import { lookupKeyOf } from './lookup-code.ts';

test.each([
  ['In progress (late)', 'IN_PROGRESS_LATE'],
  // Without their vowel signs, these two would have the same key.
  ['काला', 'काला'],
  ['कीलें', 'कीलें'],
])('the key of %s', (name, key) => expect(lookupKeyOf(name)).toBe(key));
