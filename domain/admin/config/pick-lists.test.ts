import { expect, test } from 'vitest';
import { pageOf } from './pick-lists.ts';

const teams = Array.from({ length: 25 }, (_, i) => ({
  name: `Team ${i + 1}`,
  coach: { name: i % 2 ? 'Ada' : undefined },
}));
const names = (...given: Parameters<typeof pageOf<(typeof teams)[0]>>) =>
  pageOf(...given).data.map(({ name }) => name.slice(5));

test('a list in the app is searched, sorted and cut into pages like one of the server', () => {
  expect(pageOf(teams, undefined, '', '', 2, 10)).toMatchObject({
    totalRecordsCount: 25,
    data: { 0: { name: 'Team 11' }, 9: { name: 'Team 20' }, length: 10 },
  });
  expect(names(teams, ['coach.name', 'name'], 'TEAM 2')).toEqual(['2', '20', '21', '22', '23', '24', '25']);
  expect(pageOf(teams, ['coach.name'], 'ada').totalRecordsCount).toBe(12);
  const few = teams.slice(0, 3);
  expect([
    names(few, [], '', 'name$1'),
    names(few, [], '', 'name$-1'),
    names(few.toReversed(), [], '', 'name'),
  ]).toEqual([
    ['1', '2', '3'],
    ['3', '2', '1'],
    ['3', '2', '1'],
  ]);
  expect(pageOf(undefined)).toEqual({ data: [], totalRecordsCount: 0 });
});
