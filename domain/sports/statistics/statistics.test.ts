import { describe, expect, it } from 'vitest';
import type { SquadMember } from '../teams/squad-member.ts';
import { isFigure, OF_ONE_MATCH, readFigure, shownFigure } from './figure-values.ts';
import { goalsIn, statsFieldsIn } from './goal-setting.ts';
import { participantDisplayName } from './participant-name.ts';
import { allFieldsOf, figuresOf } from './sport-figures.ts';
import { hasOnlyInactiveMembers, rowsToStore, sheetRows, withTyped, type Sheet } from './stats-sheet.ts';
import { statsColumnsOf } from './stats-tab-column-header.ts';

describe('column sets', () => {
  it.each([
    ['SOCCER', 'PASSING', 10],
    ['AMERICAN_FOOTBALL', 'PASSING', 15],
    ['SOFTBALL', 'PITCHING', 19],
    ['BASKETBALL', 'BOWLING', 14],
    ['SOCCER', 'BOWLING', undefined],
    ['SOCCER', 'constructor', undefined],
    ['GOLF', '', undefined],
  ])('%s %s has %s columns', (sport, tab, count) => expect(statsColumnsOf(sport, tab)?.length).toBe(count));

  it.each([
    ['CRICKET', 'BATTING', 'fifties', 'CRICKET_STATS.FIFITIES', 'fifties'],
    ['SOCCER', 'DETAILED', 'out_of_box', 'SOCCER_STATS.OUTOFBOX', 'out_of_box'],
    ['SOCCER', 'SUMMARY', 'ps_percentage', 'SOCCER_STATS.PS_PERCENTAGE', 'ps_percentage'],
    ['SOFTBALL', 'PITCHING', 'batting_average_against', 'BASEBALL_STATS.BATTING_AVERAGE', undefined],
  ])('%s %s titles %s with %s', (sport, tab, field, header, sortfield) => {
    const column = statsColumnsOf(sport, tab)!.find((one) => one.field === field)!;
    expect([column.header, column.sortfield]).toEqual([header, sortfield]);
  });

  it('names a field of two categories once', () => expect(allFieldsOf(figuresOf('BASEBALL')!)).toHaveLength(30));
});

it.each([
  ['ppg', ['21', '21.5', '.5', '', 7], ['abc', '2-1', '1 2', '12345678901', null]],
  ['ft_percentage', ['100%', '0', 62.5], ['100.5', '-1%', 101]],
  ['highest', ['54*', '54', '3/24'], ['high', '*', '-6']],
  ['ppg', ['12.5', 0], ['-3', -3]],
  ['eff', ['-6', -6], ['low']],
])('%s takes %j, and not %j', (field, good, bad) => {
  for (const value of good) expect(isFigure(value, field), String(value)).toBe(true);
  for (const value of bad) expect(isFigure(value, field), String(value)).toBe(false);
  expect(isFigure('Round 2, 2019', 'draft', { maxLength: 40 })).toBe(true);
});

it.each([
  ['yel', '1', '1.5'],
  ['ppg', '21', '21.5'],
  ['highest', '54*', '54.5*'],
  ['int', '2.0', 1.5],
])('%s of one match is %s, but not %s', (field, whole, part) => {
  expect(isFigure(whole, field, OF_ONE_MATCH)).toBe(true);
  expect(isFigure(part, field, OF_ONE_MATCH)).toBe(false);
});

it.each([
  'rating',
  'mins',
  'mpg',
  'innings_pitched',
  'pass_yds',
  'sck',
  'economy',
  'ps_percentage',
  'on_base_plus_slugging',
])('%s can be a fraction', (field) => expect(isFigure('6.5', field, OF_ONE_MATCH)).toBe(true));

it('careers hold whole totals, and means of several matches; a target can be any mean', () => {
  const fields = ['goals', 'tackles', 'ppg'];
  expect(fields.map((field) => isFigure('12.5', field, { countsOf: 'career' }))).toEqual([false, false, true]);
  expect(fields.map((field) => isFigure('12.5', field))).toEqual([true, true, true]);
});

const [ENGLISH, GERMAN] = ['123,456.00', '123.456,00'];
it.each([
  ['mins', '1,250', ENGLISH, '1250', '1,250'],
  ['mins', '1.250', GERMAN, '1250', '1.250'],
  ['ppg', '21,5', GERMAN, '21.5', '21,5'],
  ['ppg', '21,5', ENGLISH, '21.5', '21.5'],
  ['fg_percentage', '62.5%', ENGLISH, '62.5%', '62.5%'],
  ['highest', '54*', GERMAN, '54*', '54*'],
  ['bbi', '3/24', ENGLISH, '3/24', '3/24'],
  ['ppg', '2-1', ENGLISH, undefined, ''],
  ['ppg', '1,2,3', ENGLISH, undefined, ''],
])('%s %s, written like %s, is %s', (field, typed, sample, stored, shown) => {
  expect(readFigure(typed, field, sample)).toBe(stored);
  expect(shownFigure(stored, sample)).toBe(shown);
});

describe('a sheet', () => {
  const star = (star_profile_id: number, more: object = {}) =>
    ({ star_profile_id, is_active: true, ...more }) as SquadMember;
  const row = (team: number, player: number, stats: object) => ({
    tournament_event_team_id: team,
    user_profile_id: player,
    stats: { ...stats },
  });
  const home = {
    _id: 1,
    stars: [star(10), star(11), star(12, { is_active: 'true' }), star(13, { user_type_name: 'COACHES' })],
  };
  const away = { _id: 2, stars: [star(10)] };
  const hitting: Sheet = {
    figures: figuresOf('BASEBALL')!,
    category: 'HITTING',
    stored: [row(1, 10, { hits: '1', runs: '1' }), row(1, 10, { hits: '2' }), row(1, 99, { hits: '4' })],
    typed: { '2/10': { runs: '3' } },
  };

  it('has a row for each active member, with the last stored figures or zeros', () => {
    const rows = sheetRows(home, hitting);
    expect(rows.map(({ key }) => key)).toEqual(['1/10', '1/11', '1/13']);
    expect(rows[0]!.stats).toEqual({ hits: '2' });
    expect(Object.values(rows[1]!.stats)).toEqual(Array(16).fill('0'));
  });

  it('stores of a category what was stored or typed, each under its own team', () => {
    expect(rowsToStore([home, away], hitting)).toMatchObject([
      row(1, 10, { hits: '2' }),
      row(1, 99, { hits: '4' }),
      row(2, 10, { runs: '3', hits: '0' }),
    ]);
  });

  it('stores in basketball every player on the sheet, and whoever has left it with figures', () => {
    const sheet: Sheet = {
      figures: figuresOf('BASKETBALL')!,
      category: '',
      stored: [row(1, 98, { ppg: '0' }), row(1, 99, { ppg: '4' })],
      typed: {},
    };
    expect(rowsToStore([home, away], sheet)).toMatchObject([
      row(1, 10, { ppg: '0' }),
      row(1, 11, {}),
      row(2, 10, {}),
      row(1, 99, { ppg: '4' }),
    ]);
  });

  it('forgets a figure that is typed back', () => {
    const typed = withTyped({}, '1/10', 'hits', '5', { hits: 2 });
    expect(typed).toEqual({ '1/10': { hits: '5' } });
    expect(withTyped(typed, '1/10', 'hits', '2', { hits: 2 })).toEqual({});
  });

  it('cannot be sent only when all members are inactive', () => {
    const resting = { _id: 3, stars: [star(14, { is_active: false })] };
    const sides = [[resting], [resting, away], [{ _id: 4, stars: [] }]];
    expect(sides.map(hasOnlyInactiveMembers)).toEqual([true, false, false]);
  });
});

it.each([
  [{ enterprise: { enterprise_id: 2, short_name: 'Ridge' }, invited_enterprise_name: 'Lakeside' }, 'Ridge (Hawks)'],
  [{ enterprise: { enterprise_id: 1 }, invited_enterprise_name: 'Lakeside' }, 'Lakeside (Hawks)'],
  [{ enterprise: { enterprise_id: 1, short_name: 'Home' } }, 'Hawks'],
])('names a team by its enterprise: %#', (participant, name) => {
  expect(participantDisplayName({ ...participant, team: { team_name: 'Hawks' } }, '1')).toBe(name);
});

it('shows the goals that a sport has fields for, in the order of the fields', () => {
  const fields = statsFieldsIn([
    '_id',
    'tournament_event_stats.$.stats.ppg',
    'tournament_event_stats.$.stats.ft_percentage',
  ]);
  expect(fields[1]).toEqual({ ID: 2, NAME: 'ft_percentage', upperCase: 'FT %' });
  const goals = goalsIn({ stats_values: [{ ft_percentage: '80' }, { gone: '1' }, { ppg: '9' }] }, fields);
  expect(Object.entries(goals)).toEqual([
    ['ppg', '9'],
    ['ft_percentage', '80'],
  ]);
});
