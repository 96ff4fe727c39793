import { joinedEntries, type MenuRights, type MenuRule, menuRules, menusOfType, visibleEntries } from './menu-rules.ts';
import type { MenuItem, MenuTranslationEntry, SubmenuItem } from './menu.ts';

type Numbered = Partial<Pick<SubmenuItem, 'submenu_id'>>;

/** One more than the last entry's id, past those in use: the roles' menu settings know entries by it. */
export function nextSubmenuId(entries: readonly Numbered[]): number {
  let id = (entries.at(-1)?.submenu_id ?? 0) + 1;
  while (entries.some(({ submenu_id }) => submenu_id === id)) id++;
  return id;
}

/** All other entries, except the entry's direct children. */
export const possibleParents = (entries: readonly SubmenuItem[], id: number | null | undefined): SubmenuItem[] =>
  entries.filter(({ submenu_id, parent_submenu_id }) => submenu_id !== id && (!id || parent_submenu_id !== id));

type Translation = Partial<MenuTranslationEntry>;

export const translates = (entry: Translation, submenuPageId = 0, dropdownPageId = 0): boolean =>
  Number(entry.submenu_page_id ?? 0) === submenuPageId && Number(entry.dropdown_menu_id ?? 0) === dropdownPageId;

/** Whether both are for one target and language. The menu itself is known by its caption at the time. */
export const isSameTranslation = (a: Translation, b: Translation): boolean =>
  a.language?.language_id === b.language?.language_id &&
  translates(a, Number(b.submenu_page_id ?? 0), Number(b.dropdown_menu_id ?? 0)) &&
  (!!a.submenu_page_id || a.main_menu === b.main_menu);

/** Whether some entry opens the page, on the web and on phones alike. `menus` are in the order of their file. */
export function leadsTo(menus: readonly MenuItem[], pageName: string, isGranted: MenuRights['entry']): boolean {
  const rights: MenuRights = { path: () => true, entry: isGranted };
  const shown = (type: 'HEADER' | 'FOOTER' | 'DRAWER', rule: MenuRule) =>
    menusOfType(menus, type).map((menu) => ({ menu, entries: visibleEntries(menu, rule, rights) }));
  const opens = (entries: readonly SubmenuItem[]) =>
    entries.some(
      (entry) => entry.submenu_page.page_name === pageName && !entry.parent_submenu_id && !entry.is_url_override,
    );
  const inDrawer = (rule: MenuRule) => opens(shown('DRAWER', rule).flatMap(({ entries }) => entries));
  const inJoined = (type: 'HEADER' | 'FOOTER', rule: MenuRule, place?: 0 | -1) =>
    opens(joinedEntries(shown(type, rule), type, place).map(({ entry }) => entry));
  const onWeb = inDrawer(menuRules.web) || inJoined('HEADER', menuRules.profile);
  const onPhones =
    inDrawer(menuRules.phone) || inJoined('HEADER', menuRules.profile, -1) || inJoined('FOOTER', menuRules.footer);
  return onWeb && onPhones;
}

/** Equal sequences keep their order. */
export const inSequence = <T extends { display_sequence: string }>(entries: readonly T[]): T[] =>
  entries.toSorted((a, b) => Number(a.display_sequence) - Number(b.display_sequence));
