import type { PageKind } from '../../constants/pages.ts';
import type { MenuItem } from '../config/menu.ts';
import type { RightsChildRow, RightsField, RightsRow } from './role-rights.ts';
import type { MenuSettingsByRoleJson, RoleRightsByPageJson } from './page-rights.ts';

/** The published form of a page rights matrix. */
export const pageRightsOf = (rows: readonly RightsRow[]): RoleRightsByPageJson =>
  Object.fromEntries(
    rows.map((row) => [
      row.page_name!,
      {
        enabled: row.is_enabled,
        page_settings: Object.fromEntries(
          row.children.map((child) => [
            child.setting!,
            {
              setting_fields: Object.fromEntries(
                (child.setting_fields ?? []).map((entry) => [entry.field, entry.is_enabled]),
              ),
            },
          ]),
        ),
      },
    ]),
  );

/** The published form of a menu settings matrix. */
export const menuSettingsOf = (rows: readonly RightsRow[]): MenuSettingsByRoleJson =>
  Object.fromEntries(
    rows.map((row) => [
      row.menu_management_id!,
      Object.fromEntries(
        row.children.map((child) => [child.submenu_id!, { enabled: row.is_enabled && child.is_enabled }]),
      ),
    ]),
  );

export const ACTIONS = 'actions';
export const CACHE = 'cache_settings';

/** A page as the matrices need it. */
export interface MatrixPage {
  readonly module: { readonly page_id: number; readonly page_name: string };
  readonly page_display_name: string;
  readonly actions: readonly string[];
}
export type MatrixMenu = Pick<MenuItem, '_id' | 'menu_display_name' | 'submenu'>;

const cleared = (fields: readonly string[]): RightsField[] => fields.map((field) => ({ field, is_enabled: false }));

/** A row for each page, with nothing granted. */
export const pageMatrix = (pages: readonly MatrixPage[]): RightsRow[] =>
  pages.map(({ module, page_display_name, actions }) => ({
    page_id: module.page_id,
    page_name: module.page_name,
    displayname: page_display_name,
    is_enabled: false,
    children: [
      { setting: ACTIONS, displayname: ACTIONS, is_enabled: false, setting_fields: cleared(actions) },
      { setting: CACHE, displayname: CACHE, is_enabled: false, setting_fields: cleared(['is_enabled']) },
    ],
  }));

/** A row for each menu, with nothing hidden: an entry also needs its page to be open. */
export const menuMatrix = (menus: readonly MatrixMenu[]): RightsRow[] =>
  menus.map((menu) => ({
    menu_management_id: menu._id,
    displayname: menu.menu_display_name,
    is_enabled: true,
    children: menu.submenu.map((entry) => ({
      submenu_id: entry.submenu_id,
      page_name: entry.submenu_page.page_name,
      displayname: entry.submenu_display_name,
      is_enabled: true,
    })),
  }));

/** Entries whose records have their rights on another page, which no entry opens. */
const GOVERNED_BY: Readonly<Record<string, PageKind>> = {
  POLLS: 'POLL',
  CLIENT_BILLS_AND_PAYMENTS: 'WORK_CLIENT_BILLS_AND_PAYMENTS',
};
/** The page whose actions an entry has. */
const governing = (page: string): string => GOVERNED_BY[page] ?? page;
/** The pages that are opened and closed by an entry. */
export const pagesBehind = (page: string): string[] => [...new Set([page, governing(page)])];

/** Pages without an entry, and the ones that they belong to: who doesn't see these has no right on them either. */
export const BELONGS_TO: Readonly<Record<string, PageKind>> = {
  FINANCE_SETTINGS: 'GL_ACCOUNT_CLASSES',
  SURVEY: 'SURVEYS',
  TOURNAMENT_EVENT_STATS: 'TOURNAMENT_EVENTS',
  USER_PROFILES: 'USERS',
  WORK_PROJECT: 'WORK_PROJECTS',
};
export const pagesBelongingTo = (page: string): string[] =>
  Object.keys(BELONGS_TO).filter((one) => BELONGS_TO[one] === page);

/** Menus with their pages' actions, and nothing granted. A page that has several entries has its actions at the first. */
export function menuAndActionMatrix(menus: readonly MatrixMenu[], pages: readonly MatrixPage[]): RightsRow[] {
  const unlisted = new Map(pages.map(({ module, actions }) => [module.page_name, actions]));
  return menuMatrix(menus).map((row) => ({
    ...row,
    is_enabled: false,
    children: row.children.map((child) => {
      const page = governing(child.page_name!);
      const actions = cleared(unlisted.get(page) ?? []);
      unlisted.delete(page);
      return { ...child, is_enabled: false, actions };
    }),
  }));
}

/** Flags by key: "POST", "POST/actions", "POST/actions/edit" for a page; "12" and "12/3" for a menu and its entry. */
export type FlagIndex = ReadonlyMap<string, boolean>;

export const rowKey = (row: RightsRow): string => String(row.page_name ?? row.menu_management_id);
export const childKey = (row: RightsRow, child: RightsChildRow): string =>
  `${rowKey(row)}/${child.setting ?? child.submenu_id}`;
export const actionKey = (page: string, field: string): string => `${page}/${ACTIONS}/${field}`;
export const fieldKey = (row: RightsRow, child: RightsChildRow, { field }: RightsField): string =>
  child.actions ? actionKey(governing(child.page_name!), field) : `${childKey(row, child)}/${field}`;
export const fieldsIn = (child: RightsChildRow): RightsField[] => child.actions ?? child.setting_fields ?? [];

export function indexOf(rows: readonly RightsRow[]): Map<string, boolean> {
  const index = new Map<string, boolean>();
  for (const row of rows) {
    index.set(rowKey(row), row.is_enabled === true);
    for (const child of row.children) {
      index.set(childKey(row, child), child.is_enabled === true);
      for (const field of fieldsIn(child)) index.set(fieldKey(row, child, field), field.is_enabled === true);
    }
  }
  return index;
}

/** The matrix with the flags of the indexes, a later one winning. Keys that the matrix lacks are ignored. */
export function laidOver(rows: readonly RightsRow[], ...indexes: readonly FlagIndex[]): RightsRow[] {
  const laid = <Entry extends { is_enabled: boolean }>(entry: Entry, key: string): Entry => ({
    ...entry,
    is_enabled: indexes.findLast((index) => index.has(key))?.get(key) ?? entry.is_enabled,
  });
  return rows.map((row) => ({
    ...laid(row, rowKey(row)),
    children: row.children.map((child) => {
      const fields = fieldsIn(child).map((field) => laid(field, fieldKey(row, child, field)));
      return {
        ...laid(child, childKey(row, child)),
        ...(child.actions && { actions: fields }),
        ...(child.setting_fields && { setting_fields: fields }),
      };
    }),
  }));
}

/** The matrix without the flags that the other one doesn't set. */
export function grantedByBoth(rows: readonly RightsRow[], others: readonly RightsRow[]): RightsRow[] {
  const granted = indexOf(others);
  return laidOver(rows, new Map([...indexOf(rows)].map(([key, isOn]) => [key, isOn && granted.get(key) === true])));
}

/** Clears all flags below a cleared one. */
export const withoutOrphans = (rows: readonly RightsRow[]): RightsRow[] =>
  rows.map((row) => ({
    ...row,
    children: row.children.map((child) =>
      row.is_enabled && child.is_enabled
        ? child
        : {
            ...child,
            is_enabled: false,
            ...(child.setting_fields && { setting_fields: cleared(child.setting_fields.map(({ field }) => field)) }),
          },
    ),
  }));

/** The keys of the open pages and of the granted actions. */
export function grantedKeys(rights: RoleRightsByPageJson): Set<string> {
  return new Set(
    Object.entries(rights).flatMap(([page, { enabled, page_settings }]) => {
      const actions = Object.entries(page_settings?.[ACTIONS]?.setting_fields ?? {}).filter(([, on]) => on);
      return [...(enabled || actions.length ? [page] : []), ...actions.map(([field]) => actionKey(page, field))];
    }),
  );
}
