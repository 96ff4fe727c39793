import { expect, it } from 'vitest';
import { ageAt, type Sportsperson } from '../../../domain/sports/athletes/sportsperson.ts';
import type { UserCompliment } from '../../../domain/sports/athletes/user-compliment.ts';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, coach, fan, stranger] = [
  await server.signIn('ridge.admin'),
  await server.signIn('ridge.coach'),
  await server.signIn('ridge.fan'),
  await server.signIn('harbour.admin'),
];
const found = async (query: string, as = admin) => (await as.list<Sportsperson>(query)).rows;
const [arjun, clara] = [(await found('athletes?search=Arjun'))[0]!, (await found('coaches?search=Clara'))[0]!];

it.each([
  ['2010-03-05', '2026-03-04T23:59:00Z', 15],
  ['2010-03-05', '2026-03-05T00:00:00Z', 16],
  ['2008-02-29', '2025-02-28T12:00:00Z', 16],
])('somebody born on %s is at %s %i years old', (born, now, age) => expect(ageAt(born, new Date(now))).toBe(age));

it('shows fans the facts of an athlete, and lets them find out nothing private', async () => {
  const [seen] = await found('athletes?search=Arjun', fan);
  expect(Object.keys(seen!.facts!).toSorted()).toEqual(['age', 'country', 'height', 'weight']);
  expect(['user_account', 'user_id', 'address'].filter((name) => name in seen!)).toEqual([]);
  expect((await found('athletes?search=Arjun', coach))[0]!.facts).not.toHaveProperty('date_of_birth');
  expect((await found('athletes?search=Arjun'))[0]!.facts).toHaveProperty('date_of_birth');
  expect(await found('athletes?search=ridge.athlete', fan)).toEqual([]);
  for (const query of ['address.city=Bengaluru', 'sort=alternative_phone$1', 'user_id=5'])
    expect((await fan.ask('GET', `athletes?type=list&${query}`)).status, query).toBe(400);
});

it('opens a child school’s athlete to the parent’s members and fans, without the groups', async () => {
  const [guest] = await found('athletes?enterprise.enterprise_id=2');
  for (const reader of [coach, fan])
    expect(await reader.get(`athletes/${guest!._id}`)).not.toHaveProperty('participant_groups');
  expect((await stranger.ask('GET', `athletes/${guest!._id}`)).status).toBe(404);
});

it('links athletes, coaches and matches through their teams', async () => {
  const ids = async (query: string) => (await found(query, fan)).map(({ _id }) => _id);
  expect(await ids(`coaches?selectedUserProfileId=${arjun._id}`)).toContain(clara._id);
  const coached = await ids(`athletes?selectedUserProfileId=${clara._id}`);
  expect(coached).toContain(arjun._id);
  expect(coached.length).toBeLessThan((await ids('athletes?limit=500')).length);
  const { rows } = await fan.list<TournamentEvent>(`tournamentevents?coach_id=${clara._id}`);
  expect(rows.length).toBeGreaterThan(0);
  expect(clara.sports!.map(({ sport_id }) => sport_id)).toEqual(
    expect.arrayContaining(rows.map(({ sport_id }) => sport_id._id)),
  );
});

it('lets only its author change a compliment', async () => {
  const sent = { user_profile_id: arjun._id, compliment: 'Well played', created_by: { _id: clara._id } };
  const path = `usercompliments/${((await fan.ask('POST', 'usercompliments', sent)).body as UserCompliment)._id}`;
  for (const other of [coach, admin])
    for (const method of ['PUT', 'DELETE'] as const)
      expect((await other.ask(method, path, { compliment: 'Mine now' })).status).toBe(403);
  expect(
    (await fan.ask('PUT', path, { compliment: 'Very well played', user_profile_id: clara._id })).body,
  ).toMatchObject({ compliment: 'Very well played', user_profile_id: arjun._id, created_by: { f_name: 'Felix' } });
  expect((await fan.ask('DELETE', path)).status).toBe(200);
  expect((await stranger.ask('POST', 'usercompliments', sent)).status).toBe(404);
});

it('shows an athlete’s enterprise what platform staff have written about the athlete', async () => {
  const platform = await server.signIn('super.admin');
  const sent = { enterprise: { enterprise_id: 0 }, user_profile_id: arjun._id, compliment: 'Known everywhere' };
  const { _id } = await platform.post('usercompliments', sent);
  expect(await fan.get(`usercompliments/${_id}`)).toMatchObject({ compliment: sent.compliment });
});

it('leaves out the compliments of people whom an administrator has switched off, whichever profile wrote them', async () => {
  await server.admit('ridge.fan', 3);
  const enterprise = { enterprise_id: 1 };
  const write = async (who: typeof fan, compliment: string) =>
    (await who.ask('POST', 'usercompliments', { user_profile_id: arjun._id, compliment, enterprise })).status;
  expect(await write(fan, 'Call me')).toBe(200);
  expect(await write(await server.signIn('ridge.fan', 3), 'Meet me')).toBe(200);
  const shown = async () => {
    const { rows, totalCount } = await admin.list<UserCompliment>(`usercompliments?user_profile_id=${arjun._id}`);
    return [rows.filter(({ compliment }) => compliment.endsWith(' me')).length, totalCount];
  };
  const [theirs, total] = await shown();
  expect(theirs).toBe(2);
  const [felix] = (await admin.list('userprofiles?mobileStatus=true&search=ridge.fan')).rows;
  const switchTo = (is_enabled: boolean) => admin.put(`userprofiles/${felix!._id}`, { is_enabled });
  await switchTo(false);
  const left = await shown();
  expect(left[0]).toBe(0);
  expect(left[1]).toBeLessThanOrEqual(total! - 2);
  await switchTo(true);
  expect(await shown()).toEqual([2, total]);
});

it('follows once, only for the caller, and only what the caller can see', async () => {
  const body = { user_profile_id: arjun._id };
  const followers = async () =>
    (await admin.list<{ _id: number; follower: { f_name: string } }>(`follows?user_profile_id=${arjun._id}`)).rows.map(
      ({ follower }) => follower.f_name,
    );
  await Promise.all([1, 2].map(() => coach.ask('POST', 'follows?action=follow', body)));
  expect(await followers()).toEqual(['Felix', 'Clara']);
  await coach.ask('POST', 'follows?action=unfollow', body);
  expect(await followers()).toEqual(['Felix']);
  expect((await stranger.ask('POST', 'follows?action=follow', body)).status).toBe(404);
  expect((await coach.ask('POST', 'follows?action=follow', { team_id: 'all' })).status).toBe(400);
});
