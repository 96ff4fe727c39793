import { expect, it } from 'vitest';
import type { MenuItem } from '../../domain/admin/config/menu.ts';
import type { LookupRef } from '../../domain/records/references.ts';
import type { LoginReplyBody } from '../../domain/admin/users/login.ts';
import { startTestServer } from '../engine/testing/test-server.ts';

type LookupCodeFile = Record<string, LookupRef[]>;

const server = await startTestServer();
const login = async (user_account: string, loginEnterpriseId?: number) =>
  server.visitor.ask('POST', 'users?action=Login', { user_account, password: 'secret', loginEnterpriseId });
const me = async (account: string) => ((await login(account)).body as LoginReplyBody).user;

it('publishes the profile menu, which closes the account only by its own entry', async () => {
  const menus = await server.visitor.get<MenuItem[]>('/assets/enterprises/1/menu_manager/hd.json');
  const entries = menus
    .find((menu) => menu.menu_name === 'PROFILE_MENU')!
    .submenu.filter((entry) => entry.submenu_page.page_name === 'LOGIN');
  expect(entries.map((entry) => entry.submenu_display_name)).toEqual(['Deactivate', 'लॉग आउट']);
  const paths = menus.flatMap((menu) => menu.submenu).map((entry) => entry.navigation_path);
  expect(paths.filter((path) => path && !path.startsWith('/'))).toEqual([]);
});

it('lets people close their own account and nobody else’s', async () => {
  const coach = await server.signIn('ridge.coach');
  const [own, other] = await Promise.all([me('ridge.coach'), me('ridge.member')]);
  const codes = await server.visitor.get<LookupCodeFile>('/assets/enterprises/1/lookup_codes/list/en.json');
  const [inactive, closed] = ['INACTIVE', 'DEACTIVATE'].map((name) =>
    codes['USER_STATUSES']!.find((code) => code.lookup_name === name),
  );
  const patch = (id: number, body: object) => coach.ask('PATCH', `userprofiles/${id}`, body);
  expect((await patch(other.user_profile_id, { status: closed })).status).toBe(403);
  expect((await patch(own.user_profile_id, { status: inactive })).status).toBe(403);
  expect((await coach.ask('DELETE', `userprofiles/${own.user_profile_id}`)).status).toBe(403);

  const reply = await patch(own.user_profile_id, {
    is_enabled: true,
    status: closed,
    user_role: { lookup_id: 1, lookup_name: 'SUPER_ADMIN' },
  });
  expect(reply).toMatchObject({
    status: 200,
    body: { status: { lookup_name: 'DEACTIVATE' }, user_role: { lookup_name: 'ENTERPRISE_END_USER' } },
  });
  expect((await coach.ask('GET', `userprofiles/${own.user_profile_id}`)).status).toBe(401);
  expect(await login('ridge.coach')).toMatchObject({ status: 401, body: { code: '2011' } });
});

it('remembers which user types a person has asked for', async () => {
  const athlete = await server.signIn('ridge.athlete');
  const types = await athlete.get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
  const idOf = (name: string) => types.find((type) => type.user_type_name === name)!._id;
  const ask = (name: string, referral_code: string) =>
    athlete.ask('POST', 'userrolesandtypeshistory', {
      user_type_id: idOf(name),
      referral_code,
      status: 'APPROVED',
      is_active: true,
    });
  expect((await ask('ATHLETES', 'RIDGE-ATH')).status).toBe(409);
  expect((await ask('COACHES', 'LAKE-COA')).status).toBe(409);
  expect((await ask('COACHES', 'RIDGE-COA')).body).toMatchObject({ status: 'REQUESTED', is_active: false });
  expect((await ask('EMPLOYEE', 'RIDGE-ATH')).status).toBe(409);
  expect(await me('ridge.athlete')).toMatchObject({
    userRoleAndTypeHistoryObj: {
      ENTERPRISE_END_USER: { [idOf('ATHLETES')]: { is_active: true }, [idOf('COACHES')]: { is_active: false } },
    },
  });
});

it('offers exactly the enterprises that a person can go on in', async () => {
  const offered = async (account: string) => {
    const visitor = await server.signIn(account);
    const choices = await visitor.get<{ ID: number; NAME: string }[]>('users?type=enterprises');
    const answers = await Promise.all(
      [0, 1, 2, 3, 4].map(async (enterprise_id) =>
        (await server.signIn(account)).ask('POST', 'users?action=SwitchEnterprise', { enterprise: { enterprise_id } }),
      ),
    );
    expect(answers.flatMap((answer, id) => (answer.status === 200 ? [id] : []))).toEqual(
      choices.map((choice) => choice.ID).sort(),
    );
    return choices.map((choice) => choice.NAME);
  };
  expect(await offered('ridge.member')).toEqual(['Harbour', 'Ridge']);
  expect(await offered('ridge.athlete')).toEqual(['Ridge']);
  expect(await offered('ridge.admin')).toEqual(['Lakeside', 'Ridge']);
  expect(await offered('super.admin')).toHaveLength(5);
});
