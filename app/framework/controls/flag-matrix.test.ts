/*
 * Checks the functions behind the matrix of check boxes: writing flags into a value, completing it
 * before it is sent, searching rows, and finding the flags that change together. Small groups
 * built by helpers serve as input, with labels that double as paths.
 */
import { expect, test } from 'vitest';
import { type FlagGroup, flagsIn, linkedFlags, rowsWith, withEveryFlag, withFlags } from './flag-matrix.ts';

const row = (label: string, ...flags: string[]) => ({
  label,
  flags: flags.map((flag) => ({ label: flag, path: `${label}.${flag}` })),
});
const group: FlagGroup = { label: 'alerts', rows: [row('events', 'enable', 'email'), row('polls', 'enable')] };

test('setting a flag keeps lists as lists and leaves the loaded value alone', () => {
  const loaded = [{ fields: [{ name: 'edit', on: false }] }, { fields: [] }];
  const changed = withFlags(loaded, [{ label: '', path: '0.fields.0.on' }], true);
  expect(changed).toEqual([{ fields: [{ name: 'edit', on: true }] }, { fields: [] }]);
  expect(loaded[0]!.fields[0]!.on).toBe(false);
});

test('every flag is sent as a boolean, and what the matrix does not show stays', () => {
  // The 1 becomes true, the absent `enable` becomes false, and `polls` is created on the way to
  // its flag.
  expect(withEveryFlag({ events: { email: 1 }, other: 'kept' }, [group])).toEqual({
    events: { enable: false, email: true },
    polls: { enable: false },
    other: 'kept',
  });
});

// Words may match in different places: "polls alerts" finds one in the row and one in the group.
// "polls email" finds nothing, as no single row has both.
test.each([
  ['alert', ['events', 'polls']],
  ['email', ['events']],
  ['polls alerts', ['polls']],
  ['polls email', []],
])('a search for "%s" finds %j', (text, found) => {
  expect(rowsWith(group, text, (label = '') => label).map(({ label }) => label)).toEqual(found);
});

const box = (path: string, more = {}) => ({ label: path, path, ...more });
const nested = {
  ...box('page'),
  nested: true,
  rows: [
    { ...box('actions'), flags: [box('view', { basic: true }), box('edit'), box('kept', { locked: true })] },
    box('cache', { basic: true }),
    box('other'),
  ],
};

// Ticking "edit" while all is off also ticks "actions" and "page", and each newly ticked box
// brings its basic ones, "view" and "cache". The locked "kept" never follows.
test.each([
  ['edit', true, false, 'actions cache edit page view'],
  ['edit', true, true, 'edit page'],
  ['page', true, false, 'actions cache other page view'],
  ['edit', false, true, 'edit'],
  ['actions', false, true, 'actions edit view'],
  ['page', false, true, 'actions cache edit other page view'],
])('in a nested group, setting %s to %s while the others are %s sets: %s', (path, on, others, set) => {
  // Looks up the very object inside the group, because `linkedFlags` finds a flag's row by
  // identity.
  const flag = [nested, ...flagsIn(nested.rows)].find((one) => one.path === path)!;
  const paths = linkedFlags(nested, flag, on, () => others).map((one) => one.path);
  // Ticking "page" lists it twice, as the flag itself and as the group's box, hence the set.
  expect([...new Set(paths)].sort().join(' ')).toBe(set);
});
