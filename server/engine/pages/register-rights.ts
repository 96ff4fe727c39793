/*
 * Turns the access that pages declare into stored default rights, with one record per role in each
 * of three collections. `firstRights` decides both for the pages and for the menus, so an entry is
 * on exactly when its role has some right on the entry's page. The menus must be the stored ones,
 * because the rows refer to them by their ids.
 */
import type { MenuItem } from '../../../domain/admin/config/menu.ts';
import {
  menuSettingsByRole,
  roleRights,
  roleRightsByPage,
  type RightsRow,
  type RoleRights,
} from '../../../domain/admin/users/role-rights.ts';
import { pageSettingFieldsEnum } from '../../../domain/constants/rights.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { storeDeclared } from '../declared/declared-records.ts';
import type { Work } from '../work.ts';
import { pageIdOf } from './page-id.ts';
import type { Page } from './page.ts';
import { fieldsOf, firstRights } from './role-access.ts';

/**
 * Each role gets a row for the page, even with no rights on it, and the rows list the same fields.
 * With `admin: ['VIEW', 'EDIT']` and `member: ['VIEW']` the fields are EDIT and VIEW; for
 * ENTERPRISE_END_USER the row is on, VIEW is on and EDIT is off.
 */
const rightsRow = (page: Page, role: string): RightsRow => {
  const granted = firstRights(role, page.access);
  return {
    page_id: pageIdOf(page.page),
    page_name: page.page,
    displayname: page.names.en,
    is_enabled: granted.size > 0,
    children: [
      {
        setting: 'actions',
        displayname: 'actions',
        is_enabled: granted.size > 0,
        setting_fields: fieldsOf(page.access).map((field) => ({
          field: pageSettingFieldsEnum[field],
          is_enabled: granted.has(field),
        })),
      },
      {
        setting: 'cache_settings',
        displayname: 'cache_settings',
        is_enabled: granted.size > 0,
        setting_fields: [{ field: 'is_enabled', is_enabled: granted.size > 0 }],
      },
    ],
  };
};

/** A role sees the entries of the pages that are open to it. */
const menuRow = (menu: MenuItem, open: ReadonlySet<string>): RightsRow => ({
  menu_management_id: menu._id,
  displayname: menu.menu_display_name,
  is_enabled: true,
  children: menu.submenu.map((entry) => ({
    submenu_id: entry.submenu_id,
    displayname: entry.submenu_display_name,
    is_enabled: open.has(entry.submenu_page.page_name),
  })),
});

/** Stores each role's default rights on the pages and menus. */
export async function registerRights(
  work: Work,
  roles: readonly LookupRef[],
  pages: readonly Page[],
  menus: readonly MenuItem[],
): Promise<void> {
  const store = (core: CoreOf<RoleRights>, rowsOf: (role: string) => RightsRow[]) =>
    storeDeclared(work, core, {
      // Records are matched by the role's name, so a record without `user_role` would throw here.
      keyOf: (record) => record.user_role!.lookup_name,
      records: roles.map((role) => ({ user_role: role, role_rights: rowsOf(role.lookup_name), is_enabled: true })),
      withCopies: true,
    });
  await store(roleRightsByPage, (role) => pages.map((page) => rightsRow(page, role)));
  await store(menuSettingsByRole, (role) => {
    // Any right opens a page, not just VIEW. Entries whose page isn't among `pages` stay off.
    const open = new Set(pages.filter(({ access }) => firstRights(role, access).size).map(({ page }) => page));
    return menus.map((menu) => menuRow(menu, open));
  });
  // The rights by menu are read from the other two.
  await store(roleRights, () => []);
}
