import { describe, expect, it } from 'vitest';
import type { ListReply } from '../../domain/records/list-reply.ts';
import type { LookupRef } from '../../domain/records/references.ts';
import type { Sport } from '../../domain/sports/teams/sport.ts';
import type { SportEnterpriseRow, SportsManager } from '../../domain/sports/teams/sports-manager.ts';
import { starIdOf } from '../../domain/sports/teams/squad-member.ts';
import type { TeamMember } from '../../domain/sports/teams/team-member.ts';
import type { Team } from '../../domain/sports/teams/team.ts';
import type { EventParticipant } from '../../domain/sports/tournaments/event-participant.ts';
import type { TournamentEvent } from '../../domain/sports/tournaments/tournament-event.ts';
import type { TournamentParticipant } from '../../domain/sports/tournaments/tournament-participant.ts';
import type { Tournament } from '../../domain/sports/tournaments/tournament.ts';
import { startTestServer } from '../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, fan] = await Promise.all([server.signIn('ridge.admin'), server.signIn('ridge.fan')]);
const codes = await server.visitor.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
const code = (type: string, name: string) => codes[type]!.find(({ lookup_name }) => lookup_name === name)!;
const rows = async <T>(path: string, who = admin) => (await who.list<T>(path)).rows;
const teamCalled = async (name: string, enterpriseId = 1) =>
  (await rows<Team>(`teams?enterprise.enterprise_id=${enterpriseId}&search=${name}`))[0]!;
const statusOf = async (method: string, path: string, body: object) => (await admin.ask(method, path, body)).status;
const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();
const [falcons, rovers, herons] = [
  await teamCalled('Falcons'),
  await teamCalled('Rovers'),
  await teamCalled('Herons', 2),
];
const PNG = Uint8Array.from(
  Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
);

it("does not offer a team's members to it again, whatever the length of a page", async () => {
  const offered = async (teamId: number, more = '') => {
    const unused = `unused_in=teammembers&unused_at=star.star_id&unused_with.team.team_id=${teamId}`;
    return (await admin.get<{ ID: number }[]>(`userprofiles?type=drop&${unused}${more}`)).map(({ ID }) => ID);
  };
  const [known] = await rows<TeamMember>('teammembers');
  const everybody = (await admin.get<{ ID: number }[]>('userprofiles?type=drop')).map(({ ID }) => ID);
  const inTeam = await rows<TeamMember>(`teammembers?team.team_id=${known!.team.team_id}`);
  const free = everybody.filter((id) => !inTeam.some(({ star }) => star.star_id === id));
  expect(free.length).toBeLessThan(everybody.length);
  expect(await offered(known!.team.team_id)).toEqual(free);
  expect(await offered(known!.team.team_id, '&limit=3')).toEqual(free.slice(0, 3));
  expect(await offered(0)).toEqual(everybody);
  const odd = 'userprofiles?type=drop&unused_in=teammembers&unused_at=star.star_name';
  expect((await admin.ask('GET', odd)).status).toBe(400);
});

describe('a sport', () => {
  const published = async (id: number) =>
    (await admin.get<{ NAME: string }[]>(`/assets/enterprises/${id}/sports/sports.json`)).map(({ NAME }) => NAME);

  it('is played by its creator at once, and keeps its key', async () => {
    const { _id } = await admin.post<Sport>('sports', { sport_name: 'table/tennis', display_name: 'Ping-pong' });
    const changed = await admin.put<Sport>(`sports/${_id}`, { sport_name: 'X', display_name: 'Table tennis' });
    expect(changed.sport_name).toBe('TABLE_TENNIS');
    expect(await published(1)).toContain('Table tennis');
  });

  it('is switched for the enterprises that the caller administers, and no others', async () => {
    const golf = (await rows<Sport>('sports?search=golf'))[0]!;
    const listed = await admin.get<ListReply<SportEnterpriseRow>>(
      `sportsmanager?type=enterprises&sport_id=${golf._id}`,
    );
    expect(listed.rows).toEqual([{ _id: 2, enterprise_name: 'Lakeside School', short_name: 'Lakeside' }]);
    const takeUp = (enterprise_id: number) =>
      admin.ask('POST', 'sportsmanager', { enterprise: { enterprise_id }, sport_id: golf._id, top_players: [] });
    expect((await takeUp(4)).status).toBe(403);
    const { _id } = (await takeUp(2)).body as SportsManager;
    expect(await published(2)).toContain('Golf');
    expect(await statusOf('PUT', `sportsmanager/${_id}`, { social_medias: { x: 'x'.repeat(2001) } })).toBe(400);
    await admin.ask('PATCH', `sportsmanager/${_id}`, { is_enabled: false });
    expect(await published(2)).not.toContain('Golf');
  });

  it('of an enterprise is lent to its children, who read and play it but leave it as it is', async () => {
    const child = await server.signIn('demo.user', 2);
    const own = await admin.post<Sport>('sports', { sport_name: 'kabaddi', display_name: 'Kabaddi' });
    const known = async () =>
      (await rows<Sport>('sports?search=kabaddi', child)).map(({ display_name }) => display_name);
    const takeUp = (who: typeof admin, enterprise_id: number) =>
      who.ask('POST', 'sportsmanager', { enterprise: { enterprise_id }, sport_id: own._id, top_players: [] });
    const { rows: offered } = await admin.get<ListReply<SportEnterpriseRow>>(
      `sportsmanager?type=enterprises&sport_id=${own._id}`,
    );
    expect(offered.map(({ _id }) => _id)).toEqual([2]);
    expect(await known()).toEqual([]);

    const platform = await server.signIn('super.admin');
    expect([(await takeUp(platform, 3)).status, (await takeUp(admin, 2)).status]).toEqual([400, 200]);
    expect([await known(), await published(2)]).toEqual([['Kabaddi'], expect.arrayContaining(['Kabaddi'])]);
    expect(await rows<Sport>('sports?search=kabaddi&enterprise.enterprise_id=3', platform)).toEqual([]);
    const team = { ...herons, team_members: [], team_name: 'Raiders', team_short_name: 'Raiders', sport_id: own._id };
    expect(await admin.post<Team>('teams', team)).toMatchObject({ sport_id: { display_name: 'Kabaddi' } });

    await admin.put(`sports/${own._id}`, { display_name: 'Team kabaddi' });
    expect([await known(), await published(2)]).toEqual([['Team kabaddi'], expect.arrayContaining(['Team kabaddi'])]);
  });
});

describe('a team', () => {
  it('is found by its sport and by a member', async () => {
    const names = async (query: string) => (await rows<Team>(`teams?${query}`, fan)).map((one) => one.team_short_name);
    expect(await names(`sport_id=${rovers.sport_id._id}&status.lookup_name=ACTIVE`)).toEqual(['Rovers']);
    const ofArjun = `selectedstarid=${starIdOf(falcons.team_members[1]!)}`;
    expect(await names(ofArjun)).toEqual(['Falcons', 'First XI', 'Rangers', 'Rhinos']);
  });

  it('takes each of its own people once', async () => {
    const [own, foreign] = [rovers.team_members[0]!, herons.team_members[0]!];
    expect(await statusOf('PUT', `teams/${rovers._id}`, { team_members: [own, own] })).toBe(409);
    expect(await statusOf('PUT', `teams/${rovers._id}`, { team_members: [foreign] })).toBe(400);
  });

  it('knows a coach whose type was not chosen', async () => {
    const types = (members: Team['team_members']) => members.map((member) => member.user_type_name);
    const untyped = rovers.team_members.map((member) => ({ ...member, user_type_id: null }));
    const { team_members } = await admin.put<Team>(`teams/${rovers._id}`, { team_members: untyped });
    expect(types(team_members)).toEqual(types(rovers.team_members));
    expect(types(team_members)).toContain('COACHES');
  });

  it('keeps a picture with its member when the order changes, until it is removed', async () => {
    const save = (body: object, ...files: [string, string, typeof PNG][]) =>
      admin.put<Team>(`teams/${rovers._id}`, admin.form(['TeamsData', body], ...files));
    const first = await save({ team_members: rovers.team_members }, ['teamMemberImg', '1.png', PNG]);
    const { member_image_path, member_image_name } = first.team_members[1]!;
    const shown = async () => (await fan.ask('GET', `/${member_image_path}/${member_image_name}`)).status;
    const forged = { ...first.team_members[2]!, member_image_path, member_image_name };
    const { team_members } = await save({ team_members: [first.team_members[1], forged] });
    expect(team_members.map((one) => one.member_image_name)).toEqual([member_image_name, '']);
    expect(await shown()).toBe(200);
    await save({ team_members, removed_files: ['team_members/0'] });
    await expect.poll(shown).toBe(404);
  });
});

it('leads from a tournament to a match with its line-ups, and refuses what does not fit', async () => {
  const cup = await admin.post<Tournament>('tournaments', {
    tournament_name: 'Winter Cup',
    tournament_type: code('TOURNAMENT_TYPES', 'KNOCKOUT'),
    tournament_subtype: code('TOURNAMENT_SUBTYPES', 'MEN'),
    organizer: 'Sports office',
    start_date: inDays(2),
    end_date: inDays(9),
    participants: [{ team: falcons._id }, { team: herons._id }, { team: rovers._id }],
  });
  expect(cup).toMatchObject({ statusDisplay: 'YET_TO_START', participants: { length: 3 } });
  const squads = await rows<TournamentParticipant>(`tournamentparticipants?tournament.tournament_id=${cup._id}`, fan);
  expect(squads[0]).toMatchObject({ enterprise: { enterprise_id: 2 }, team: { sportId: herons.sport_id._id } });
  expect(squads[1]!.stars).toHaveLength(falcons.team_members.length - 1);
  expect(await statusOf('PUT', `tournamentparticipants/${squads[0]!._id}`, { stars: squads[1]!.stars })).toBe(400);

  const match = await admin.post<TournamentEvent>('tournamentevents', {
    tournament: cup._id,
    sport_id: falcons.sport_id,
    iot_event_name: 'Winter final',
    start_datetime: inDays(2),
    end_datetime: inDays(2.1),
    registration_fee: '99',
  });
  expect(match).toMatchObject({ sport_id: falcons.sport_id, event_name: 'Winter final', registration_fee: '0' });
  const enter = (team: Team, stars: object[] = []) =>
    statusOf('POST', 'eventparticipants', { iot_event: match._id, team: team._id, stars });
  expect(await enter(rovers)).toBe(400);
  expect(await enter(falcons, falcons.team_members)).toBe(400);
  expect(await enter(herons, squads[0]!.stars)).toBeLessThan(300);
  expect(await enter(herons)).toBe(409);
  expect(await statusOf('PUT', `tournaments/${cup._id}`, { participants: [] })).toBe(412);

  await admin.put(`tournaments/${cup._id}`, { tournament_name: 'Frost Cup' });
  const [entry] = await rows<EventParticipant>(`eventparticipants?iot_event.iot_event_id=${match._id}`, fan);
  expect(entry).toMatchObject({ tournament: { tournament_name: 'Frost Cup' } });
  const coming = `tournamentevents?tab=futureevents&team_id=${herons._id}&tournament.tournament_id=${cup._id}`;
  expect(await rows(coming, fan)).toMatchObject([{ _id: match._id, tournament: { tournament_name: 'Frost Cup' } }]);

  await admin.ask('PATCH', `tournamentevents/${match._id}`, { status: code('TEAM_STATUSES', 'INACTIVE') });
  expect(await rows(coming, fan)).toEqual([]);
  await admin.ask('PATCH', `tournamentevents/${match._id}?action=cancel`, {});
  expect(await statusOf('PUT', `tournamentevents/${match._id}`, { iot_event_name: 'Too late' })).toBe(409);
});

it('takes one team, with photos by position, for a school that is invited to a match', async () => {
  const match = (await rows<TournamentEvent>('tournamentevents?search=old boys'))[0]!;
  const invitedOtherEnterprise = { enterpriseName: 'Hill School', enterpriseEmail: 'office@hill.example' };
  await admin.ask('PATCH', `tournamentevents/${match._id}`, { invitedOtherEnterprise, isInviteEnterpriseAction: true });
  const invitations = `tournamenteventinvitedenterprises?iot_event.iot_event_id=${match._id}`;
  const twin = { f_name: 'Sam', l_name: 'Lee', user_type: 'Athlete' };
  const entry = {
    tournament_event_invited_enterprise_id: (await admin.list(invitations)).rows[0]!._id,
    team: { team_name: 'Hill Hawks', team_short_name: 'Hawks' },
    players: [twin, twin],
  };
  const form = admin.form(['eventParticipantData', entry], ['imageFile', '1', PNG]);
  expect(await admin.post('eventparticipantentries', form)).toMatchObject({
    iot_event: { iot_event_id: match._id },
    players: [{ player_image: { image_name: '' } }, { player_image: { image_name: expect.stringContaining('.png') } }],
  });
  expect(await statusOf('POST', 'eventparticipantentries', entry)).toBe(409);
  expect(await rows(invitations, fan)).toMatchObject([{ team_display_name: 'Hill Hawks' }]);
});
