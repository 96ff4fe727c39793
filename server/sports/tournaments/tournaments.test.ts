import { expect, it } from 'vitest';
import { tournamentDefaultsEnum } from '../../../domain/constants/vocabulary.ts';
import { laidOver } from '../../../domain/admin/users/rights-matrix.ts';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import { endAfter } from '../../../domain/dates/time-window.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import type { Event } from '../../../domain/events/event.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { Notification } from '../../../domain/notifications/notification.ts';
import { starIdOf } from '../../../domain/sports/teams/squad-member.ts';
import type { Team } from '../../../domain/sports/teams/team.ts';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import type { Tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { SportsManager } from '../../../domain/sports/teams/sports-manager.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');

it('gives a new enterprise all sports and one default tournament, which keeps its name and stays', async () => {
  const platform = await server.signIn('super.admin');
  const { _id } = await platform.post('enterprises', { enterprise_name: 'Hill School', short_name: 'Hill' });
  const enterprise = { enterprise_id: _id };
  const listed = async () => (await platform.list<Tournament>(`tournaments?enterprise.enterprise_id=${_id}`)).rows;
  const played = async () =>
    (await platform.get<{ NAME: string }[]>(`sports?type=drop&played=true&enterprise.enterprise_id=${_id}`)).map(
      ({ NAME }) => NAME,
    );
  expect(await played()).toContain('Golf');
  const managers = await platform.list<SportsManager>(`sportsmanager?enterprise.enterprise_id=${_id}&limit=50`);
  const golf = managers.rows.find(({ sport }) => sport?.display_name === 'Golf')!;
  await platform.ask('PATCH', `sportsmanager/${golf._id}`, { is_enabled: false, enterprise });
  expect(await played()).not.toContain('Golf');
  await platform.post('sports', { enterprise, sport_name: 'Darts', display_name: 'Darts' });
  const [own] = await listed();
  expect((await platform.ask('POST', 'tournaments', own!)).status).toBe(409);
  expect((await platform.ask('PATCH', `tournaments/${own!._id}?action=cancel`, {})).status).toBe(409);
  await platform.put(`tournaments/${own!._id}`, { tournament_name: 'Cup', organizer: 'Staff club' });
  expect(await listed()).toMatchObject([
    { tournament_name: tournamentDefaultsEnum.NAME, organizer: 'Staff club', statusDisplay: 'IN_PROGRESS' },
  ]);
});

it('counts the tiles across the tabs', async () => {
  const { stats, totalCount } = await admin.list('tournaments?tab=FUTURE');
  const closed = await admin.list('tournaments?tab=CLOSED');
  expect(stats).toMatchObject({ TOTAL_TOURNAMENTS_FUTURE: totalCount, TOTAL_TOURNAMENTS_CLOSED: closed.totalCount });
  expect(closed.totalCount).toBeGreaterThan(0);
});

// At any hour the day in one of these two zones is another than in UTC.
it.each([
  ['SST', -660],
  ['LINT', 840],
])('keeps a one-day tournament open for all of its day in the zone %s', async (name, offset) => {
  const harbour = await server.signIn('harbour.admin');
  const codes = await harbour.get<Record<string, LookupRef[]>>('/assets/enterprises/3/lookup_codes/list/en.json');
  const default_timezone = codes['TIME_ZONES']!.find(({ lookup_name }) => lookup_name === name)!;
  const [sample] = (await harbour.list<Tournament>('tournaments')).rows;
  const day = dayIn(new Date(), offset);
  const made = await harbour.post<Tournament>('tournaments', {
    ...sample,
    tournament_name: `Cup ${name}`,
    start_date: day,
    end_date: day,
  });
  await harbour.put(`userprofiles/${made.created_by!._id}`, { preferences: { default_timezone } });
  await harbour.put(`tournaments/${made._id}`, { organizer: 'Staff club' });
  expect((await harbour.list(`tournaments?tab=ACTIVE&search=Cup ${name}`)).rows).toMatchObject([
    { statusDisplay: 'IN_PROGRESS', organizer: 'Staff club' },
  ]);
});

it('refuses a taken facility by the code that each form knows', async () => {
  const { rows } = await admin.list<TournamentEvent>('tournamentevents?tab=futureevents&is_enabled=true');
  const [held, other] = rows.filter(({ facility }) => facility);
  const { facility, start_datetime, end_datetime } = held!;
  expect((await admin.ask('POST', 'tournamentevents', held!)).body).toMatchObject({ code: '2027' });
  const moved = await admin.ask('PUT', `tournamentevents/${other!._id}`, { facility, start_datetime, end_datetime });
  expect(moved.body).toMatchObject({ code: '2014' });

  const next = { ...held, start_datetime: end_datetime, end_datetime: endAfter(end_datetime, 60) };
  const replies = [
    await admin.ask('POST', 'tournamentevents', next),
    await admin.ask('POST', 'tournamentevents', next),
  ];
  expect(replies.map(({ status }) => status)).toEqual([200, 409]);
});

it('takes no team and no match into a cancelled tournament', async () => {
  const [cancelled] = (await admin.list('tournaments?is_canceled=true')).rows;
  const [team] = (await admin.list('teams')).rows;
  const [match] = (await admin.list<TournamentEvent>('tournamentevents?tab=futureevents')).rows;
  const tournament = cancelled!._id;
  const replies = [
    await admin.ask('POST', 'tournamentparticipants', { tournament, team: team!._id }),
    await admin.ask('POST', 'tournamentevents', { ...match, facility: null, tournament }),
  ];
  expect(replies.map(({ body }) => body)).toMatchObject([{ code: 'NOT_POSSIBLE' }, { code: 'NOT_POSSIBLE' }]);
});

it('lets nobody save a list of teams that others have changed since it was read', async () => {
  const tournaments = (await admin.list<Tournament>('tournaments?tab=FUTURE')).rows.filter((one) => !one.is_canceled);
  const read = await admin.get<Tournament>(`tournaments/${tournaments[0]!._id}`);
  const { _id: id, participants: teams } = read;
  const office = await server.signIn('ridge.office');
  const entered = new Set(teams!.map(({ team }) => team.team_id));
  const team = (await admin.list<Team>('teams')).rows.find(({ _id }) => !entered.has(_id))!;
  const save = (seen: string) =>
    admin.ask('PUT', `tournaments/${id}`, { participants: teams }, { 'if-match': `"${seen}"` });

  const added = await office.post('tournamentparticipants', { tournament: id, team: team._id });
  expect((await save(read.updatedAt)).status).toBe(409);
  const { updatedAt, participants } = await admin.get<Tournament>(`tournaments/${id}`);
  expect(participants).toHaveLength(teams!.length + 1);
  await office.remove(`tournamentparticipants/${added._id}`);
  expect((await save(updatedAt)).status).toBe(409);
});

it('has no team that both wins and loses', async () => {
  const { _id } = (await admin.list('tournamentparticipants')).rows[0]!;
  const put = (result: object) => admin.ask('PUT', `tournamentparticipants/${_id}`, result);
  expect((await put({ is_won: true, is_lost: false })).status).toBe(200);
  expect((await put({ is_lost: true })).body).toMatchObject({ statusCode: 400, field: 'is_lost' });
  expect((await put({ is_won: false, is_lost: true })).status).toBe(200);
});

it('shows in the form of a match what its organizer changes of the event', async () => {
  const coach = await server.signIn('ridge.coach');
  const [match] = (await admin.list<TournamentEvent>('tournamentevents?search=Westfield v Ridge')).rows;
  const near = (hours: number) => new Date(Date.parse(match!.start_datetime) + hours * 3_600_000).toISOString();
  await coach.put(`events/${match!._id}`, {
    event_name: 'Away at Westfield',
    seat_limit: 40,
    registration_close_datetime: near(-1),
  });
  expect(await admin.get(`tournamentevents/${match!._id}`)).toMatchObject({
    iot_event_name: 'Away at Westfield',
    ticket_configuration: { max_ticket_limit: 40, prior_registration_period: 60 },
  });
  await coach.put(`events/${match!._id}`, { seat_limit: 20_000, start_datetime: near(1) });
  expect(await admin.get(`tournamentevents/${match!._id}`)).toMatchObject({
    ticket_configuration: { max_ticket_limit: 9999, prior_registration_period: 120 },
  });

  const save = async () => {
    const { ticket_configuration } = await admin.get<TournamentEvent>(`tournamentevents/${match!._id}`);
    const sent = { description: 'Bring water', ticket_configuration };
    return (await admin.put<TournamentEvent>(`tournamentevents/${match!._id}`, sent)).registration_close_datetime;
  };
  for (const close of [near(1), near(1.5), near(-1)]) {
    await coach.put(`events/${match!._id}`, { registration_close_datetime: close });
    expect(await save()).toBe(close);
  }
  expect(await coach.get(`events/${match!._id}`)).toMatchObject({ seat_limit: 20_000 });
  const codes = await admin.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
  const extension = { duration: match!.duration + 60, reason_extend: codes['REASONS_EVENT_CANCEL']![0] };
  const { body } = await coach.ask('PATCH', `events/${match!._id}?action=extend`, extension);
  expect(await save()).toBe((body as Event).end_datetime);
});

it('lets a role with the rights of the page switch off a match of somebody else, and on again', async () => {
  const [member, fan] = [await server.signIn('ridge.member'), await server.signIn('ridge.fan')];
  const members = (await admin.list<RoleRights>('rolerightsbypage')).rows.find(
    ({ user_role, user_type_id }) => user_role.lookup_name === 'ENTERPRISE_END_USER' && !user_type_id,
  )!;
  const { role_rights } = await admin.get<RoleRights>(`rolerightsbypage/${members._id}`);
  const granted = ['activate', 'inactivate'].map((right) => [`TOURNAMENT_EVENTS/actions/${right}`, true] as const);
  await admin.put(`rolerightsbypage/${members._id}`, { role_rights: laidOver(role_rights, new Map(granted)) });
  const [match] = (await member.list('tournamentevents?tab=futureevents')).rows;
  const path = `tournamentevents/${match!._id}`;
  const turn = async (is_enabled: boolean) => (await member.ask('PATCH', path, { is_enabled })).status;
  expect([await turn(false), (await fan.ask('GET', path)).status, await turn(true)]).toEqual([200, 404, 200]);
});

it('takes registrations and gives tickets back until the deadlines of the match', async () => {
  const member = await server.signIn('ridge.member');
  const [sample] = (await admin.list<TournamentEvent>('tournamentevents?tab=futureevents')).rows;
  const inHours = (hours: number) =>
    new Date(Math.ceil(Date.now() / 60_000) * 60_000 + hours * 3_600_000).toISOString();
  const match = { ...sample, facility: null, start_datetime: inHours(2), end_datetime: inHours(3) };
  const { _id } = await admin.post<TournamentEvent>('tournamentevents', match);
  const close = (ticket_configuration: object) => admin.put(`tournamentevents/${_id}`, { ticket_configuration });
  const register = async (who: Visitor) =>
    (await who.ask('POST', 'eventregistrations?action=request', { event: { event_id: _id } })).status;
  const move = async (who: Visitor, currentStatus: string) => {
    const { eventRegistrationData: own } = await member.get<Event>(`events/${_id}`);
    const change = { currentStatus, previousStatus: own!.registration_status_field };
    return (await who.ask('PUT', `eventregistrations/${own!._id}`, change)).status;
  };
  await close({ prior_registration_period: 60, ticket_cancellation_period: 180 });
  expect([await register(member), await move(admin, 'is_active'), await move(member, 'is_canceled')]).toEqual([
    200, 200, 403,
  ]);
  await close({ prior_registration_period: 180, ticket_cancellation_period: 60 });
  expect([await register(await server.signIn('ridge.fan')), await move(member, 'is_canceled')]).toEqual([409, 200]);
});

it('tells the players in a line-up that their match is cancelled', async () => {
  const athlete = await server.signIn('ridge.athlete');
  const { team_members } = (await admin.list<Team>('teams?search=Falcons')).rows[0]!;
  const arjun = team_members.find(({ f_name }) => f_name === 'Arjun')!;
  const query = `tournamentevents?tab=futureevents&user_profile_id=${starIdOf(arjun)}`;
  const match = (await admin.list<TournamentEvent>(query)).rows[0]!;
  await admin.ask('PATCH', `tournamentevents/${match._id}?action=cancel`, { is_canceled: true });
  const told = await athlete.list<Notification>('notifications?type=list&search=cancelled');
  expect(told.rows.map(({ object }) => object?.object_id)).toContain(match._id);
});

it('cancels all matches of a cancelled tournament that are not over yet', async () => {
  const canceledIn = async (id: number) =>
    (await admin.list<TournamentEvent>(`tournamentevents?tournament.tournament_id=${id}&limit=100`)).rows.map(
      ({ end_datetime, is_canceled }) => [new Date(end_datetime) > new Date(), !!is_canceled],
    );
  const [coming] = (await admin.list<TournamentEvent>('tournamentevents?tab=futureevents')).rows;
  const id = coming!.tournament.tournament_id;
  const before = await canceledIn(id);
  expect(before).toContainEqual([true, false]);
  expect((await admin.ask('PATCH', `tournaments/${id}?action=cancel`, {})).status).toBe(200);
  expect(await canceledIn(id)).toEqual(before.map(([isOpen, was]) => [isOpen, was || isOpen]));
});
