/*
 * Tests what a caller is given on being admitted to a call: relay servers alone, or also a signed
 * token for a self-hosted or hosted conference service. One server is shared and changed settings
 * stay in force, so the order of the tests matters. The first needs the settings untouched, and
 * the last switches calls off.
 */
import { createHmac, generateKeyPairSync } from 'node:crypto';
import { jwtVerify } from 'jose';
import { expect, test } from 'vitest';
import type { Admission } from '../../../domain/messaging/conference.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { changeGeneralSettings } from '../../engine/testing/general-settings.ts';

const SECRET = 'shared with the conference service';
const server = await startTestServer({
  STUN_URLS: 'stun:relay.example.org',
  TURN_URLS: 'turn:relay.example.org, turns:relay.example.org',
  TURN_SECRET: 'shared with the relay',
  CONFERENCE_SECRET: SECRET,
  CONFERENCE_DOMAINS: 'meet.example.org',
});
const admin = await server.signIn('ridge.admin');
const maya = await server.signIn('ridge.member');
/**
 * The room is in mixed case, so the tests can see it come back in lower case.
 */
const ask = (room = 'k3Tz') => maya.ask('POST', 'callrecords?action=admit', { room });
const admitted = async () => (await ask()).body as Admission;

test('without a service a call gets the relays, with a credential that runs out', async () => {
  const { service, iceServers } = await admitted();
  const { username, credential } = iceServers[1]!;
  expect(service).toBeUndefined();
  // One STUN address, then the two TURN addresses as a single entry with one credential.
  expect(iceServers.map(({ urls }) => urls.length)).toEqual([1, 2]);
  expect(credential).toBe(createHmac('sha1', 'shared with the relay').update(username!).digest('base64'));
  // The username begins with the expiry time in Unix seconds, and parseInt stops after those
  // digits. The result must lie within 0.05 hours, or three minutes, of twelve hours.
  expect((Number.parseInt(username!) - Date.now() / 1000) / 3600).toBeCloseTo(12, 1);
});

test('a token for the self-hosted service admits one person to one room', async () => {
  // Entered with scheme and trailing slash; the reply must hold the bare domain.
  await changeGeneralSettings(admin, { jitsi_domain_url: 'https://meet.example.org/' });
  const { domain, roomName, token } = (await admitted()).service!;
  const { payload } = await jwtVerify(token!, Buffer.from(SECRET), { algorithms: ['HS256'], audience: 'jitsi' });
  expect([domain, roomName]).toEqual(['meet.example.org', 'k3tz']);
  expect(payload).toMatchObject({
    iss: 'tavrin',
    sub: domain,
    room: 'k3tz',
    context: { user: { name: expect.stringMatching(/^Maya /) } },
  });
  // An asterisk could stand for all rooms in a token, so it is refused as a room name.
  expect((await ask('*')).status).toBe(400);
});

test("a token for the hosted service is signed with the enterprise's private key", async () => {
  const hosted = { jitsi_service: '', jitsi_domain_url: '', jaas_service: 'Jaas Service', jaas_app_key: 'app-7' };
  // A text that isn't a key leads to a refusal with 409, not to a server error.
  await changeGeneralSettings(admin, { ...hosted, jaas_private_key: 'none that signs', jaas_private_key_id: 'key-1' });
  expect((await ask()).status).toBe(409);

  const { privateKey, publicKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
  const jaas_private_key = privateKey.export({ type: 'pkcs8', format: 'pem' }).toString();
  // Only the key changes; the app key and key id stay from the change above.
  await changeGeneralSettings(admin, { jaas_private_key });
  const { roomName, token } = (await admitted()).service!;
  // The room name carries the app key as a prefix, while the token's room claim below doesn't.
  expect(roomName).toBe('app-7/k3tz');
  expect(await jwtVerify(token!, publicKey)).toMatchObject({
    protectedHeader: { alg: 'RS256', kid: 'app-7/key-1' },
    payload: { iss: 'chat', aud: 'jitsi', sub: 'app-7', room: 'k3tz' },
  });
});

// Two of these contain the permitted domain, but as user info before another host or with a path
// behind it, so a mere search for the name would let them through.
test.for(['evil.example', 'meet.example.org@evil.example', 'meet.example.org/uploads'])(
  "an enterprise's administrator can't have the app load a script from %s",
  async (jitsi_domain_url) => {
    for (const service of [
      { jitsi_service: '', jaas_service: 'Jaas Service' },
      { jitsi_service: 'Jitsi Service', jaas_service: '' },
    ]) {
      await changeGeneralSettings(admin, { ...service, jitsi_domain_url });
      expect((await ask()).status).toBe(409);
    }
  },
);

test('an enterprise that has switched calls off admits nobody', async () => {
  await changeGeneralSettings(admin, { voice_calling: false });
  expect((await ask()).status).toBe(403);
});
