/*
 * Checks against a test server that reporting the same device again updates its one record, and
 * that nobody can report a device for somebody else. Every request uses the same device id, so
 * only person and status tell the records apart.
 */
import { expect, it } from 'vitest';
import type { ConnectedDevice } from '../../../domain/health/connected-device.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();

it('a person has one record of each device, and none in the name of others', async () => {
  const people = await (await server.signIn('ridge.admin')).get<UserProfile[]>('userprofiles?type=drop');
  const [maya, clara] = ['Maya', 'Clara'].map((name) => people.find(({ f_name }) => f_name === name)!._id);
  const [member, coach] = [await server.signIn('ridge.member'), await server.signIn('ridge.coach')];
  const send = (person: typeof member, user_profile_id: number | undefined, status: string) =>
    person.ask('POST', 'connecteddevices', {
      user_profile: { user_profile_id },
      connected_device_details: { name: 'Strap', type: 'sensor', id: 'AA:BB', status },
    });
  await send(member, maya, 'reconnecting');
  await send(member, maya, 'connected');
  expect((await send(coach, maya, 'stolen')).status).toBe(403);
  await send(coach, clara, 'connected');
  // `toMatchObject` also compares the length of arrays, so a second row would fail here, be it
  // from the repeated report, the refused one or the other person's.
  expect((await member.list<ConnectedDevice>('connecteddevices?type=list')).rows).toMatchObject([
    { user_profile: { user_profile_id: maya }, connected_device_details: { status: 'connected' } },
  ]);
});
