import { afterAll, expect, it } from 'vitest';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { Visitor } from '../../engine/testing/visitor.ts';
import { storeCustomer } from './store-sign-in.ts';

const running = await startServer(await newSettings({ DEMO_PASSWORD: 'secret' }));
afterAll(() => running.close());
const { server, address } = running;

it('tells a store who is there for a few minutes, and opens nothing else', async () => {
  const member = await new Visitor(address).signIn('ridge.member', 'secret', 1);
  const { token } = (await member.ask('POST', 'storesignin', {})).body as { token: string };
  const check = (sent: string) => new Visitor(address).ask('GET', `storesignin?token=${encodeURIComponent(sent)}`);
  const { body } = await check(token);
  expect(body).toMatchObject({ f_name: 'Maya', enterprise: { enterprise_id: 1 } });

  const unsealed = JSON.stringify([(body as { user_profile_id: number }).user_profile_id, 9e15]);
  for (const forged of ['', member.token!, token.slice(0, -4), unsealed])
    expect((await check(forged)).status).toBe(401);
  expect((await new Visitor(address, token).ask('GET', 'donateprojects?type=list')).status).toBe(401);
  const now = new Date(Date.now() + 6 * 60_000);
  expect(await server.read(server.itself, (work) => storeCustomer({ ...work, now }, token))).toBeUndefined();
});
