import { describe, expect, it } from 'vitest';
import type { AthleteSummaryStats } from '../../../domain/sports/statistics/career-stats.ts';
import { playerIdOf, type EventStats, type PlayerStats } from '../../../domain/sports/statistics/event-stats.ts';
import type { GoalSetting } from '../../../domain/sports/statistics/goal-setting.ts';
import { OF_ONE_MATCH } from '../../../domain/sports/statistics/figure-values.ts';
import { categoriesOf, SPORT_FIGURES } from '../../../domain/sports/statistics/sport-figures.ts';
import { starIdOf } from '../../../domain/sports/teams/squad-member.ts';
import type { EventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { checkedFigures } from './checked-figures.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const coach = await server.signIn('ridge.coach');
const athlete = await server.signIn('ridge.athlete');
const member = await server.signIn('ridge.member');
const fan = await server.signIn('ridge.fan');
const platform = await server.signIn('super.admin');

const entries = (await admin.list<EventParticipant>('eventparticipants?type=list&limit=200')).rows;
const sidesOf = (match: string) => entries.filter(({ iot_event }) => iot_event.iot_event_name === match);
const falcons = sidesOf('Falcons v Herons')[0]!;
const [clara, arjun] = falcons.stars.map(starIdOf) as [number, number];

function statsOf(match: string, stats: object, more: object = {}) {
  const [side] = sidesOf(match);
  const row = { tournament_event_team_id: side!._id, user_profile_id: starIdOf(side!.stars[1]!), stats, edit: true };
  return { tournament_event_id: side!.iot_event.iot_event_id, tournament_event_stats: [row], ...more };
}
async function stored(path: string, match: string, category = ''): Promise<PlayerStats[]> {
  const query = `tournament_event_id=${sidesOf(match)[0]!.iot_event.iot_event_id}${category && `&event_stat_type=${category}`}`;
  const { rows } = await fan.list<EventStats>(`${path}?${query}`);
  expect(rows).toHaveLength(1);
  return rows[0]!.tournament_event_stats;
}

describe('match statistics', () => {
  it('keeps one record for each match and category, with the known figures only', async () => {
    const save = (event_stat_type: string, stats: object) =>
      coach.post<EventStats>(
        'soccer_event_stats',
        statsOf('Rovers v Westfield', stats, { event_stat_type, sport_id: 1 }),
      );
    await save('DEFENSIVE', { drb: '1' });
    await save('OFFENSIVE', { drb: '5' });
    const saved = await save('DEFENSIVE', { drb: '2', goals: '9' });
    const [side] = sidesOf('Rovers v Westfield');
    expect(saved).toMatchObject({ sport_id: side!.team.sport_id, tournament_id: side!.tournament.tournament_id });
    expect(await stored('soccer_event_stats', 'Rovers v Westfield', 'DEFENSIVE')).toEqual([
      { tournament_event_team_id: side!._id, user_profile_id: side!.stars[1]!.star_profile_id, stats: { drb: '2' } },
    ]);
    expect(await stored('soccer_event_stats', 'Rovers v Westfield', 'OFFENSIVE')).toMatchObject([
      { stats: { drb: '5' } },
    ]);
    const emptied = await coach.put(`soccer_event_stats/${saved._id}`, { tournament_event_stats: null });
    expect(emptied).toMatchObject({ tournament_event_stats: [] });
  });

  const derby = 'Ridge v Lakeside';
  const stranger = { tournament_event_stats: statsOf('Falcons v Herons', {}).tournament_event_stats };
  const batting = statsOf('Kingfishers v First XI', {}, { event_stat_type: 'BATTING' });
  it.each([
    ['a member', member, 'basketball', statsOf(derby, {}), 403],
    ['a coach of other sports', coach, 'cricket', batting, 403],
    ['a match of another sport', admin, 'basketball', batting, 400],
    ['a category of another sport', admin, 'cricket', { ...batting, event_stat_type: 'PASSING' }, 400],
    ['a team of another match', coach, 'basketball', statsOf(derby, {}, stranger), 400],
    ['a row that is none', coach, 'basketball', statsOf(derby, {}, { tournament_event_stats: [7] }), 400],
    ['a value that is no figure', coach, 'basketball', statsOf(derby, { ppg: { a: 1 } }), 400],
  ])('refuses %s', async (_, who, sport, body, status) => {
    expect((await who.ask('POST', `${sport}_event_stats`, body)).status).toBe(status);
  });

  it('lists the matches in which a team or a player has figures, latest first, within the enterprise', async () => {
    const played = (whose: string) => `basketball_event_stats?type=played&${whose}`;
    for (const whose of [`team_id=${falcons.team.team_id}`, `user_profile_id=${arjun}`]) {
      const { rows } = await fan.list<EventParticipant>(played(whose));
      expect(rows.map(({ iot_event }) => iot_event.iot_event_name)).toEqual([
        'Ridge v Northgate',
        'Falcons v Herons',
        'Monsoon Cup final',
      ]);
    }
    // The one whose figures these are has left the line-up since.
    const stars = falcons.stars.filter((star) => starIdOf(star) !== arjun);
    await admin.put(`eventparticipants/${falcons._id}`, { stars });
    expect((await fan.list(played(`user_profile_id=${arjun}`))).totalCount).toBe(3);
    await admin.put(`eventparticipants/${falcons._id}`, { stars: falcons.stars });
    const match = `tournamentevents/${falcons.iot_event.iot_event_id}`;
    await admin.put(match, { is_enabled: false });
    const counts = [fan, admin, platform].map(
      async (who) => (await who.list(played(`user_profile_id=${arjun}`))).totalCount,
    );
    expect(await Promise.all(counts)).toEqual([2, 3, 3]);
    await admin.put(match, { is_enabled: true });
    const other = await server.signIn('harbour.admin');
    expect((await other.list(played(`user_profile_id=${arjun}`))).rows).toEqual([]);
    expect((await other.ask('GET', played(`user_profile_id=${arjun}&enterprise.enterprise_id=1`))).status).toBe(403);
  });
});

describe('the sample season', () => {
  const total = (rows: PlayerStats[], field: string) => rows.reduce((sum, { stats }) => sum + Number(stats[field]), 0);

  it('has figures in every category of every sport', async () => {
    for (const { sport, eventCollection } of SPORT_FIGURES) {
      const { rows } = await fan.list<EventStats>(`${eventCollection}?limit=100`);
      const filled = rows.filter((one) => one.tournament_event_stats.length).map((one) => one.event_stat_type ?? '');
      expect(new Set(filled)).toEqual(new Set(categoriesOf(sport)));
    }
  });

  it.each([
    ['cricket', 'First XI v Kingfishers', 'BATTING', 'runs_scored', 'BOWLING', 'runs_conceded'],
    ['american_football', 'Rhinos v Northgate', 'PASSING', 'pass_yds', 'RECEIVING', 'yds'],
    ['baseball', 'Rangers v Northgate', 'HITTING', 'runs', 'HITTING', 'runs_batted_in'],
    ['soccer', 'Rovers v Otters', 'DEFENSIVE', 'fouls', 'OFFENSIVE', 'fouled'],
  ])('adds up in %s', async (sport, match, one, field, other, twin) => {
    const sum = async (category: string, name: string) =>
      total(await stored(`${sport}_event_stats`, match, category), name);
    expect(await sum(one, field)).toBeGreaterThan(0);
    expect(await sum(one, field)).toBe(await sum(other, twin));
  });

  it('sums a career up from its matches', async () => {
    const { rows } = await fan.list<EventStats>('cricket_event_stats?event_stat_type=BATTING');
    const innings = rows.flatMap((one) => one.tournament_event_stats).filter((row) => playerIdOf(row) === arjun);
    const [career] = (await fan.list<AthleteSummaryStats>(`cricketathletesummarystats?user_profile_id=${arjun}`)).rows;
    expect(career!.stats).toMatchObject({ matches: '2', runs_scored: String(total(innings, 'runs_scored')) });
  });
});

it('takes a count with a fraction only where it is stored already', () => {
  const checked = (yel: string) => checkedFigures({ yel }, ['yel'], () => OF_ONE_MATCH, { yel: '1.5' });
  expect(checked('1.5')).toEqual({ yel: '1.5' });
  expect(() => checked('2.5')).toThrow('yel');
});

it('keeps one career summary for an athlete, written by administrators and the sport’s coaches', async () => {
  const path = 'basketballathletesummarystats';
  const save = (who: typeof coach, stats: object) => who.ask('POST', path, { user_profile_id: arjun, stats });
  expect((await save(athlete, { ppg: '99' })).status).toBe(403);
  for (const ppg of ['12345678901', 'abc', '2-1']) expect((await save(admin, { ppg })).status, ppg).toBe(400);
  await save(coach, { ppg: '21', wickets: '3' });
  const { rows } = await fan.list<AthleteSummaryStats>(`${path}?user_profile_id=${arjun}`);
  expect(rows.map(({ stats }) => stats)).toEqual([{ ppg: '21' }]);
  const restore = await setRights(admin, 'ENTERPRISE_END_USER', { ATHLETES: false });
  expect((await save(coach, { ppg: '30' })).status).toBe(403);
  await restore();
});

describe('goals', () => {
  const goalsOf = async (who: typeof coach) => (await who.list<GoalSetting>(`goalsettings?athlete_id=${arjun}`)).rows;
  const body = { athlete_id: arjun, sport_id: falcons.team.sport_id, stats_values: [{ ppg: '20' }, { nothing: '1' }] };

  it('are all the athlete’s, and a coach’s only where this coach set them', async () => {
    const [all, set] = [await goalsOf(athlete), await goalsOf(coach)];
    expect(all).toHaveLength(3);
    expect(set).toMatchObject([{ coach_id: clara, coach_name: 'Clara Bennett' }]);
    expect([await goalsOf(admin), await goalsOf(member)]).toEqual([[], []]);
    expect((await coach.ask('PUT', `goalsettings/${all[0]!._id}`, body)).status).toBe(404);
    const changed = await athlete.put(`goalsettings/${set[0]!._id}`, { ...body, coach_id: null });
    expect(changed).toMatchObject({ coach_id: clara, stats_values: [{ ppg: '20' }] });
  });

  it('name the caller as their coach, once for each athlete and sport', async () => {
    expect((await member.ask('POST', 'goalsettings/', body)).status).toBe(403);
    expect((await coach.ask('POST', 'goalsettings/', body)).status).toBe(409);
    expect((await athlete.ask('POST', 'goalsettings/', body)).status).toBe(409);
    expect(await admin.post('goalsettings/', { ...body, coach_id: clara })).toMatchObject({ coach_name: 'Rita Vance' });
  });
});
