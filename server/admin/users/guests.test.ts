import { expect, it } from 'vitest';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();

it('takes guests to every enterprise, also to one that is new', async () => {
  const admin = await server.signIn('super.admin');
  const { _id } = await admin.post('enterprises', { enterprise_name: 'Brand New School', short_name: 'Brand New' });
  const enter = (enterprise_id: number) =>
    server.visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id } });
  for (let i = 0; i < 2; i++)
    expect(await enter(_id)).toMatchObject({
      status: 200,
      body: { user: { enterprise: { enterprise_id: _id }, user_role: { lookup_name: 'GUEST_USER' } } },
    });
  expect((await enter(999_999)).status).toBe(404);
});
