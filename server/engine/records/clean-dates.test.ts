import { expect, test, vi } from 'vitest';
import { boat } from '../testing/boat.ts';
import { cleanBody } from './clean-body.ts';

// Where a time that is read in the machine's zone would be a later one.
vi.stubEnv('TZ', 'America/Los_Angeles');
const OLD = '1850-05-01T00:00:00.000Z';

test.each([
  ['1900-01-01', {}, true],
  ['2200-12-31T23:59', {}, true],
  ['1899-12-31', {}, false],
  ['2201-01-01', {}, false],
  ['0026-05-01', {}, false],
  [Date.UTC(-20000, 0, 1), {}, false],
  [8.64e15, {}, false],
  // What was stored before is no reason to refuse other changes.
  ['1850-05-01', { launched_on: OLD }, true],
  ['1850-05-02', { launched_on: OLD }, false],
])('the date %s in place of %j is taken: %s', async (launched_on, before, isTaken) => {
  const cleaned = cleanBody(boat, { launched_on }, [], false, before);
  if (isTaken) expect(await cleaned).toHaveProperty('launched_on');
  else await expect(cleaned).rejects.toThrow('Not a valid value: launched_on');
});
