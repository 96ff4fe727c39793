import { objectTypesEnum } from '../../constants/object-types.ts';
import { menuSettingFieldsEnum, responsibilityLevelsEnum } from '../../constants/rights.ts';
import { profileMenuPagesEnum } from '../../constants/vocabulary.ts';
import type { MenuMatch } from './menu-routes.ts';
import type { MenuItem, SubmenuItem } from './menu.ts';

/** What the signed-in role is granted: a responsibility path with the page it leads to, and an entry of a menu. */
export interface MenuRights {
  path(path: string, pageName: string): boolean;
  entry(menuId: number, submenuId: number): boolean;
}

export interface MenuRule {
  /** The switch that an entry needs to be offered on the device. */
  readonly device?: 'is_web_enabled' | 'is_mobile_enabled';
  /** Stands for the menu in the path, whatever the menu is called. */
  readonly menu?: string;
  /** Keys that are looked up under another one. */
  readonly menuKeys?: Readonly<Record<string, string>>;
  readonly pageKeys?: Readonly<Record<string, string>>;
  /** Paths lead from all menus straight to the page. */
  readonly withoutMenu?: true;
  /** Pages that need no right. */
  readonly open?: readonly string[];
  /** By display sequence instead of the menu's own order. */
  readonly sorted?: true;
}

const { MENUS, SUBMENUS } = responsibilityLevelsEnum;
const { ENABLED } = menuSettingFieldsEnum;

/** The visibility rules of each place that shows entries. */
export const menuRules = {
  web: { device: 'is_web_enabled' },
  phone: { device: 'is_mobile_enabled' },
  phoneBar: { device: 'is_mobile_enabled', menuKeys: { myaccount: 'profilemenu' } },
  profile: { menu: objectTypesEnum.PROFILE_MENU, open: [profileMenuPagesEnum.LOGIN], sorted: true },
  footer: {
    device: 'is_mobile_enabled',
    withoutMenu: true,
    pageKeys: { myaccount: 'profilemenu', lumora: 'selvano', stars: 'selvano', tournamentevents: 'selvano' },
    sorted: true,
  },
} satisfies Record<string, MenuRule>;

/** The key of a menu or page in responsibility paths and URLs. */
export const rightsKey = (name: string): string => name.toLowerCase().replaceAll('_', '');

const keyOf = (name: string, others: Readonly<Record<string, string>> = {}) => {
  const key = rightsKey(name);
  return Object.hasOwn(others, key) ? others[key]! : key;
};

export function responsibilityPath(menuName: string, pageName: string, rule: MenuRule = {}): string {
  const page = keyOf(pageName, rule.pageKeys);
  if (rule.withoutMenu) return [MENUS, page, ENABLED].join('.');
  return [MENUS, rule.menu ?? keyOf(menuName, rule.menuKeys), SUBMENUS, page, ENABLED].join('.');
}

/** The entries of a menu that the person sees, each with the drop-down entries that are left to it. */
export function visibleEntries(menu: MenuItem, rule: MenuRule, rights: MenuRights): SubmenuItem[] {
  const isOn = (entry: { is_web_enabled: boolean; is_mobile_enabled: boolean }) =>
    !rule.device || entry[rule.device] === true;
  const mayOpen = (pageName: string) => rights.path(responsibilityPath(menu.menu_name, pageName, rule), pageName);
  const shown = menu.submenu
    .filter(({ submenu_page: { page_name } }) => rule.open?.includes(page_name) || mayOpen(page_name))
    .filter((entry) => isOn(entry) && rights.entry(menu._id, entry.submenu_id))
    .map((entry) => ({
      ...entry,
      dropdown_menu: (entry.dropdown_menu ?? []).filter(
        (item) => isOn(item) && mayOpen(item.dropdown_menu_name.page_name),
      ),
    }));
  return rule.sorted
    ? shown.sort((a, b) => Number.parseInt(a.display_sequence) - Number.parseInt(b.display_sequence))
    : shown;
}

const isInUse = ({ is_show, is_enabled }: MenuItem) => is_show && is_enabled !== false;

/** The menus of a type that are in use, in the order of the file. */
export const menusOfType = (menus: readonly MenuItem[], type: 'HEADER' | 'FOOTER' | 'DRAWER'): MenuItem[] =>
  menus.filter((menu) => isInUse(menu) && menu.menu_type.some((one) => one.lookup_name === type));

/** A menu with the entries that the person sees. */
export interface ShownMenu {
  readonly menu: MenuItem;
  readonly entries: readonly SubmenuItem[];
}

/** The entry of the login page that closes the account instead of signing out. */
export const isDeactivation = ({ submenu_page, submenu_display_name }: SubmenuItem): boolean =>
  submenu_page.page_name === profileMenuPagesEnum.LOGIN && submenu_display_name === 'Deactivate';

const isSignOut = (entry: SubmenuItem) =>
  entry.submenu_page.page_name === profileMenuPagesEnum.LOGIN && !isDeactivation(entry);

/**
 * Account menus without a sign-out, and single tabs, only add to the others. What rights hide counts, too: else the
 * entries of another menu would take its place.
 */
const isWhole = {
  HEADER: ({ menu }: ShownMenu) => menu.submenu.some(isSignOut),
  FOOTER: ({ menu, entries }: ShownMenu) =>
    entries.length > 0 && menu.submenu.filter((entry) => entry.is_mobile_enabled).length > 1,
};

/** The account menu or the tabs: one whole menu, the first or the last, and what others add to it. */
export function joinedEntries(shown: readonly ShownMenu[], type: 'HEADER' | 'FOOTER', place: 0 | -1 = 0): MenuMatch[] {
  const whole = shown.filter(isWhole[type]).at(place);
  const joined = shown
    .filter((one) => one === whole || !isWhole[type](one))
    .flatMap(({ menu, entries }) => entries.map((entry) => ({ menu, entry })));
  const nameOf = ({ entry }: MenuMatch) => `${entry.submenu_page.page_id} ${entry.submenu_display_name}`;
  return joined.filter((one, i) => joined.findIndex((other) => nameOf(other) === nameOf(one)) === i);
}

/** What some device shows of the menus, and rights by menu are therefore about. */
export const menusInUse = (menus: readonly MenuItem[]): MenuItem[] =>
  menus.filter(isInUse).map((menu) => ({
    ...menu,
    submenu: menu.submenu.filter(({ is_web_enabled, is_mobile_enabled }) => is_web_enabled || is_mobile_enabled),
  }));

/** The address of an entry that leads out of the app, or nothing for one of the app's own pages. */
export function externalUrl(path: string): string | undefined {
  if (!/http|www/.test(path)) return undefined;
  return /^(https?:\/)?\//.test(path) ? path : `https://${path}`;
}
