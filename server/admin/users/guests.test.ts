import { expect, it } from 'vitest';
import { io as connect } from 'socket.io-client';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();

it('takes guests to every enterprise, also to one that is new, until it becomes private', async () => {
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
  await admin.put(`enterprises/${_id}`, { is_predefined: true });
  expect((await enter(_id)).status).toBe(403);
});

it('ends what guests do when their enterprise closes to them, and lets nobody in without a code', async () => {
  const admin = await server.signIn('super.admin');
  const { _id } = await admin.post('enterprises', {
    enterprise_name: 'Closed School',
    short_name: 'Closed',
    is_predefined: true,
  });
  const [settings] = (await admin.list<DefaultUiSettings>(`defaultuisettings?enterprise.enterprise_id=${_id}`)).rows;
  const types = await admin.get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
  const fan = types.find(({ user_type_name }) => user_type_name === 'FAN')!._id;
  const guest = () => server.visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: _id } });
  const register = async (name: string, referral_code?: string) =>
    (
      await server.visitor.ask('POST', 'users?action=Register', {
        user_account: name,
        f_name: 'Noor',
        l_name: 'Haddad',
        email: `${name}@example.org`,
        registeredAs: { user_type_id: fan },
        enterprise: { enterprise_id: _id },
        referral_code,
      })
    ).status;
  const open = (is_guest_user_enabled: boolean) =>
    admin.put(`defaultuisettings/${settings!._id}`, { guest_user_settings: { is_guest_user_enabled } });

  expect(settings!.guest_user_settings).toEqual({ is_guest_user_enabled: false, is_guest_user_link_enable: false });
  expect([(await guest()).status, await register('fan.a'), await register('fan.b', 'GUESS')]).toEqual([403, 409, 409]);
  await admin.ask('PATCH', `enterprises/${_id}?action=changeReferralCodes`, {
    referral_codes: [{ user_type_id: fan, referral_code: 'CLOSED-FAN' }],
  });
  expect(await register('fan.c', 'closed-fan')).toBe(200);

  await open(true);
  const token = (await guest()).headers.get('token')!;
  const inside = new Visitor(server.address, token);
  const socket = connect(server.address, { query: { token }, transports: ['websocket'], reconnection: false });
  await new Promise((resolve) => socket.once('connect', () => resolve(undefined)));
  const cutOff = new Promise((resolve) => socket.once('disconnect', resolve));
  expect([(await inside.ask('GET', 'posts?type=list')).status, await register('fan.d')]).toEqual([200, 200]);
  await open(false);
  await cutOff;
  expect((await inside.ask('GET', 'posts?type=list')).status).toBe(401);
  expect((await server.visitor.ask('POST', 'users?action=RenewToken', { token })).status).toBe(401);
});
