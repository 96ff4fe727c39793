import { expect, it } from 'vitest';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { Beacon } from '../../../domain/facilities/sites/beacon.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import type { BeaconMessage } from '../../../domain/facilities/visitors/beacon-messages.ts';
import type { VisitorHistory } from '../../../domain/facilities/visitors/visitor-history.ts';
import type { ProximityMessage } from '../../../domain/messaging/proximity-message.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const PATH = 'visitorshistory';
const server = await startTestServer();
const [admin, member] = [await server.signIn('ridge.admin'), await server.signIn('ridge.member')];
const foreigner = await server.signIn('harbour.admin');
const NEARBY = 'bluetoothscreen/1';
const whileOff = await member.get<BeaconMessage[]>(NEARBY);
const [settings] = (await admin.list<DefaultUiSettings>('defaultuisettings?type=list')).rows;
await admin.put(`defaultuisettings/${settings!._id}`, { screens: { bluetooth_screen: { is_screen_enabled: true } } });
const beacons = await member.get<BeaconMessage[]>(NEARBY);
const people = await admin.get<UserProfile[]>('userprofiles?type=drop');
const idOf = (name: string) => people.find(({ f_name }) => f_name === name)!._id;
const sighting = (name: string, { beacon }: { beacon: { beacon_id: number } }) => ({
  visitor: { user_profile_id: idOf(name), f_name: 'Somebody', password: 'secret' },
  visitor_activities: [{ beacon, facility: { facility_name: 'The moon' } }],
});

it("shows beacons and their current messages to the enterprise's people only, while the screen is on", async () => {
  expect(whileOff).toEqual([]);
  expect((await server.visitor.ask('GET', NEARBY)).status).toBe(401);
  expect((await foreigner.ask('GET', NEARBY)).status).toBe(403);

  const [{ beacon, facility }] = beacons as [BeaconMessage];
  const [{ message_type }] = (await admin.list<ProximityMessage>('beaconmessages?type=list')).rows as [
    ProximityMessage,
  ];
  const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();
  const inFacility = { beacon: { facility: { facility_id: facility._id } } };
  const messages = {
    'At the beacon': { beacon, beacon_promotion: true },
    'In the facility': inFacility,
    'Promoted elsewhere': { ...inFacility, beacon_promotion: true },
    'Not yet': { beacon, start_datetime: inDays(1) },
    Over: { beacon, end_datetime: inDays(-1) },
  };
  const usual = { message_type, start_datetime: inDays(-2), end_datetime: inDays(2) };
  for (const [message_title, more] of Object.entries(messages))
    await admin.post('beaconmessages', { ...usual, message_title, ...more });
  const shown = (await member.get<BeaconMessage[]>(NEARBY))[0]!.messages!.map(({ message_title }) => message_title);
  expect(shown.filter((title) => title in messages).toSorted()).toEqual(['At the beacon', 'In the facility']);
});

it('makes no record without a visit', async () => {
  const empty = { ...sighting('Maya', beacons[0]!), visitor_activities: [] };
  expect((await member.ask('POST', PATH, empty)).status).toBe(400);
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
  const [foreign] = (await foreigner.list<Beacon>('beacons?type=list')).rows;
  expect(await status(sighting('Maya', { beacon: { beacon_id: foreign!._id } }))).toBe(400);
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
