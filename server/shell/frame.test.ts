import { expect, it } from 'vitest';
import type { MenuItem } from '../../domain/config/menu.ts';
import type { Notification } from '../../domain/messaging/notification.ts';
import type { LookupRef } from '../../domain/records/references.ts';
import type { LoginReplyBody } from '../../domain/users/login.ts';
import { startTestServer } from '../engine/testing/test-server.ts';
import type { Visitor } from '../engine/testing/visitor.ts';

type LookupCodeFile = Record<string, LookupRef[]>;

const server = await startTestServer();
const login = async (user_account: string, loginEnterpriseId?: number) =>
  server.visitor.ask('POST', 'users?action=Login', { user_account, password: 'secret', loginEnterpriseId });
const me = async (account: string) => ((await login(account)).body as LoginReplyBody).user;
const unread = () => server.visitor.get<Record<string, number>>('/assets/enterprises/1/notifications/UnreadCounts.json');

it('publishes the profile menu, which closes the account only by its own entry', async () => {
  const menus = await server.visitor.get<MenuItem[]>('/assets/enterprises/1/menu_manager/hd.json');
  const entries = menus.find((menu) => menu.menu_name === 'PROFILE_MENU')!.submenu.filter((entry) => entry.submenu_page.page_name === 'LOGIN');
  expect(entries.map((entry) => entry.submenu_display_name)).toEqual(['Deactivate', 'लॉग आउट']);
  const paths = menus.flatMap((menu) => menu.submenu).map((entry) => entry.navigation_path);
  expect(paths.filter((path) => path && !path.startsWith('/'))).toEqual([]);
});

it('counts what people have not read yet', async () => {
  const [admin, member, athlete] = await Promise.all(['ridge.admin', 'ridge.member', 'ridge.athlete'].map((account) => server.signIn(account))) as [Visitor, Visitor, Visitor];
  const [maya, arjun, emil] = (await Promise.all([me('ridge.member'), me('ridge.athlete'), me('harbour.employee')])).map((user) => user.user_profile_id);
  const draft = {
    object: { object_type: { page_id: 1, page_name: 'EVENTS' }, object_id: 5, object_name: 'Sports day' },
    notification_message: 'The sports day starts at nine',
    notification_members: [maya, arjun, emil].map((id) => ({ 'user_profile.user_profile_id': id })),
  };
  expect((await member.ask('POST', 'notifications', draft)).status).toBe(403);
  const { _id } = await admin.post<Notification>('notifications', draft);
  expect(await unread()).toEqual({});
  expect(await member.ask('GET', `notifications/${_id}`)).toMatchObject({ status: 200 });

  await admin.put(`notifications/${_id}`, { is_published: true });
  // Nobody is told of what happens in other enterprises.
  expect(await unread()).toEqual({ [maya!]: 1, [arjun!]: 1 });
  await member.ask('PATCH', `notifications/${_id}?action=read`, { is_read: true });
  await admin.put(`notifications/${_id}`, { notification_message: 'The sports day starts at ten' });
  expect(await unread()).toEqual({ [arjun!]: 1 });
  expect((await member.get<Notification>(`notifications/${_id}`)).is_read).toBe(true);
  expect((await athlete.get<Notification>(`notifications/${_id}`)).is_read).toBe(false);
  await member.ask('PATCH', `notifications/${_id}?action=read`, { is_read: false });
  expect(await unread()).toEqual({ [maya!]: 1, [arjun!]: 1 });
  expect((await (await server.signIn('ridge.coach')).ask('PATCH', `notifications/${_id}?action=read`, {})).status).toBe(403);
});

it('lets people close their own account and change nothing else of a profile', async () => {
  const coach = await server.signIn('ridge.coach');
  const [own, other] = await Promise.all([me('ridge.coach'), me('ridge.member')]);
  const codes = await server.visitor.get<LookupCodeFile>('/assets/enterprises/1/lookup_codes/list/en.json');
  const [active, closed] = ['ACTIVE', 'DEACTIVATE'].map((name) => codes['USER_STATUSES']!.find((code) => code.lookup_name === name));
  const patch = (id: number, body: object) => coach.ask('PATCH', `userprofiles/${id}`, body);
  expect((await patch(other.user_profile_id, { status: closed })).status).toBe(403);
  expect((await patch(own.user_profile_id, { status: active })).status).toBe(403);
  expect((await patch(own.user_profile_id, { f_name: 'Anybody' })).status).toBe(403);
  expect((await coach.ask('DELETE', `userprofiles/${own.user_profile_id}`)).status).toBe(403);

  const reply = await patch(own.user_profile_id, { is_enabled: true, status: closed, user_role: { lookup_id: 1, lookup_name: 'SUPER_ADMIN' } });
  expect(reply).toMatchObject({ status: 200, body: { status: { lookup_name: 'DEACTIVATE' }, user_role: { lookup_name: 'ENTERPRISE_END_USER' } } });
  expect((await coach.ask('GET', `userprofiles/${own.user_profile_id}`)).status).toBe(401);
  expect(await login('ridge.coach')).toMatchObject({ status: 401, body: { code: '2011' } });
});

it('remembers which user types a person has asked for', async () => {
  const athlete = await server.signIn('ridge.athlete');
  const types = await athlete.get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
  const idOf = (name: string) => types.find((type) => type.user_type_name === name)!._id;
  const ask = (name: string, referral_code: string) =>
    athlete.ask('POST', 'userrolesandtypeshistory', { user_type_id: idOf(name), referral_code, status: 'APPROVED', is_active: true });
  expect((await ask('ATHLETES', 'RIDGE-ATH')).status).toBe(409);
  expect((await ask('COACHES', 'LAKE-COA')).status).toBe(409);
  expect((await ask('COACHES', 'RIDGE-COA')).body).toMatchObject({ status: 'REQUESTED', is_active: false });
  expect((await ask('EMPLOYEE', 'RIDGE-ATH')).status).toBe(409);
  expect(await me('ridge.athlete')).toMatchObject({
    userRoleAndTypeHistoryObj: { ENTERPRISE_END_USER: { [idOf('ATHLETES')]: { is_active: true }, [idOf('COACHES')]: { is_active: false } } },
  });
});

it('offers exactly the enterprises that a person can go on in', async () => {
  const offered = async (account: string) => {
    const visitor = await server.signIn(account);
    const choices = await visitor.get<{ ID: number; NAME: string }[]>('users?type=enterprises');
    const answers = await Promise.all([0, 1, 2, 3, 4].map((enterprise_id) => visitor.ask('POST', 'users?action=SwitchEnterprise', { enterprise: { enterprise_id } })));
    expect(answers.flatMap((answer, id) => (answer.status === 200 ? [id] : []))).toEqual(choices.map((choice) => choice.ID).sort());
    return choices.map((choice) => choice.NAME);
  };
  expect(await offered('ridge.member')).toEqual(['Harbour', 'Ridge']);
  expect(await offered('ridge.athlete')).toEqual(['Ridge']);
  expect(await offered('ridge.admin')).toEqual(['Lakeside', 'Ridge']);
  expect(await offered('super.admin')).toHaveLength(5);
});
