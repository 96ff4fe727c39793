import { request } from 'node:http';
import { connect } from 'node:net';
import { expect, test } from 'vitest';
import { startTestServer } from '../testing/test-server.ts';
import { Visitor, type Answer } from '../testing/visitor.ts';

// With this heap, a single request that is parsed in full ends the server.
const server = await startTestServer({ NODE_OPTIONS: '--max-old-space-size=300' });
const member = await server.signIn('ridge.athlete');
const admin = await server.signIn('ridge.admin');
const guestLogin = { enterprise: { enterprise_id: 1 } };
const { headers } = await server.visitor.ask('POST', 'users?action=GuestLogin', guestLogin);
const guest = new Visitor(server.address, headers.get('token')!);

const MB = 1024 * 1024;
const PICTURE = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, ...new Uint8Array(3 * MB)]);
const objects = (bytes: number) => `[${'{},'.repeat(bytes / 3)}{}]`;
const signIn = `{"user_account":"x","password":"y","z":${objects(4.9 * MB)}}`;
const record = `{"name":"x","z":${objects(4.9 * MB)}}`;
const texts = (count: number, text: string) => {
  const form = new FormData();
  for (let i = 0; i < count; i++) form.set(`a${i}Data`, text);
  return form;
};
const entries = (text: string) => {
  const form = new FormData();
  for (const entry of ['{}', text]) form.append('fileData', entry);
  return form;
};
const inChunks = (text: string) => ({ body: new Blob([text]).stream(), duplex: 'half' as const });
const code = (lookup_name: string) => ({ lookup_id: 1, lookup_name });
const reached = { email: 'hilda@example.org', phone: '2025550111', phone_country_code: code('+91-INDIA') };
const application = {
  enterprise_name: 'Hill School',
  short_name: 'Hill',
  description: 'x'.repeat(2000),
  address: { address_line1: '1 Hill Road', city: 'Hull', country: code('INDIA'), ZIP: '1', ...reached },
  registrant: { fname: 'Hilda', lname: 'Ford', relationship: code('EMPLOYEE'), ...reached },
  contact_details: { fname: 'Hilda', lname: 'Ford', ...reached },
};
const apply = (pictures: number) => {
  const files = Array.from({ length: pictures }, (_, i) => ['enterpriseImage', `${i}.png`, PICTURE] as const);
  return server.visitor.ask(
    'POST',
    'enterpriseregistrations?action=Apply',
    server.visitor.form(['EnterpriseRegistrationsData', application], ...files),
  );
};

const cases: readonly [name: string, status: number, ask: () => Promise<Pick<Answer, 'status'>>][] = [
  ['a sign-in of millions of values', 413, () => server.visitor.ask('POST', 'users?action=Login', signIn)],
  [
    'one that does not tell its length',
    413,
    () =>
      fetch(new URL('api/v1/users?action=Login', server.address), {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        ...inChunks(signIn),
      }),
  ],
  ["a visitor's body where only members write", 401, () => server.visitor.ask('POST', 'boats', '{')],
  ["a guest's body where only members write", 403, () => guest.ask('POST', 'boats', '{')],
  ["a visitor's form where only members write", 401, () => server.visitor.ask('POST', 'attachments', texts(1, '{'))],
  ["a guest's form of large texts", 413, () => guest.ask('POST', 'attachments', texts(10, objects(4.9 * MB)))],
  ["a member's form of large texts", 413, () => member.ask('POST', 'boats', texts(10, objects(4.9 * MB)))],
  ["a member's record of millions of values", 413, () => member.ask('POST', 'boats', record)],
  ['the same as a form', 413, () => member.ask('POST', 'boats', texts(1, record))],
  [
    'a form with two entries of millions of values',
    413,
    () => member.ask('POST', 'attachments', entries(objects(2 * MB))),
  ],
  ["a school's application with its picture", 200, () => apply(1)],
  ["a school's application with an album", 413, () => apply(3)],
  ['a long text with many commas', 200, () => admin.ask('POST', 'boats', { name: 'Comma', z: ',[{'.repeat(MB) })],
];

test.each(cases)('%s is answered with %i', async (_name, status, ask) => {
  expect((await ask()).status).toBe(status);
});

test('twenty large bodies at once leave the server answering', async () => {
  const visitors = Array.from({ length: 20 }, () => server.visitor.ask('POST', 'users?action=Login', signIn));
  const members = Array.from({ length: 20 }, () => member.ask('POST', 'boats', record));
  for (const { status } of await Promise.all([...visitors, ...members])) expect([413, 503]).toContain(status);
  expect(await member.get('boats?limit=1')).toHaveProperty('rows');
  expect(server.log()).not.toMatch(/Error/);
});

/** A request whose body never ends. */
function start(path: string, bytes: number, token?: string) {
  const sent = request(new URL(path, server.address), {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...(token && { token }) },
  });
  const status = new Promise<number | undefined>((resolve) => {
    sent.on('response', (response) => resolve(response.statusCode)).on('error', () => resolve(undefined));
  });
  sent.write('x'.repeat(bytes));
  return { sent, status };
}

test('people sign in while others behind their address hold all that visitors may', async () => {
  const login = 'api/v1/users?action=Login';
  const open = [90_000, 90_000, 20_000].flatMap((bytes) => Array.from({ length: 40 }, () => start(login, bytes)));
  expect(await Promise.race(open.map(({ status }) => status))).toBe(503);
  expect((await server.signIn('ridge.coach')).token).toBeTruthy();
  for (const { sent } of open) sent.destroy();
});

test('a member can not hold much memory by bodies that never end', async () => {
  const open = Array.from({ length: 4 }, () => start('api/v1/boats', 4.9 * MB, member.token));
  expect(await Promise.race(open.map(({ status }) => status))).toBe(503);
  expect((await admin.ask('POST', 'boats', { name: 'Meanwhile' })).status).toBe(200);
  for (const { sent } of open) sent.destroy();
  await expect.poll(async () => (await member.ask('POST', 'boats', { name: 'Again' })).status).toBe(200);
});

test('replies that their client does not read are limited, and given up with their connections', async () => {
  const heavy = { notes: 'x'.repeat(190_000) };
  for (let i = 0; i < 40; i++) await admin.post('boats', { name: `Heavy ${i}`, ...heavy });
  const { port, hostname } = new URL(server.address);
  const open = Array.from({ length: 40 }, (_, i) => {
    const connection = connect(Number(port), hostname);
    connection.write(`GET /api/v1/boats?search=Heavy&x=${i} HTTP/1.1\r\nHost: x\r\ntoken: ${admin.token}\r\n\r\n`);
    const status = new Promise<string>((resolve) =>
      connection.once('data', (data) => {
        connection.pause();
        resolve(data.toString('latin1').slice(9, 12));
      }),
    );
    return { connection, status };
  });
  const answers = await Promise.all(open.map(({ status }) => status));
  expect(new Set(answers)).toEqual(new Set(['200', '503']));
  expect((await member.list('boats?limit=30')).rows).toHaveLength(30);
  for (const { connection } of open) connection.destroy();
  await expect.poll(async () => (await admin.ask('GET', 'boats?search=Heavy')).status).toBe(200);
});
