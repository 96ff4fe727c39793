import { expect, test } from 'vitest';
import type { Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { LoginReplyBody } from '../../../domain/admin/users/login.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { LookupRef, StoredRecord } from '../../../domain/records/references.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const { visitor } = server;
const renew = ({ token }: Visitor) => visitor.ask('POST', 'users?action=RenewToken', { token });
const statusOf = async (who: Visitor) => (await who.ask('POST', 'users?action=CallToken', {})).status;

test('a renewed token replaces the old one, and signing out leaves neither', async () => {
  const old = await server.signIn('ridge.member');
  expect(await statusOf(old)).toBe(200);
  const answers = await Promise.all([renew(old), renew(old)]);
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 401]);
  const { result } = answers.find(({ status }) => status === 200)!.body as { result: string };
  const renewed = new Visitor(server.address, result);
  expect([await statusOf(old), await statusOf(renewed)]).toEqual([401, 200]);
  await renewed.post('users?action=Logout');
  expect([await statusOf(renewed), (await renew(renewed)).status, (await renew(old)).status]).toEqual([401, 401, 401]);
});

test('switching the enterprise replaces the session, and signing out leaves none', async () => {
  const switched = async (from: Visitor, enterprise_id: number) => {
    const { status, headers } = await from.ask('POST', 'users?action=SwitchEnterprise', {
      enterprise: { enterprise_id },
    });
    return status === 200 ? new Visitor(server.address, headers.get('token')!) : status;
  };
  const home = await server.signIn('demo.user', 1);
  // Nothing is lost by a switch that fails.
  expect([await switched(home, 5), await statusOf(home)]).toEqual([403, 200]);
  const answers = await Promise.all([switched(home, 3), switched(home, 4)]);
  const [there] = answers.filter((one) => one instanceof Visitor);
  expect(answers.filter((one) => one === 401)).toHaveLength(1);
  expect([await statusOf(home), (await renew(home)).status, await statusOf(there!)]).toEqual([401, 401, 200]);

  const back = (await switched(there!, 1)) as Visitor;
  await back.post('users?action=Logout');
  expect(await Promise.all([home, there!, back].map(statusOf))).toEqual([401, 401, 401]);
});

test('who follows an enterprise that they administer from above is a fan there by a link or after signing in', async () => {
  const enterprise = { enterprise_id: 2 };
  const enter = async (who: Visitor, action: string, body: object) =>
    ((await who.ask('POST', `users?action=${action}`, body)).body as LoginReplyBody).user.user_role.lookup_name;
  const roles = await Promise.all(
    ['ridge.admin', 'super.admin'].map(async (user_account) => {
      await server.admit(user_account, 2);
      const there = { user_account, password: 'secret', loginEnterpriseId: 2 };
      return [
        await enter(await server.signIn(user_account), 'SwitchEnterprise', { enterprise }),
        await enter(await server.signIn(user_account), 'SwitchEnterprise', { enterprise, by_link: true }),
        await enter(server.visitor, 'Login', there),
      ];
    }),
  );
  expect(roles).toEqual([
    ['ENTERPRISE_ADMIN', 'ENTERPRISE_EXTERNAL_USER', 'ENTERPRISE_EXTERNAL_USER'],
    ['SUPER_ADMIN', 'ENTERPRISE_EXTERNAL_USER', 'ENTERPRISE_EXTERNAL_USER'],
  ]);
});

test('nobody signs in to or writes in an inactive enterprise until it is activated again', async () => {
  const [platform, admin, elsewhere] = await Promise.all([
    server.signIn('super.admin'),
    server.signIn('harbour.admin'),
    server.signIn('demo.admin', 1),
  ]);
  const statusLike = async (id: number) => ({ status: (await platform.get<Enterprise>(`enterprises/${id}`)).status });
  const [active, inactive] = [await statusLike(1), await statusLike(5)];
  const enterprise = { enterprise_id: 3 };
  const boat = `boats/${(await elsewhere.post('boats', { name: 'Tug', enterprise }))._id}`;
  const { ENTERPRISE_EXTERNAL_USER: types = [] } = await visitor.get<Record<string, { _id: number }[]>>(
    '/assets/enterprises/3/user_types/list/en.json',
  );
  const login = (user_account: string, loginEnterpriseId?: number) =>
    visitor.ask('POST', 'users?action=Login', { user_account, password: 'secret', loginEnterpriseId });
  const fan = { user_account: 'new.fan', f_name: 'New', l_name: 'Fan', email: 'fan@example.org', enterprise };
  const cases = [
    ['signing in', 401, () => login('harbour.admin')],
    ['coming as a guest', 401, () => visitor.ask('POST', 'users?action=GuestLogin', { enterprise })],
    [
      'switching to it',
      403,
      async () => (await server.signIn('demo.admin', 1)).ask('POST', 'users?action=SwitchEnterprise', { enterprise }),
    ],
    [
      'registering',
      403,
      () => visitor.ask('POST', 'users?action=Register', { ...fan, registeredAs: { user_type_id: types[0]!._id } }),
    ],
    ['a session that was open', 401, () => admin.ask('GET', boat)],
    ['creating from another enterprise', 403, () => elsewhere.ask('POST', 'boats', { name: 'Barge', enterprise })],
    ['changing as the platform', 403, () => platform.ask('PUT', boat, { name: 'Ferry' })],
    ['an action', 403, () => platform.ask('PUT', `${boat}?action=Sail`, {})],
    ['removing', 403, () => elsewhere.ask('DELETE', boat)],
  ] as const;
  const statuses = async () => {
    const found = [];
    for (const [name, , request] of cases) found.push([name, (await request()).status]);
    return found;
  };

  await platform.put('enterprises/3', inactive);
  expect(await statuses()).toEqual(cases.map(([name, status]) => [name, status]));
  // Members of others too get into one of these.
  expect((await login('demo.admin', 3)).status).toBe(200);
  expect(await platform.get(boat)).toMatchObject({ name: 'Tug' });
  await platform.put('enterprises/3', active);
  expect(await statuses()).toEqual(cases.map(([name]) => [name, 200]));
});

test("members start in their enterprise's language; administrators who visit it keep their own", async () => {
  const [platform, member] = await Promise.all([server.signIn('super.admin'), server.signIn('demo.user', 1)]);
  const { preferences } = await platform.get<Enterprise>('enterprises/4');
  const default_language = { language_id: 3, language_name: 'SPANISH', language_code: 'sp' };
  await platform.put('enterprises/4', { preferences: { ...preferences, default_language } });
  const languageOf = async (who: Visitor) => {
    const { body } = await who.ask('POST', 'users?action=SwitchEnterprise', { enterprise: { enterprise_id: 4 } });
    return (body as LoginReplyBody).user.preferences?.default_language?.language_code;
  };
  expect([await languageOf(member), await languageOf(platform)]).toEqual(['sp', 'en']);
});

test('people follow their enterprise to summer time, unless they have another zone of their own', async () => {
  const platform = await server.signIn('super.admin');
  const codes = await visitor.get<Record<string, LookupRef[]>>('/assets/enterprises/3/lookup_codes/list/en.json');
  const inZone = (name: string) => ({
    default_timezone: codes['TIME_ZONES']!.find(({ lookup_name }) => lookup_name === name)!,
  });
  const people = await Promise.all(
    ['harbour.employee', 'harbour.hr', 'harbour.head'].map(async (account) => {
      const who = await server.signIn(account);
      const path = `userprofiles/${(await who.list('userprofiles')).rows[0]!._id}`;
      return { who, path, zone: async () => (await who.get<UserProfile>(path)).preferences?.default_timezone };
    }),
  );
  const [without, byForm, abroad] = people;
  // A form that is saved sends all that it shows.
  await byForm!.who.put(byForm!.path, { preferences: inZone('CET') });
  await abroad!.who.put(abroad!.path, { preferences: inZone('IST') });
  const { updatedAt } = await without!.who.get<StoredRecord>(without!.path);
  const { preferences } = await platform.get<Enterprise>('enterprises/3');
  for (const name of ['CEST', 'CET']) {
    await platform.put('enterprises/3', { preferences: { ...preferences, ...inZone(name) } });
    const zones = await Promise.all(people.map(({ zone }) => zone()));
    expect(zones.map((zone) => zone?.lookup_name)).toEqual([name, name, 'IST']);
  }
  // A form that was open all the time can't bring an earlier zone back.
  const stale = await without!.who.ask(
    'PUT',
    without!.path,
    { preferences: inZone('CET') },
    { 'if-match': `"${updatedAt}"` },
  );
  expect(stale.status).toBe(409);
});
