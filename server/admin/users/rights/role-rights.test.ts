import { expect, it } from 'vitest';
import type { MenuItem } from '../../../../domain/admin/config/menu.ts';
import type { LoginReplyBody } from '../../../../domain/admin/users/login.ts';
import {
  grants,
  type MenuSettingsByRoleJson,
  type RoleRightsByPageJson,
} from '../../../../domain/admin/users/page-rights.ts';
import { indexOf, laidOver } from '../../../../domain/admin/users/rights-matrix.ts';
import type { RoleRights } from '../../../../domain/admin/users/role-rights.ts';
import type { Enterprise } from '../../../../domain/admin/tenants/enterprise.ts';
import type { UserType } from '../../../../domain/admin/users/user-type.ts';
import { startTestServer } from '../../../engine/testing/test-server.ts';
import { Visitor } from '../../../engine/testing/visitor.ts';

const server = await startTestServer();
const [platform, admin, office, member, coach, harbour] = (await Promise.all(
  ['super.admin', 'ridge.admin', 'ridge.office', 'ridge.member', 'ridge.coach', 'harbour.employee'].map((account) =>
    server.signIn(account),
  ),
)) as [Visitor, Visitor, Visitor, Visitor, Visitor, Visitor];

const [PAGES, MENUS, BOTH] = ['rolerightsbypage', 'menusettingsbyrole', 'rolerights'];
const MEMBER = 'ENTERPRISE_END_USER';
const types = await admin.get<UserType[]>('usertypes?type=drop');
const typeNamed = (name: string) => types.find(({ user_type_name }) => user_type_name === name)!;

async function recordOf(who: Visitor, path: string, role: string, type?: number): Promise<RoleRights> {
  const { rows } = await who.list<RoleRights>(`${path}?type=list`);
  const row = rows.find((one) => one.user_role.lookup_name === role && one.user_type_id === type)!;
  return who.get<RoleRights>(`${path}/${row._id}`);
}
const withFlags = ({ role_rights }: RoleRights, flags: Record<string, boolean>) =>
  laidOver(role_rights, new Map(Object.entries(flags)));

/** The status of the reply, or the code of a refusal that has one. */
async function outcome(who: Visitor, method: string, path: string, body: object) {
  const answer = await who.ask(method, path, body);
  return Number((answer.body as { code?: string }).code ?? answer.status);
}
async function set(who: Visitor, path: string, role: string, flags: Record<string, boolean>, more: object = {}) {
  const record = await recordOf(who, path, role);
  return outcome(who, 'PUT', `${path}/${record._id}`, { role_rights: withFlags(record, flags), ...more });
}
const viewing = (page: string) => ({ [page]: true, [`${page}/actions`]: true, [`${page}/actions/view`]: true });
const reads = async (who: Visitor, path: string) => (await who.ask('GET', `${path}?type=list`)).status === 200;
const published = <T>(name: string, place: string) =>
  server.visitor.get<T>(`/assets/enterprises/1/${name}/user_roles/${place}/${name}.json`);

const menus = await server.visitor.get<MenuItem[]>('/assets/enterprises/1/menu_manager/en.json');
function entryOf(page: string) {
  const opens = (entry: MenuItem['submenu'][number]) => entry.submenu_page.page_name === page;
  const menu = menus.find(({ submenu }) => submenu.some(opens))!;
  const id = menu.submenu.find(opens)!.submenu_id;
  const isShown = async (place: string) =>
    (await published<MenuSettingsByRoleJson>('menu_settings_by_role', place))[menu._id]![id]!['enabled'];
  return { menu: String(menu._id), key: `${menu._id}/${id}`, isShown };
}

it('gives and takes a page at once, with its menu entry, and in one enterprise only', async () => {
  expect(await reads(member, 'lookuptypes')).toBe(false);
  expect(await set(admin, PAGES, MEMBER, viewing('LOOKUP_TYPES'))).toBe(200);
  expect([await reads(member, 'lookuptypes'), await reads(coach, 'lookuptypes')]).toEqual([true, true]);
  expect(await reads(harbour, 'lookuptypes')).toBe(false);
  expect(await entryOf('LOOKUP_TYPES').isShown(MEMBER)).toBe(true);

  // The page's own box decides, whatever is ticked below it.
  expect(await set(admin, PAGES, MEMBER, { LOOKUP_TYPES: false })).toBe(200);
  expect(await reads(member, 'lookuptypes')).toBe(false);
  expect((await published<RoleRightsByPageJson>('role_rights_by_page', MEMBER))['LOOKUP_TYPES']).toMatchObject({
    enabled: false,
    page_settings: { actions: { setting_fields: { view: false } } },
  });
});

it("governs a user type by its own record, and by the role's while that is switched off", async () => {
  const model = await recordOf(admin, PAGES, MEMBER);
  const body = {
    user_role: model.user_role,
    user_type_id: typeNamed('COACHES')._id,
    role_rights: withFlags(model, viewing('LOOKUP_TYPES')),
  };
  const { _id } = await admin.post(PAGES, body);
  expect([await reads(member, 'lookuptypes'), await reads(coach, 'lookuptypes')]).toEqual([false, true]);
  expect(await outcome(admin, 'POST', PAGES, body)).toBe(409);
  expect(await outcome(admin, 'POST', PAGES, { ...body, user_type_id: typeNamed('FAN')._id })).toBe(400);
  expect(await outcome(admin, 'POST', PAGES, { ...body, role_rights: [{ children: 1 }] })).toBe(400);

  await admin.ask('PATCH', `${PAGES}/${_id}`, { is_enabled: false });
  expect([await reads(coach, 'lookuptypes'), await reads(coach, 'posts')]).toEqual([false, true]);
  expect((await recordOf(admin, BOTH, MEMBER, body.user_type_id)).is_enabled).toBe(false);
});

it('keeps the rights by menu in step with the other two kinds, both ways', async () => {
  const entry = entryOf('USER_TYPES');
  const granted = { [entry.menu]: true, [entry.key]: true, 'USER_TYPES/actions/view': true };
  expect(await set(admin, BOTH, MEMBER, granted)).toBe(200);
  expect([await reads(member, 'usertypes'), await entry.isShown(MEMBER)]).toEqual([true, true]);

  await set(admin, MENUS, MEMBER, { [entry.key]: false });
  const flags = indexOf((await recordOf(admin, BOTH, MEMBER)).role_rights);
  expect([flags.get(entry.key), flags.get('USER_TYPES/actions/view')]).toEqual([false, true]);

  // A switched-off record hides nothing, least of all the way out.
  const switched = async (is_enabled: boolean) => {
    await set(admin, MENUS, MEMBER, {}, { is_enabled });
    return entry.isShown(MEMBER);
  };
  expect([await switched(false), await switched(true)]).toEqual([true, false]);

  await set(admin, BOTH, MEMBER, { 'USER_TYPES/actions/view': false });
  expect([await reads(member, 'usertypes'), await reads(member, 'posts')]).toEqual([false, true]);
});

it('takes polls away and brings them back by their menu entry, whose page only lists them', async () => {
  const entry = entryOf('POLLS');
  const actions = (await recordOf(admin, BOTH, MEMBER)).role_rights
    .flatMap(({ children }) => children)
    .find(({ page_name }) => page_name === 'POLLS')!.actions!;
  expect(actions.filter(({ is_enabled }) => is_enabled).map(({ field }) => field)).toContain('vote');
  const change = async (isOn: boolean) => {
    expect(await set(admin, BOTH, MEMBER, { [entry.key]: isOn, 'POLL/actions/view': isOn })).toBe(200);
    return [await reads(member, 'polls'), await entry.isShown(MEMBER)];
  };
  expect([await change(false), await change(true)]).toEqual([
    [false, false],
    [true, true],
  ]);
  const { POLL } = await published<RoleRightsByPageJson>('role_rights_by_page', MEMBER);
  expect(POLL!.page_settings!['actions']!.setting_fields).toMatchObject({ view: true, vote: true });
});

it('takes and gives what belongs to a page together with it, and shows guests no more than before', async () => {
  const granted = async (role: string, page: string) => {
    const { page_settings } = (await published<RoleRightsByPageJson>('role_rights_by_page', role))[page]!;
    const fields = Object.entries(page_settings!['actions']!.setting_fields!);
    return fields.flatMap(([field, isOn]) => (isOn ? field : [])).toSorted();
  };
  const [stats, answers] = ['TOURNAMENT_EVENT_STATS', 'SURVEY'];
  const change = (role: string, page: string, field: string, isOn: boolean) =>
    set(admin, BOTH, role, { [`${page}/actions/${field}`]: isOn });
  for (const [page, field, isOn, of, left] of [
    ['TOURNAMENT_EVENTS', 'edit', false, stats, ['view']],
    ['TOURNAMENT_EVENTS', 'view', false, stats, []],
    ['TOURNAMENT_EVENTS', 'view', true, stats, ['view']],
    ['TOURNAMENT_EVENTS', 'edit', true, stats, ['edit', 'view']],
    ['SURVEYS', 'view', false, answers, []],
    ['SURVEYS', 'view', true, answers, ['call', 'locate', 'message', 'view']],
    ['GL_ACCOUNT_CLASSES', 'create', false, 'FINANCE_SETTINGS', ['edit', 'filters', 'view']],
    ['GL_ACCOUNT_CLASSES', 'create', true, 'FINANCE_SETTINGS', ['create', 'edit', 'filters', 'view']],
  ] as const) {
    expect(await change('ADMIN', page, field, isOn)).toBe(200);
    expect(await granted('ADMIN', of), `${page} ${field} ${isOn}`).toEqual(left);
  }
  // Whoever is given Edit sees the figures, too, also where only "Role rights by page" had taken them away.
  await set(admin, PAGES, 'ADMIN', { [stats]: false, 'TOURNAMENT_EVENTS/actions/edit': false });
  await change('ADMIN', 'TOURNAMENT_EVENTS', 'edit', true);
  expect(await granted('ADMIN', stats)).toEqual(['edit', 'view']);
  // As "Role rights" once stored it, when Edit was taken away.
  await set(admin, PAGES, 'ADMIN', { 'WORK_PROJECTS/actions/edit': false });
  expect(await granted('ADMIN', 'WORK_PROJECT')).toEqual([]);
  for (const isOn of [false, true]) await change('GUEST_USER', 'SURVEYS', 'view', isOn);
  expect(await granted('GUEST_USER', answers)).toEqual([]);
});

it('lets nobody hand out, by a role, what they lack', async () => {
  const add = async (user_account: string, role: string) => {
    const { user_role } = await recordOf(admin, PAGES, role);
    const person = { user_account, user_role, f_name: 'Ivo', l_name: 'Lang', email: `${user_account}@example.org` };
    return outcome(office, 'POST', 'userprofiles', person);
  };
  expect(await set(admin, PAGES, 'ADMIN', { 'USER_TYPES/actions/create': false })).toBe(200);
  expect(await add('ivo.equal', 'ADMIN')).toBeLessThan(300);
  expect(await add('ivo.member', MEMBER)).toBeLessThan(300);

  // Nor by a code, with which anybody could take it.
  const model = await recordOf(admin, PAGES, MEMBER);
  const { _id: user_type_id } = await admin.post<UserType>('usertypes', {
    user_role: model.user_role,
    user_type_display_name: 'Registrars',
    description: '-',
  });
  const role_rights = withFlags(model, { ...viewing('USER_TYPES'), 'USER_TYPES/actions/create': true });
  expect(await outcome(admin, 'POST', PAGES, { user_role: model.user_role, user_type_id, role_rights })).toBe(200);
  // Nor by the invitation of somebody who has it.
  const registrar = { user_account: 'ivo.registrar', f_name: 'Ivo', l_name: 'Lang', email: 'registrar@example.org' };
  const held = { user_role: model.user_role, user_types: [{ user_type_id }] };
  const { _id } = await admin.post('userprofiles', { ...registrar, ...held });
  const redirected = { alternative_email: 'office@example.org' };
  expect(await outcome(office, 'PATCH', `userprofiles/${_id}`, redirected)).toBe(2410);
  const editing = {
    ...viewing('ENTERPRISES'),
    'ENTERPRISES/actions/edit': true,
    'USER_TYPES/actions/create': false,
  };
  for (const enterprise_id of [0, 1])
    expect(await set(platform, PAGES, 'ADMIN', editing, { enterprise: { enterprise_id } })).toBe(200);
  const referral_codes = [{ user_type_id, referral_code: 'REGISTRARS' }];
  const give = (who: Visitor) => outcome(who, 'PATCH', 'enterprises/1?action=changeReferralCodes', { referral_codes });
  expect([await give(office), await give(platform), await give(office)]).toEqual([2410, 200, 200]);
});

it('lets nobody give what they lack, by any way', async () => {
  const atRidge = { enterprise: { enterprise_id: 1 } };
  expect(await set(admin, PAGES, MEMBER, viewing('COUNTRIES'))).toBe(2410);
  expect(await set(platform, PAGES, MEMBER, viewing('COUNTRIES'), atRidge)).toBe(2410);
  const { _id: highest } = await recordOf(platform, PAGES, 'SUPER_ADMIN');
  expect(await outcome(admin, 'PATCH', `${PAGES}/${highest}`, { is_enabled: false })).toBe(404);

  // The office loses a right that members have, and parents don't.
  expect(await set(admin, PAGES, 'ADMIN', { 'GROUP/actions/create': false })).toBe(200);
  const creating = { ...viewing('GROUP'), 'GROUP/actions/create': true };
  for (const path of [PAGES, BOTH]) expect(await set(office, path, 'ENTERPRISE_EXTERNAL_USER', creating)).toBe(2410);
  const parents = await recordOf(office, PAGES, MEMBER, typeNamed('PARENTS')._id);
  expect(await outcome(office, 'PATCH', `${PAGES}/${parents._id}`, { is_enabled: false })).toBe(2410);
  expect(await set(office, PAGES, MEMBER, viewing('LOOKUP_CODES'))).toBe(200);
});

it('makes plain administrators the keepers where nobody stands above them', async () => {
  const { _id: enterprise_id } = await platform.post('enterprises', { enterprise_name: 'Mill', short_name: 'Mill' });
  const there = { enterprise: { enterprise_id } };
  const withdraw = () => set(platform, PAGES, 'ADMIN', { ROLE_RIGHTS_BY_PAGE: false }, there);
  expect(await withdraw()).toBe(2411);
  const { user_role } = await recordOf(platform, PAGES, 'ENTERPRISE_ADMIN');
  const head = { user_account: 'mill.head', user_role, f_name: 'Una', l_name: 'Moss', email: 'una@example.org' };
  await platform.post('userprofiles', { ...head, ...there });
  expect(await withdraw()).toBe(200);
});

it('never locks the highest administrators out', async () => {
  const entry = entryOf('MENU_SETTINGS_BY_ROLE');
  const TOP = 'ENTERPRISE_ADMIN';
  for (const [path, flags, more] of [
    [PAGES, { 'ROLE_RIGHTS_BY_PAGE/actions/edit': false }],
    [PAGES, {}, { is_enabled: false }],
    [MENUS, { [entry.menu]: false }],
    [MENUS, {}, { is_enabled: false }],
    [BOTH, { [entry.key]: false }],
  ] as const)
    expect(await set(admin, path, TOP, flags, more), `${path} ${JSON.stringify(flags)}`).toBe(2411);
  expect(await set(platform, PAGES, 'SUPER_ADMIN', { ROLE_RIGHTS_BY_PAGE: false })).toBe(2411);

  const { user_role } = await recordOf(admin, PAGES, TOP);
  const deputies = await admin.post('usertypes', { user_role, user_type_display_name: 'Deputies', description: '-' });
  const role_rights = withFlags(await recordOf(admin, PAGES, TOP), { ROLE_RIGHTS_BY_PAGE: false });
  expect(await outcome(admin, 'POST', PAGES, { user_role, user_type_id: deputies._id, role_rights })).toBe(2411);

  expect(await set(admin, PAGES, 'ADMIN', { ROLE_RIGHTS_BY_PAGE: false })).toBe(200);
  expect(await reads(office, PAGES)).toBe(false);
});

it('adds user types to the given roles only, and leaves a disabled one its name and rights', async () => {
  const add = async (role: string, name: string) => {
    const { lookup_id } = (await recordOf(platform, PAGES, role)).user_role;
    const user_role = { lookup_id, lookup_name: MEMBER };
    return outcome(admin, 'POST', 'usertypes', { user_role, user_type_display_name: name, description: name });
  };
  expect([await add('SUPER_ADMIN', 'Owners'), await add(MEMBER, 'Coaches')]).toEqual([400, 409]);

  const { _id } = typeNamed('ATHLETES');
  await admin.ask('PATCH', `usertypes/${_id}`, { is_enabled: false });
  const file = (level: string) => server.visitor.get<object>(`/assets/enterprises/1/user_types/${level}/en.json`);
  expect(JSON.stringify(await file('list'))).not.toContain('ATHLETES');
  expect(await file('view')).toHaveProperty(String(_id));
  const rights = await published<RoleRightsByPageJson>('role_rights_by_page', `${MEMBER}/user_types/${_id}`);
  expect(rights['POST']?.enabled).toBe(true);
});

it('lets visitors register as fans only, and only while the enterprise has that type enabled', async () => {
  const fan = typeNamed('FAN');
  const { user_role } = fan;
  const sponsors = await admin.post('usertypes', { user_role, user_type_display_name: 'Sponsors', description: '-' });
  const register = async (user_type_id: number, user_account: string) => {
    const person = { user_account, f_name: 'Ina', l_name: 'Roy', email: `${user_account}@example.org` };
    const body = { ...person, registeredAs: { user_type_id }, enterprise: { enterprise_id: 1 } };
    return (await server.visitor.ask('POST', 'users?action=Register', body)).status < 400;
  };
  expect([await register(fan._id, 'ina.one'), await register(sponsors._id, 'ina.two')]).toEqual([true, false]);
  await admin.ask('PATCH', `usertypes/${fan._id}`, { is_enabled: false });
  expect(await register(fan._id, 'ina.three')).toBe(false);
});

it('leaves the pages of schools out of the menus of other enterprises, whose people start with the platform’s currency', async () => {
  const types = await platform.get<{ rows: { _id: number; lookup_name: string }[] }>(
    'lookupcodes?type=list&lookupType.lookup_type_name=ENTERPRISE_TYPES',
  );
  const made = (name: string) =>
    platform.post('enterprises', {
      enterprise_name: name,
      short_name: name,
      enterprise_type: types.rows
        .map(({ _id, lookup_name }) => ({ lookup_id: _id, lookup_name }))
        .find(({ lookup_name }) => lookup_name === name),
    });
  const { menu, key } = entryOf('SCHOOLS');
  const entry = key.split('/')[1]!;
  const shown = await Promise.all(
    (await Promise.all(['SCHOOLS', 'CLUBS'].map(made))).map(async ({ _id }) => {
      const path = `/assets/enterprises/${_id}/menu_settings_by_role/user_roles/${MEMBER}/menu_settings_by_role.json`;
      const settings = await server.visitor.get<MenuSettingsByRoleJson>(path);
      const { preferences } = await platform.get<Enterprise>(`enterprises/${_id}`);
      return [settings[menu]![entry]!['enabled'], !!preferences?.default_currency];
    }),
  );
  expect(shown).toEqual([
    [true, true],
    [false, true],
  ]);
});

it('tells an open form of the rights by menu that pages or menus were changed elsewhere', async () => {
  const record = await recordOf(admin, BOTH, MEMBER);
  const save = async () =>
    (
      await admin.ask(
        'PUT',
        `${BOTH}/${record._id}`,
        { role_rights: record.role_rights },
        { 'if-match': record.updatedAt },
      )
    ).status;
  const open = record.role_rights.flatMap(({ children }) => children).find(({ is_enabled }) => is_enabled)!;
  expect(await save()).toBe(200);
  record.updatedAt = (await recordOf(admin, BOTH, MEMBER)).updatedAt;
  expect(await set(admin, PAGES, MEMBER, { [open.page_name!]: false })).toBe(200);
  expect(await save()).toBe(409);
});

it('leaves administrators the rights of their user type, and a way out, in the enterprise below theirs', async () => {
  const LAKESIDE = 2;
  const model = await recordOf(admin, PAGES, 'ADMIN');
  const { user_role } = model;
  const { _id } = await admin.post('usertypes', {
    user_role,
    user_type_display_name: 'Sports office',
    description: '-',
  });
  const below = async (place: string) =>
    [
      await server.visitor.get(
        `/assets/enterprises/${LAKESIDE}/menu_settings_by_role/${place}/menu_settings_by_role.json`,
      ),
      await server.visitor.get(`/assets/enterprises/${LAKESIDE}/role_rights_by_page/${place}/role_rights_by_page.json`),
    ] as [MenuSettingsByRoleJson, RoleRightsByPageJson];
  const ofType = `user_roles/ADMIN/user_types/${_id}`;
  expect(await below(ofType)).toEqual(await below('user_roles/ADMIN'));

  const role_rights = withFlags(model, { 'SPONSORS/actions/view': false });
  await admin.post(PAGES, { user_role, user_type_id: _id, role_rights });
  const { body } = await server.visitor.ask('POST', 'users?action=Login', {
    user_account: 'ridge.office',
    password: 'secret',
  });
  const { user_profile_id } = (body as LoginReplyBody).user;
  const readsBelow = async (path: string, who = office, id = LAKESIDE) =>
    (await who.ask('GET', `${path}?type=list&enterprise.enterprise_id=${id}`)).status;
  expect(await readsBelow('sponsors')).toBe(200);
  await admin.ask('PATCH', `userprofiles/${user_profile_id}`, { user_types: [{ user_type_id: _id }] });
  expect([await readsBelow('sponsors'), await readsBelow('faqs')]).toEqual([403, 200]);
  const [menus, rights] = await below(ofType);
  expect(menus).toEqual((await below('user_roles/ADMIN'))[0]);
  expect(grants(rights, 'SPONSORS', 'view')).toBe(false);
  expect(grants(rights, 'FAQS', 'view')).toBe(true);

  // What that enterprise takes from the role, it takes from them too.
  const lakeside = await server.signIn('demo.admin', LAKESIDE);
  expect(await set(lakeside, PAGES, 'ADMIN', { 'FAQS/actions/view': false })).toBe(200);
  expect(await readsBelow('faqs')).toBe(403);
  expect(grants((await below(ofType))[1], 'FAQS', 'view')).toBe(false);

  // From there, they reach the enterprises below that one, too.
  await platform.put(`enterprises/${LAKESIDE}`, { allow_child_enterprises: true });
  const creek = { enterprise_name: 'Creek School', short_name: 'Creek', parent_enterprise_id: { _id: LAKESIDE } };
  const { _id: id } = await platform.post('enterprises', creek);
  const there = { enterprise: { enterprise_id: LAKESIDE } };
  const { headers } = await office.ask('POST', 'users?action=SwitchEnterprise', there);
  const moved = new Visitor(server.address, headers.get('token')!);
  expect([await readsBelow('sponsors', moved, id), await readsBelow('faqs', moved, id)]).toEqual([403, 200]);
});

it('lets administrators with the right for it make enterprises, but only below theirs', async () => {
  const make = (parent?: number) =>
    outcome(admin, 'POST', 'enterprises', {
      enterprise_name: `School below ${parent}`,
      short_name: `Below ${parent}`,
      parent_enterprise_id: parent && { _id: parent },
    });
  expect(await make(1)).toBe(403);
  expect(await set(platform, PAGES, 'ENTERPRISE_ADMIN', { 'ENTERPRISES/actions/child_create': true })).toBe(200);
  await platform.put('enterprises/3', { allow_child_enterprises: true });
  expect([await make(), await make(0), await make(3), await make(1)]).toEqual([400, 400, 400, 200]);
  const made = (await admin.list<Enterprise>('enterprises?type=list')).rows.find(
    ({ short_name }) => short_name === 'Below 1',
  );
  expect(made).toMatchObject({ status: { lookup_name: 'ACTIVE' }, parent_enterprise_short_name: 'Ridge' });
});
