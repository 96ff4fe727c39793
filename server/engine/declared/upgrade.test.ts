/*
 * Checks what a start with a newer version does to data that an earlier start has left. A table of
 * small cases runs the three-way merge alone. The longer test starts a server twice on the same
 * settings: the first run stores the older pages and lookups and edits them as administrators
 * would, the second brings the newer declarations, and the expectations compare the two states.
 * The last test does the same for a published file that the second version no longer provides.
 */
import { expect, it } from 'vitest';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { menuItem, type MenuItem } from '../../../domain/admin/config/menu.ts';
import { pageRightsOf } from '../../../domain/admin/users/rights-matrix.ts';
import { roleRightsByPage } from '../../../domain/admin/users/role-rights.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { Provided } from '../areas.ts';
import { lookups } from '../lookups/lookups.ts';
import { pageIdOf } from '../pages/page-id.ts';
import { page, type Page } from '../pages/page.ts';
import { publication } from '../publisher/publication.ts';
import { seed } from '../seeds/seed.ts';
import { startServer } from '../start-server.ts';
import { newSettings } from '../testing/first-data.ts';
import type { Work } from '../work.ts';
import { mergeDeclared } from './merge-declared.ts';

const on = (field: string, is_enabled = true) => ({ field, is_enabled });

// Each row gives the stored value, the base, the new declaration and the result. In the fourth,
// "b" is new and follows "a" in the declaration, so it goes in at index 1, ahead of the added "x".
// In the fifth, "a" equals its base and takes the missing new value, which drops it, while the
// edited "b" stays.
it.each([
  ['an untouched value follows the code', { a: 1 }, { a: 1 }, { a: 2 }, { a: 2 }],
  ['an edited value stays', { a: 3, b: 1 }, { a: 1, b: 1 }, { a: 2, b: 2 }, { a: 3, b: 2 }],
  ['a removed item stays removed', [on('a')], [on('a'), on('b')], [on('a'), on('b'), on('c')], [on('a'), on('c')]],
  ['an added item stays', [on('a'), on('x')], [on('a')], [on('a'), on('b')], [on('a'), on('b'), on('x')]],
  ['a dropped item goes unless it was edited', [on('a'), on('b', false)], [on('a'), on('b')], [], [on('b', false)]],
  ['without a base it only adds', [on('a', false)], undefined, [on('a'), on('b')], [on('a', false), on('b')]],
])('%s', (_case, stored, before, now, merged) => expect(mergeDeclared(stored, before, now)).toEqual(merged));

const dock = (name: string, order: number, more: Partial<Page> = {}) =>
  page(name as PageKind, {
    names: { en: name },
    application: 'FACILITIES',
    route: `/${name.toLowerCase()}`,
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'PLACES', icon: 'anchor', order }],
    ...more,
  });

async function stateOf({ records, tx }: Work) {
  const menu = (await records.first(menuItem, { path: 'menu_name', is: 'PLACES' }))!;
  const rights = (await records.first(roleRightsByPage, { path: 'user_role.lookup_name', is: 'ENTERPRISE_ADMIN' }))!;
  const codes = await records.find(lookupCode, { path: 'lookupType.lookup_type_name', is: 'DOCK_TYPES' });
  // Grouping by hash shows how many accounts share a password. The last expectation adds one to
  // each group, so with one new account it holds only while all accounts have the same hash.
  const passwords = await tx.query<{ password_hash: string; accounts: number }>(
    'select password_hash, count(*)::int as accounts from credentials group by password_hash',
  );
  return { menu: menu as typeof menu & { enterprises?: MenuItem[] }, rights, codes, passwords };
}

it('a newer version brings its pages, routes, rights and lookups, and keeps what administrators changed', async () => {
  const settings = await newSettings();
  // Both runs get the same settings, so the second start finds what the first one stored. The
  // server is closed even when the step fails.
  async function run<T>(version: readonly Provided[], step: (work: Work) => Promise<T>) {
    const { server, close } = await startServer(settings, version);
    return server.write(server.itself, step).finally(close);
  }

  const older = [dock('DOCK_A', 10), dock('DOCK_C', 30), ...lookups('FACILITIES', {}, { DOCK_TYPES: ['Dry', 'Wet'] })];
  const before = await run(older, async (work) => {
    const { menu, rights, codes, passwords } = await stateOf(work);
    // DOCK_C counts as removed by hand. Both versions declare it, so it must not come back as if
    // it were new.
    const submenu = menu.submenu.filter((entry) => entry.submenu_name !== 'DOCK_C');
    const renamed = submenu.map((entry) => ({ ...entry, submenu_display_name: 'Ours' }));
    // Two enterprises have given one id to entries of their own, one of them for a page that the code places later.
    const added = (page_name: string) => ({
      ...submenu[0]!,
      submenu_id: 900,
      submenu_name: 'Added',
      submenu_page: { page_name, page_id: pageIdOf(page_name as PageKind) },
    });
    const enterprises = [
      { enterprise: { enterprise_id: 1 }, submenu: [...renamed, added('DOCK_C')] },
      { enterprise: { enterprise_id: 2 }, submenu: [added('DOCK_B')] },
    ];
    await work.records.update(menuItem, menu._id, { submenu, enterprises } as Partial<MenuItem>);
    // This switches off "edit", as the expected rights show: it stays false after the upgrade,
    // while "create" arrives as true.
    rights.role_rights.find((row) => row.page_name === 'DOCK_A')!.children[0]!.setting_fields![0]!.is_enabled = false;
    await work.records.update(roleRightsByPage, rights._id, rights);
    await work.records.update(lookupCode, codes[0]!._id, { lookup_display_name: 'Graving' });
    await work.records.remove(lookupCode, codes[1]!._id);
    return { codes, passwords };
  });

  // DOCK_B stands before DOCK_A here, but the menu must follow the order numbers, 10 before 20.
  // The seed that rejects must not keep the server from starting.
  const newer = [
    seed(
      'harbour master',
      30,
      async ({ add }) => void (await add(userAccount, { user_account: 'master', is_demo: true })),
    ),
    seed('moorings', 30, () => Promise.reject(new Error('Somebody has deleted the demo dock'))),
    dock('DOCK_B', 20),
    dock('DOCK_A', 10, { route: '/moved', access: { admin: ['VIEW', 'EDIT', 'CREATE'] } }),
    dock('DOCK_C', 30),
    ...lookups('FACILITIES', {}, { DOCK_TYPES: ['Floating', 'Dry', 'Wet'] }),
  ];
  const { menu, rights, codes, passwords } = await run(newer, stateOf);
  const docks = ({ submenu }: MenuItem) =>
    submenu
      .filter((entry) => entry.submenu_name.startsWith('DOCK'))
      .map((entry) => `${entry.submenu_display_name} ${entry.navigation_path}`);
  expect(docks(menu)).toEqual(['DOCK_A /moved', 'DOCK_B /dock_b']);
  // The merge goes field by field: the edited display name stays, while the untouched path moves
  // with the code.
  expect(docks(menu.enterprises![0]!)).toEqual(['Ours /moved', 'DOCK_B /dock_b']);
  const actions = (name: string) => pageRightsOf(rights.role_rights)[name]?.page_settings?.['actions']?.setting_fields;
  expect(actions('DOCK_A')).toEqual({ create: true, edit: false, view: true });
  expect(actions('DOCK_B')).toEqual({ edit: true, view: true });
  // The renamed code keeps its name and its id, the removed one stays away, and only "Floating" is
  // added.
  expect(codes.map((code) => code.lookup_display_name)).toEqual(['Graving', 'Floating']);
  expect(codes[0]!._id).toBe(before.codes[0]!._id);
  // The demo account that is new has the password of the others.
  expect(passwords).toEqual(before.passwords.map((one) => ({ ...one, accounts: one.accounts + 1 })));
});

it('removes the published files that a newer version no longer has', async () => {
  const settings = await newSettings();
  const file = 'assets/enterprises/1/docks/list.json';
  async function read(version: readonly Provided[]) {
    const { server, close } = await startServer(settings, version);
    // This has to finish before the file is read, in both versions.
    await server.publisher.beforeReading(1);
    return server.publicFiles.read(file).finally(close);
  }
  const docks = publication('docks', { from: [], files: async () => ({ 'docks/list.json': ['A'] }) });
  expect(String(await read([docks]))).toBe('["A"]');
  expect(await read([])).toBeUndefined();
});
