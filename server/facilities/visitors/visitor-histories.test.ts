import { expect, it } from 'vitest';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import type { BeaconMessage } from '../../../domain/facilities/visitors/beacon-messages.ts';
import type { VisitorHistory } from '../../../domain/facilities/visitors/visitor-history.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const PATH = 'visitorshistory';
const server = await startTestServer();
const [admin, member] = [await server.signIn('ridge.admin'), await server.signIn('ridge.member')];
const beaconsOf = (id: number) =>
  server.visitor.get<BeaconMessage[]>(`/assets/enterprises/${id}/beacons/beacon_messages.json`);
const beacons = await beaconsOf(1);
const people = await admin.get<UserProfile[]>('userprofiles?type=drop');
const idOf = (name: string) => people.find(({ f_name }) => f_name === name)!._id;
const sighting = (name: string, { beacon }: BeaconMessage) => ({
  visitor: { user_profile_id: idOf(name), f_name: 'Somebody', password: 'secret' },
  visitor_activities: [{ beacon, facility: { facility_name: 'The moon' } }],
});

it('keeps one record with every sighting that comes at once, each once in its cool-off', async () => {
  await Promise.all([...beacons, ...beacons].map((met) => member.post(`${PATH}/`, sighting('Maya', met))));
  const { rows } = await member.list<VisitorHistory>(PATH);
  expect(rows).toHaveLength(1);
  const [own] = rows as [VisitorHistory];
  expect(own.visitor_activities.map(({ facility }) => facility.facility_name).toSorted()).toEqual(
    beacons.map(({ facility }) => facility.facility_name).toSorted(),
  );
  expect(JSON.stringify(own)).not.toMatch(/Somebody|secret/);
  expect(own.event?.event_name).toBeTruthy();
  const rewritten = { visitor_activities: [{ ...own.visitor_activities[0], visitedAt: '2001-01-01T00:00:00.000Z' }] };
  expect(await member.put(`${PATH}/${own._id}`, rewritten)).toMatchObject({
    visitor_activities: own.visitor_activities,
  });
});

it("refuses visits for others and at others' beacons, and shows others' histories to administrators only", async () => {
  const status = async (body: object) => (await member.ask('POST', PATH, body)).status;
  expect(await status(sighting('Clara', beacons[0]!))).toBe(403);
  expect(await status(sighting('Rita', beacons[0]!))).toBe(403);
  expect(await status(sighting('Maya', (await beaconsOf(3))[0]!))).toBe(400);
  const ofCoach = `${PATH}?visitor.user_profile_id=${idOf('Clara')}`;
  expect((await member.list(ofCoach)).rows).toEqual([]);
  expect((await admin.list(ofCoach)).rows).toHaveLength(1);
  expect((await member.ask('GET', `eventregistrations/${idOf('Clara')}?type=nearest`)).status).toBe(403);
});

it('makes no first record for somebody who is registered for no event', async () => {
  const stranger = await server.signIn('demo.user', 1);
  const body = sighting('Dev', beacons[0]!);
  expect((await stranger.ask('POST', PATH, body)).body).toMatchObject({
    message: expect.stringContaining('registration'),
  });
  expect((await stranger.list(PATH)).rows).toEqual([]);
});

it("tells a facility's kiosk id", async () => {
  const [kiosk] = (await member.list<Facility>('facilities?facility_code=KIOSK1')).rows;
  expect(await member.get(`facilitytypeattributes/${kiosk!._id}`)).toMatchObject({ attribute_values: ['K-001'] });
});
