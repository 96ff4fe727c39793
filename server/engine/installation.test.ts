import { mkdtemp, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { startServerProcess, type ServerProcess } from './testing/server-process.ts';
import { Visitor } from './testing/visitor.ts';

const folder = await mkdtemp(join(process.env['TEST_FOLDER']!, 'real-'));
const client = await mkdtemp(join(process.env['TEST_FOLDER']!, 'client-'));
await writeFile(join(client, 'env.js'), 'window.__env = {};');
const REAL = { DEMO_CONTENT: 'off', DEMO_PASSWORD: '', CLIENT_DIR: client };
const ADMIN = { ADMIN_EMAIL: 'owner@example.org', ADMIN_PASSWORD: 'first-word' };

let running: ServerProcess | undefined;
afterAll(() => running?.stop());

async function restart(env: Record<string, string>): Promise<Visitor> {
  await running?.stop();
  running = await startServerProcess(folder, { ...REAL, ...env });
  return new Visitor(running.address);
}
const seenAs = async (visitor: Visitor) =>
  (await visitor.ask('GET', 'ipaddress', undefined, { 'x-forwarded-for': '203.0.113.9' })).body;

test.each([
  [{}, 'name the first administrator in ADMIN_EMAIL and ADMIN_PASSWORD'],
  [{ ADMIN_EMAIL: ADMIN.ADMIN_EMAIL }, 'needed together'],
  [{ ...ADMIN, ADMIN_PASSWORD: 'x' }, 'ADMIN_PASSWORD is too short'],
])('without demo content, %o does not start', async (env, reason) => {
  await expect(restart(env)).rejects.toThrow(reason);
});

test('a real installation has the platform and its administrator, and nothing invented', async () => {
  const visitor = await restart(ADMIN);
  expect(running!.log()).not.toMatch(/Error|Demo|first-word/);
  const admin = await visitor.signIn('admin', ADMIN.ADMIN_PASSWORD);
  expect((await admin.list('enterprises')).rows).toMatchObject([{ _id: 0, address: [] }]);
  expect((await visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: 1 } })).status).toBe(404);
  const { _id } = await admin.post('enterprises', { enterprise_name: 'First School', short_name: 'First' });
  expect((await visitor.ask('GET', `/assets/enterprises/${_id}/menu_manager/en.json`)).status).toBe(200);
  expect(await seenAs(visitor)).toEqual({ ip_address: '127.0.0.1' });
  expect(await visitor.get('/env.js')).toBe(
    'window.__env = {};\nObject.assign(window.__env, {"is_live":true,"sends_mails":false});\n',
  );
});

test('later starts keep the administrator, and believe the proxy that is named', async () => {
  const visitor = await restart({ ...ADMIN, ADMIN_PASSWORD: 'second-word', TRUST_PROXY: '10.0.0.0/8, loopback' });
  await visitor.signIn('admin', ADMIN.ADMIN_PASSWORD);
  await expect(visitor.signIn('admin', 'second-word')).rejects.toThrow('401');
  expect(await seenAs(visitor)).toEqual({ ip_address: '203.0.113.9' });
});

test('demo content never comes into a real installation', async () => {
  await expect(restart({ DEMO_CONTENT: 'on' })).rejects.toThrow('DEMO_CONTENT=off');
});
