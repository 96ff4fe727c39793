import { expect, test } from 'vitest';
import { mayAskFor, userTypeStates } from './user-type-states.ts';

const words = { granted: { displayKey: 'ACTIVE' }, pending: { displayKey: 'IN_PROGRESS', class: 'text-danger' } };
const history = (ENTERPRISE_END_USER: Record<string, { is_active: boolean }>, ids: number[]) =>
  userTypeStates({ userRoleAndTypeHistoryTypeIds: ids, userRoleAndTypeHistoryObj: { ENTERPRISE_END_USER } }, words);

test('types that are held and asked for are told apart; others have no state', () => {
  const states = history({ 5: { is_active: true }, 6: { is_active: false } }, [5, 6, 7]);
  expect(states.byType).toEqual({
    5: { is_active: true, disableUserType: true, displayKey: 'ACTIVE' },
    6: { is_active: false, disableUserType: false, displayKey: 'IN_PROGRESS', class: 'text-danger' },
  });
  expect([states.activeUserTypeIds, states.inProgressUserTypeIds]).toEqual([[5], [6]]);
});

test.for([
  ['a new type', 7, history({ 5: { is_active: true } }, [5]), true],
  ['a type that is held', 5, history({ 5: { is_active: true } }, [5]), false],
  ['any type while one is undecided', 7, history({ 6: { is_active: false } }, [6]), false],
  ['a type without a history of any', 7, userTypeStates({}, words), true],
  ['a type while nobody is known', 7, undefined, false],
] as const)('%s can be asked for', ([, type, states, may]) => {
  expect(mayAskFor(type, states)).toBe(may);
});
