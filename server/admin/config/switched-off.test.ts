/*
 * Checks, against one running server, what closes when an administrator switches off a page's view
 * action: its routes, the rights of roles and the published files. The tests share that server and
 * its records, so a change that isn't turned back is still there for the tests after it. Most
 * compare the state before and after a switch, which keeps them independent of the exact seeded
 * data.
 */
import { expect, it } from 'vitest';
import type { MenuItem } from '../../../domain/admin/config/menu.ts';
import { isOff } from '../../../domain/admin/config/page-actions.ts';
import type { ModuleSettings } from '../../../domain/admin/config/module-settings.ts';
import type { RoleRightsByPageJson } from '../../../domain/admin/users/page-rights.ts';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
/**
 * The first three sign in to the enterprise whose pages are switched; `harbour` belongs to another
 * one and shows that the switch doesn't reach it.
 */
const [admin, member, fan, harbour] = (await Promise.all(
  ['ridge.admin', 'ridge.member', 'ridge.fan', 'harbour.admin'].map((account) => server.signIn(account)),
)) as [Visitor, Visitor, Visitor, Visitor];

/**
 * Read once, before any test changes a page. Later tests take only the ids from it, and one relies
 * on it as the starting state.
 */
const pages = await admin.list<ModuleSettings>('modulesettings?type=list');
const pageOf = (name: string) => pages.rows.find(({ module }) => module.page_name === name)!;
/**
 * This sets the view action inside the settings, which is separate from the record's own
 * is_enabled.
 */
const turn = async (name: string, is_enabled: boolean) =>
  admin.put(`modulesettings/${pageOf(name)._id}`, { actions: [{ field: 'view', is_enabled }] });

const post = { post_description: 'Late', post_type: 'TEXT' };

// The optional third column is a request that creates a record; rows without one are checked for
// reading only.
it.each<[string, path: string, more?: [method: string, path: string, body: object]]>([
  ['POST', 'posts?type=list', ['POST', 'posts', post]],
  ['GROUP', 'groups?type=list', ['POST', 'groups', { group_name: 'Late' }]],
  ['TUTORIALS', 'tutorials?type=list'],
  ['POLLS', 'polls?type=list', ['POST', 'polls', { poll_name: 'Late' }]],
  ['CALL_RECORD', 'callrecords?type=list'],
  ['EVENTS', 'events?type=list', ['POST', 'events', { event_name: 'Late' }]],
  ['MAPS', 'tavrinbookmarks?type=list', ['POST', 'tavrinbookmarks', { name: 'Late' }]],
])('%s that is switched off answers nobody, also with its settings disabled', async (name, path, more) => {
  const statuses = async () =>
    Promise.all([admin, member, fan].map(async (who) => (await who.ask('GET', path)).status));
  const before = await statuses();
  // At least one account must be able to read at first, or the refusals below would prove nothing.
  expect(before).toContain(200);
  await turn(name, false);
  const settings = `modulesettings/${pageOf(name)._id}`;
  // The record's own switch is tried both ways while the view action stays off: neither value may
  // open the page again.
  for (const is_enabled of [true, false]) {
    await admin.ask('PATCH', settings, { is_enabled });
    expect(await statuses()).toEqual([403, 403, 403]);
    if (more) for (const who of [admin, member]) expect((await who.ask(...more)).status).toBe(403);
    const rights = await server.visitor.get<RoleRightsByPageJson>(
      '/assets/enterprises/1/role_rights_by_page/user_roles/ENTERPRISE_ADMIN/role_rights_by_page.json',
    );
    expect(rights[name]!.enabled).toBe(false);
    // Searching the whole JSON text covers every action at once, whatever its name.
    expect(JSON.stringify(rights[name]!.page_settings!['actions'])).not.toContain('true');
  }
  expect((await harbour.ask('GET', path)).status).toBe(200);
  await turn(name, true);
  // The loop ended with false, so this switch has to be set back as well as the view action.
  await admin.ask('PATCH', settings, { is_enabled: true });
  expect(await statuses()).toEqual(before);
});

it.each([
  ['SAVINGS', 'coupons/coupons.json'],
  ['TREASURE_HUNTS', 'treasure_hunts/en.json'],
  ['MAPS', 'heatmap/heatmap.json'],
  ['FACILITY_SPOTLIGHT', 'facility_spotlight_screens/en.json'],
])('%s that is switched off empties the files that it shows', async (name, path) => {
  // Object.keys counts the items of an array as well as the members of an object, so one check
  // fits all these files.
  const entries = async () => Object.keys(await server.visitor.get<object>(`/assets/enterprises/1/${path}`)).length;
  const before = await entries();
  expect(before).toBeGreaterThan(0);
  await turn(name, false);
  expect(await entries()).toBe(0);
  await turn(name, true);
  expect(await entries()).toBe(before);
});

it('starts with all pages on, and leaves open what other pages pick from one that is off', async () => {
  // `pages` dates from before the switches of the tests above, so it still shows how the server
  // started.
  expect(pages.rows.filter(isOff)).toEqual([]);
  await turn('GROUP', false);
  await turn('LOOKUP_CODES', false);
  // The first test has the list of groups refused with 403 when GROUP is off; here the same page's
  // `type=drop` request still answers.
  for (const path of ['groups?type=drop', 'lookupcodes?type=list'])
    expect((await member.ask('GET', path)).status, path).toBe(200);
});

it('closes what is a part of a page together with it', async () => {
  // Neither of these is switched itself: only POST is, and both must follow it.
  const parts = ['POSTS', 'POST_DRAFTS'];
  const open = async () => {
    const rights = await server.visitor.get<RoleRightsByPageJson>(
      '/assets/enterprises/1/role_rights_by_page/user_roles/ENTERPRISE_END_USER/role_rights_by_page.json',
    );
    return parts.map((name) => rights[name]!.enabled);
  };
  expect(await open()).toEqual([true, true]);
  await turn('POST', false);
  expect(await open()).toEqual([false, false]);
  await turn('POST', true);
});

it('leaves hidden menus out of the rights by menu', async () => {
  const menus = await server.visitor.get<MenuItem[]>('/assets/enterprises/1/menu_manager/en.json');
  const { _id } = menus.find(({ menu_name }) => menu_name === 'HEALTH')!;
  const record = (await admin.list<RoleRights>('rolerights?type=list')).rows[0]!;
  // The record is fetched anew on each call, so the result follows the menu's current state
  // although the record itself is never written here.
  const listed = async () =>
    (await admin.get<RoleRights>(`rolerights/${record._id}`)).role_rights.some((row) => row.menu_management_id === _id);
  expect(await listed()).toBe(true);
  await admin.put(`menus/${_id}`, { is_show: false });
  expect(await listed()).toBe(false);
});
