import { createDecipheriv, createECDH, hkdfSync, randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { afterAll, expect, test } from 'vitest';
import type { LoginReplyBody } from '../../../domain/admin/users/login.ts';
import type { Server } from '../../engine/server.ts';
import { settingsFrom } from '../../engine/settings.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { Visitor } from '../../engine/testing/visitor.ts';
import { sendPush } from './web-push.ts';

const browser = createECDH('prime256v1');
const auth = randomBytes(16);
const keys = { p256dh: browser.generateKeys('base64url'), auth: auth.toString('base64url') };

/** As a browser does it (RFC 8291). */
function decrypted(body: Buffer): unknown {
  const derive = (key: Buffer, salt: Buffer, info: Buffer | string, length: number) =>
    Buffer.from(hkdfSync('sha256', key, salt, info, length));
  const [salt, sender] = [body.subarray(0, 16), body.subarray(21, 86)];
  const info = Buffer.concat([Buffer.from('WebPush: info\0'), browser.getPublicKey(), sender]);
  const secret = derive(browser.computeSecret(sender), auth, info, 32);
  const key = derive(secret, salt, 'Content-Encoding: aes128gcm\0', 16);
  const decipher = createDecipheriv('aes-128-gcm', key, derive(secret, salt, 'Content-Encoding: nonce\0', 12));
  return JSON.parse(decipher.update(body.subarray(86, -16)).subarray(0, -1).toString());
}

const received: { path?: string; authorization?: string; message: unknown }[] = [];
const service = createServer(async (request, reply) => {
  const message = decrypted(await buffer(request));
  received.push({ path: request.url, authorization: request.headers.authorization, message });
  reply.writeHead(201).end();
}).listen(0, '127.0.0.1');
await once(service, 'listening');
afterAll(() => void service.close());
const origin = `http://127.0.0.1:${(service.address() as AddressInfo).port}`;
const server = await startTestServer({ PUSH_ORIGINS: origin });
const tokenFor = (path: string) => JSON.stringify({ endpoint: origin + path, keys });

async function signIn(user_account: string, browsertoken = '') {
  const login = { user_account, password: 'secret', historyObj: { browsertoken } };
  const { body, headers } = await server.visitor.ask('POST', 'users?action=Login', login);
  return {
    id: (body as LoginReplyBody).user.user_profile_id,
    http: new Visitor(server.address, headers.get('token')!),
  };
}

test('a group call is pushed to the browsers in which its callees are signed in', async () => {
  const coach = await signIn('ridge.coach', tokenFor('/caller'));
  const signedOut = await signIn('ridge.member', tokenFor('/signed-out'));
  await signedOut.http.ask('PATCH', `users/${signedOut.id}?action=Logout`, {});
  const maya = await signIn('ridge.member', tokenFor('/by-sign-in'));
  const athlete = await signIn('ridge.athlete');
  await athlete.http.post('pushtoken', { browsertoken: tokenFor('/later') });

  const [team] = (await coach.http.list('groups?type=list&search=Basketball')).rows;
  const call = { Id: [maya.id, athlete.id], group: { group_id: team!._id } };
  await coach.http.post('callrecords?action=start', { ...call, Name: 'User', roomnumber: 'private' });
  await coach.http.post('callrecords?action=start', { ...call, Name: 'Group', roomnumber: 'k3Tz' });
  await expect.poll(() => received.map(({ path }) => path).sort()).toEqual(['/by-sign-in', '/later']);
  const { publicKey } = await maya.http.get<{ publicKey: string }>('pushkey');
  expect(received[0]).toMatchObject({
    authorization: expect.stringContaining(`k=${publicKey}`),
    message: { data: { groupId: team!._id, roomnumber: 'k3Tz', message: expect.stringContaining('Basketball') } },
  });
});

test.each(['http://push.example.org/a', 'https://169.254.169.254/a', 'https://[::1]/a', 'https://localhost/a'])(
  'nothing is sent to %s',
  async (endpoint) => {
    const sender = { signingKey: 'key', settings: settingsFrom({}) } as Server;
    await expect(sendPush(sender, { endpoint, keys }, {}, 60)).rejects.toThrow('not public');
  },
);
