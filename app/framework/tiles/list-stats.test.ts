import { expect, test } from 'vitest';
import { ListStats, tilesNow, type ListStatComparison, type ListStatTile } from './list-stats.ts';

const GREY = 'badge-secondary disabled';
const classes = (tiles: readonly ListStatTile[]) => tiles.map((tile) => tile.class);
const lit = (tiles: readonly ListStatTile[]) => tiles.filter((tile) => tile.class !== GREY).map((tile) => tile.field);

test('a plain set is coloured by position, whatever was chosen', () => {
  expect(ListStats.getContractsListStats(true, 'TOTAL_CONTRACTS')).toEqual(ListStats.getContractsListStats());
  expect(ListStats.getBillsAndPaymentsListStats().at(-1)).toEqual({
    field: 'TOTAL_BILLS_AND_PAYMENTS_365_DAYS',
    title: 'COMMON_TOTALS.TOTAL_BILLS_AND_PAYMENTS_365_DAYS',
    class: 'bg-danger-dark',
  });
});

test.each<[string, string, ListStatComparison | '' | undefined, string[]]>([
  ['what counts keeps its colour', '', [{ value1: 'TOTAL_USERS' }, { value2: '' }, { value3: '' }], ['TOTAL_USERS']],
  [
    'the comparison wins over the choice',
    'TOTAL_USERS',
    [{ value1: '' }, { value2: 'TOTAL_USERS_ACTIVE' }],
    ['TOTAL_USERS_ACTIVE'],
  ],
  ['an empty comparison greys all', 'TOTAL_USERS', [], []],
  ['only the chosen tile is lit', 'TOTAL_USERS_INACTIVE', '', ['TOTAL_USERS_INACTIVE']],
  ['a field of no tile greys all', 'TOTAL_STARS', undefined, []],
])('%s', (_case, chosen, comparison, expected) => {
  expect(lit(ListStats.getUsersListStatsDisabled(false, chosen, comparison))).toEqual(expected);
});

test('lists number their comparisons in their own ways', () => {
  const logins: ListStatComparison = [
    { value1: 'ACTIVITY7' },
    { value5: 'ACTIVITY150' },
    { value6: '' },
    { value4: 'USER_COUNT' },
  ];
  expect(lit(ListStats.getLoginHistoryListStatsDisabled(false, '', logins))).toEqual([
    'ACTIVITY7',
    'ACTIVITY150',
    'USER_COUNT',
  ]);
  expect(lit(ListStats.getTeamsListStatsDisabled(false, '', [{ value0: 'TOTAL_TEAMS' }, { value1: '' }]))).toEqual([
    'TOTAL_TEAMS',
  ]);
});

test('a list shows its counts, and then its choice', () => {
  const counts = { TOTAL_CONTRACTS: 4, TOTAL_CONTRACTS_ACTIVE: 0, TOTAL_CONTRACTS_IN_LAST_60_DAYS: 1 };
  const fields = ListStats.getContractsListStats().map(({ field }) => field!);
  expect(classes(tilesNow(fields, counts))).toEqual(['bg-primary', GREY, GREY, 'badge-danger', GREY, GREY]);
  expect(lit(tilesNow(fields, counts, 'TOTAL_CONTRACTS_ACTIVE'))).toEqual(['TOTAL_CONTRACTS_ACTIVE']);
  expect(tilesNow(fields, undefined)).toEqual(ListStats.getContractsListStats());
});
