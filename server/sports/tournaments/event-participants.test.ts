import { expect, it } from 'vitest';
import type { EventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import type { TournamentEventInvitedEnterprise } from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const [admin, fan] = await Promise.all([server.signIn('ridge.admin'), server.signIn('ridge.fan')]);
const first = async <T = { _id: number }>(path: string) => (await admin.list<T>(path)).rows[0]!;
const matchCalled = async (name: string) => (await first(`tournamentevents?search=${name}`))._id;
const entriesOf = async (match: number, more = '') =>
  (await fan.list<EventParticipant>(`eventparticipants?iot_event.iot_event_id=${match}${more}`)).rows;
const invitationsTo = async (match: number) =>
  (
    await admin.list<TournamentEventInvitedEnterprise>(
      `tournamenteventinvitedenterprises?iot_event.iot_event_id=${match}`,
    )
  ).rows;
const statusOf = async (method: string, path: string, body: object) => (await admin.ask(method, path, body)).status;

it('links an invited school to its team, whose organizer and stars are its own', async () => {
  const match = await matchCalled('Kingfishers v First XI');
  const [own, guest] = (await entriesOf(match)) as [EventParticipant, EventParticipant];
  await admin.ask('DELETE', `eventparticipants/${guest._id}`);
  const invited_enterprises = [{ enterprise_id: 4, newlyInvited: true }];
  await admin.ask('PATCH', `tournamentevents/${match}`, { invited_enterprises, isInviteEnterpriseAction: true });
  const waiting = await invitationsTo(match);
  expect(waiting.map((one) => [one.enterprise.enterprise_id, one.has_known_teams, one.team_display_name])).toEqual([
    [2, true, undefined],
    [4, false, undefined],
  ]);

  const entry = { iot_event: match, team: guest.team.team_id, stars: guest.stars };
  expect(await statusOf('POST', 'eventparticipants', { ...entry, organizer: own.organizer })).toBe(400);
  expect(await statusOf('POST', 'eventparticipants', { ...entry, stars: own.stars })).toBe(400);
  const linked = await admin.post<EventParticipant>('eventparticipants', entry);
  expect(linked.tournament_event_invited_enterprise_id).toMatchObject({ _id: waiting[0]!._id });
  expect((await invitationsTo(match))[0]!.eventParticipantDataObj).toMatchObject({ _id: linked._id });
  expect(await entriesOf(match, `&uninvited_in=${match}`)).toMatchObject([{ _id: own._id }]);
});

it.each([
  ['a coming match', 'Ridge v Lakeside', 200],
  ['a match that is over', 'Falcons v Herons', 409],
  ['a cancelled match', 'Comets v Northgate', 409],
])('switches an entry only while it is open, but always corrects its line-up: %s', async (_what, name, status) => {
  const [{ _id, stars, team }] = (await entriesOf(await matchCalled(name))) as [EventParticipant];
  expect(await statusOf('PATCH', `eventparticipants/${_id}`, { is_enabled: false })).toBe(status);
  const rovers = await first('teams?search=Rovers');
  const corrected = await admin.put(`eventparticipants/${_id}`, { stars: stars.slice(1), team: rovers._id });
  expect(corrected).toMatchObject({ stars: { length: stars.length - 1 }, team: { team_id: team.team_id } });
});

it('shows who plays in a match that is switched off only to those who still see it', async () => {
  const match = await matchCalled('Rovers v Westfield');
  const counts = (who: Visitor) =>
    Promise.all(
      ['eventparticipants', 'eventparticipantentries', 'tournamenteventinvitedenterprises'].map(
        async (path) => (await who.list(`${path}?iot_event.iot_event_id=${match}`)).rows.length,
      ),
    );
  expect(await counts(fan)).toEqual([1, 1, 1]);
  await admin.put(`tournamentevents/${match}`, { is_enabled: false });
  expect([await counts(fan), await counts(admin)]).toEqual([
    [0, 0, 0],
    [1, 1, 1],
  ]);
  await admin.put(`tournamentevents/${match}`, { is_enabled: true });
});

it('keeps an entry that has statistics', async () => {
  const [played] = await entriesOf(await matchCalled('Rovers v Otters'));
  expect((await admin.ask('DELETE', `eventparticipants/${played!._id}`)).status).toBe(412);
});

it('takes no team for a cancelled match, and keeps a visitor’s team with its invitation', async () => {
  const [calledOff] = await invitationsTo(await matchCalled('Comets v Northgate'));
  const team = { team_name: 'Northgate Stars', team_short_name: 'Stars' };
  const body = { tournament_event_invited_enterprise_id: calledOff!._id, team, players: [] };
  expect(await statusOf('POST', 'eventparticipantentries', body)).toBe(409);

  const [entered] = await invitationsTo(await matchCalled('Rovers v Westfield'));
  expect(await admin.put(`eventparticipantentries/${entered!.eventParticipantDataObj!._id}`, body)).toMatchObject({
    tournament_event_invited_enterprise_id: entered!._id,
    iot_event: entered!.iot_event,
    team,
    players: [],
  });
});

it.each([
  ['Falcons v Herons', 409],
  ['Comets v Northgate', 409],
  ['Ridge v Lakeside', 200],
])('invites schools only to a match that is not over: %s', async (name, status) => {
  const invited_enterprises = [{ enterprise_id: 4, newlyInvited: true }];
  const body = { invited_enterprises, isInviteEnterpriseAction: true };
  expect(await statusOf('PATCH', `tournamentevents/${await matchCalled(name)}`, body)).toBe(status);
});
