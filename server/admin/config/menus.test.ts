import { expect, test } from 'vitest';
import { type MenuItem, NO_WAY_BACK, type SubmenuItem } from '../../../domain/admin/config/menu.ts';
import type { ModuleSettings } from '../../../domain/admin/config/module-settings.ts';
import type { ApplicationPageDefinition } from '../../../domain/admin/config/page-definition.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const { visitor, signIn } = await startTestServer();
const [ridge, harbour, platform] = await Promise.all([
  signIn('ridge.admin'),
  signIn('harbour.admin'),
  signIn('super.admin'),
]);

const PNG = Uint8Array.from(
  Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
);
const POSTS = pageIdOf('POST');

type Published = Omit<ModuleSettings, 'filters'> & { ID: number; NAME: string; filters: Record<string, boolean> };

const file = <T>(enterprise: number, path: string) => visitor.get<T>(`/assets/enterprises/${enterprise}/${path}.json`);
const published = async (enterprise: number, name: string, language = 'en') =>
  (await file<MenuItem[]>(enterprise, `menu_manager/${language}`)).find(({ menu_name }) => menu_name === name);
const publishedPage = async (enterprise: number, id: number) =>
  Object.values(await file<Record<string, Published[]>>(enterprise, 'module_manager/list/en'))
    .flat()
    .find(({ ID }) => ID === id);
const menuOf = async (admin: Visitor, name: string) =>
  (await admin.list<MenuItem>('menus?type=list')).rows.find(({ menu_name }) => menu_name === name)!;
const entryFor = (page_id: number, more: Partial<SubmenuItem> = {}) => ({
  submenu_page: { page_id },
  submenu_display_name: 'Added',
  display_sequence: '1',
  icon_name: 'star',
  is_web_enabled: true,
  is_mobile_enabled: true,
  ...more,
});

test.for(['menus', 'modulesettings'])('saving %s as they were read changes nothing', async (path) => {
  const read = async () => (await harbour.list(`${path}?type=list`)).rows;
  const before = await read();
  for (const record of before) await harbour.put(`${path}/${record._id}`, record);
  // An enterprise's own settings would name who made them.
  const unstamped = (rows: object[]) => rows.map((row) => ({ ...row, updatedAt: undefined }));
  expect(unstamped(await read())).toEqual(unstamped(before));
});

test("an enterprise arranges one of the platform's menus for itself, with pictures of its own", async () => {
  const [menu, untouched] = [await menuOf(ridge, 'COMMUNITY'), await published(3, 'COMMUNITY')];
  const forged = { navigation_path: 'https://example.org', menu_image: { file_path: 'secrets', name: 'key' } };
  const submenu = [
    entryFor(pageIdOf('LOOKUP_CODES'), { submenu_id: 900, display_sequence: '9000' }),
    ...menu.submenu,
    entryFor(POSTS, forged),
  ];
  const body = ridge.form(['MenusData', { submenu }], ['subMenuImage', 'a', PNG], ['menuImage', 'b', PNG]);
  expect((await ridge.ask('PUT', `menus/${menu._id}`, body)).status).toBe(200);

  const own = (await published(1, 'COMMUNITY'))!;
  expect(own.submenu[0]).toMatchObject({
    navigation_path: (await publishedPage(1, POSTS))!.page_routing,
    submenu_page: { page_name: 'POST' },
  });
  expect(own.submenu[0]).not.toHaveProperty('menu_image');
  expect(new Set(own.submenu.map(({ submenu_id }) => submenu_id)).size).toBe(submenu.length);
  expect(JSON.stringify(own)).not.toContain('updated_by');
  const { file_path, name } = own.submenu.at(-1)!.menu_image!;
  const statusOf = async (path: string) => (await visitor.ask('GET', `/${path}`)).status;
  expect(await statusOf(`${own.menu_image_path}/${own.menu_image_name}`)).toBe(200);
  expect({ ...(await published(3, 'COMMUNITY')), updatedAt: '' }).toEqual({ ...untouched, updatedAt: '' });

  await ridge.put(`menus/${menu._id}`, await menuOf(ridge, 'COMMUNITY'));
  expect(await statusOf(`${file_path}/${name}`)).toBe(200);
  await ridge.put(`menus/${menu._id}`, { submenu: menu.submenu });
  await expect.poll(() => statusOf(`${file_path}/${name}`)).toBe(404);
  expect((await ridge.ask('DELETE', `menus/${menu._id}`)).status).toBe(404);
});

test.for<[string, object, number]>([
  ['an unknown page', { submenu: [entryFor(1)] }, 400],
  [
    'two entries with one id',
    { submenu: [entryFor(POSTS, { submenu_id: 1 }), entryFor(POSTS, { submenu_id: 1 })] },
    409,
  ],
  [
    'a script as an address',
    { submenu: [entryFor(POSTS, { is_url_override: true, submenu_static_routing_url: 'javascript:x' })] },
    400,
  ],
  ['a class list as an icon', { icon: { icon_name: 'star visually-hidden' } }, 400],
  ['no type', { menu_type: [] }, 400],
  ['no list of entries', { submenu: 'none' }, 400],
  ['no entry', { submenu: [] }, 400],
])('a menu with %s is refused', async ([, changes, status]) => {
  expect((await ridge.ask('PUT', `menus/${(await menuOf(ridge, 'HOME'))._id}`, changes)).status).toBe(status);
});

test('some menu always leads to the menu editor', async () => {
  const menu = await menuOf(ridge, 'SETTINGS');
  const isEditor = ({ submenu_page }: SubmenuItem) => submenu_page.page_name === 'MENU_MANAGER';
  const withEditor = (changes: Partial<SubmenuItem>) => ({
    submenu: menu.submenu.map((entry) => (isEditor(entry) ? { ...entry, ...changes } : entry)),
  });
  const refused = { status: 409, body: { code: String(NO_WAY_BACK) } };
  for (const changes of [
    { is_enabled: false },
    { is_show: false },
    { submenu: null, is_show: false },
    { submenu: menu.submenu.filter((entry) => !isEditor(entry)) },
    { menu_type: (await menuOf(ridge, 'FOOTER')).menu_type },
    withEditor({ is_mobile_enabled: false }),
    withEditor({ is_web_enabled: false }),
    withEditor({ parent_submenu_id: menu.submenu.find((entry) => !isEditor(entry))!.submenu_id }),
    withEditor({ is_url_override: true, submenu_static_routing_url: '/home' }),
  ])
    expect(await ridge.ask('PUT', `menus/${menu._id}`, changes), Object.keys(changes).join()).toMatchObject(refused);

  const { menu_type, icon, menu_page } = menu;
  const own = await ridge.post<MenuItem>('menus', {
    menu_name: 'OFFICE',
    menu_display_name: 'Office',
    display_sequence: '5',
    menu_type,
    icon,
    menu_page,
    submenu: [entryFor(pageIdOf('MENU_MANAGER'))],
  });
  await ridge.put(`menus/${menu._id}`, { is_enabled: false });
  expect([await published(1, 'SETTINGS'), await published(3, 'OFFICE')]).toEqual([undefined, undefined]);
  expect(await ridge.ask('DELETE', `menus/${own._id}`)).toMatchObject(refused);
  await ridge.put(`menus/${menu._id}`, { is_enabled: true });
  await ridge.remove(`menus/${own._id}`);

  // The platform can't take away the menu to which an enterprise has moved the entry.
  const reports = await menuOf(ridge, 'REPORTS');
  await ridge.put(`menus/${reports._id}`, { submenu: [...reports.submenu, entryFor(pageIdOf('MENU_MANAGER'))] });
  await ridge.put(`menus/${menu._id}`, withEditor({ is_web_enabled: false }));
  expect(await platform.ask('PUT', `menus/${reports._id}`, { is_enabled: false })).toMatchObject(refused);
});

test("a page's name and switches are the enterprise's own, and its menu entries follow the name", async () => {
  const id = pageIdOf('LOOKUP_CODES');
  const filters = [
    { field: 'MINE', is_enabled: true },
    { field: 'invented', is_enabled: true },
  ];
  await ridge.put(`modulesettings/${id}`, { page_display_name: 'Pick lists', filters, page_routing: '/elsewhere' });
  const page = (await publishedPage(1, id))!;
  expect(page).toMatchObject({ NAME: 'Pick lists', page_routing: '/admin/lookupcodes', filters: { MINE: true } });
  expect(Object.keys(page.filters)).toEqual(Object.keys((await publishedPage(3, id))!.filters));
  const captionIn = async (enterprise: number) =>
    (await published(enterprise, 'SETTINGS'))!.submenu.find(({ submenu_page }) => submenu_page.page_id === id)!
      .submenu_display_name;
  expect([await captionIn(1), await captionIn(3)]).toEqual(['Pick lists', 'Lookup codes']);
  const found = async (admin: Visitor) => (await admin.list('modulesettings?type=list&search=pick li')).totalCount;
  expect([await found(ridge), await found(harbour)]).toEqual([1, 0]);

  await ridge.put(`modulesettings/${id}`, { actions: [{ field: 'filters', is_enabled: false }] });
  expect((await publishedPage(1, id))!.filters).toEqual({});

  const field = { table_name: 'lookupcodes', field: 'lookup_name', label: 'Key', display_sequence: 1 };
  const list = {
    ...field,
    field_type: { lookup_id: 1, lookup_name: 'LIST_FIELD' },
    url: 'api/v1/lookupcodes?type=drop',
  };
  const statusWith = async (more: object) =>
    (await ridge.ask('PUT', `modulesettings/${id}`, { advanced_search_configurations: [{ ...list, ...more }] })).status;
  expect(await statusWith({ url: 'https://example.org/api/' })).toBe(400);
  expect(await statusWith({ table_name: 'users' })).toBe(400);
  expect(await statusWith({})).toBe(200);
});

test('an action that is switched off for a page is withdrawn from all roles there, and the editors stay open', async () => {
  const switchTo = (admin: Visitor, page: PageKind, field: string, is_enabled: boolean) =>
    admin.ask('PUT', `modulesettings/${pageIdOf(page)}`, { actions: [{ field, is_enabled }] });
  const statuses = () =>
    Promise.all([ridge, harbour].map(async (admin) => (await admin.ask('GET', 'lookuptypes?type=list')).status));
  await switchTo(ridge, 'LOOKUP_TYPES', 'view', false);
  expect(await statuses()).toEqual([403, 200]);
  expect(await file(1, 'role_rights_by_page/user_roles/ENTERPRISE_ADMIN/role_rights_by_page')).toMatchObject({
    LOOKUP_TYPES: { enabled: false, page_settings: { actions: { setting_fields: { view: false, edit: false } } } },
  });
  await switchTo(ridge, 'LOOKUP_TYPES', 'view', true);
  expect(await statuses()).toEqual([200, 200]);
  // So is what belongs to the page.
  await switchTo(ridge, 'WORK_PROJECTS', 'edit', false);
  expect(await file(1, 'role_rights_by_page/user_roles/ADMIN/role_rights_by_page')).toMatchObject({
    WORK_PROJECT: { enabled: false, page_settings: { actions: { setting_fields: { edit: false } } } },
  });
  await switchTo(ridge, 'WORK_PROJECTS', 'edit', true);
  expect((await switchTo(ridge, 'MODULE_MANAGER', 'edit', false)).status).toBe(400);
  expect((await switchTo(ridge, 'MENU_MANAGER', 'view', false)).status).toBe(400);
  expect((await switchTo(ridge, 'ROLE_RIGHTS_BY_PAGE', 'edit', false)).status).toBe(400);
});

test('a page that the platform defines reaches modules and menus, and later changes spare what an enterprise has set', async () => {
  const { application } = await platform.get<ApplicationPageDefinition>(`applicationmanager/${POSTS}`);
  const definition = {
    application,
    page_name: 'HANDBOOK',
    page_display_name: 'Handbook',
    page_routing: 'https://example.org/a',
  };
  expect((await ridge.ask('POST', 'applicationmanager', definition)).status).toBe(403);
  expect((await platform.ask('POST', 'applicationmanager', { ...definition, page_name: '../X' })).status).toBe(400);
  expect((await platform.ask('POST', 'applicationmanager', { ...definition, page_name: 'POST' })).status).toBe(409);
  const { _id } = await platform.post('applicationmanager', definition);

  const home = await menuOf(ridge, 'HOME');
  await ridge.put(`menus/${home._id}`, { submenu: [entryFor(_id), ...home.submenu] });
  await ridge.put(`modulesettings/${_id}`, { page_display_name: 'School rules' });
  await platform.put(`applicationmanager/${_id}`, {
    page_display_name: 'Manual',
    page_routing: 'https://example.org/b',
  });
  expect([(await publishedPage(1, _id))!.NAME, (await publishedPage(3, _id))!.NAME]).toEqual([
    'School rules',
    'Manual',
  ]);
  expect((await published(1, 'HOME'))!.submenu[0]!.navigation_path).toBe('https://example.org/b');
  await platform.put(`applicationmanager/${_id}`, { is_enabled: false });
  expect(await publishedPage(1, _id)).toBeUndefined();

  expect(await platform.put(`applicationmanager/${POSTS}`, { page_routing: '/elsewhere' })).not.toMatchObject({
    page_routing: '/elsewhere',
  });
});
