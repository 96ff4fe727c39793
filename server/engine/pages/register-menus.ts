import { isDeepStrictEqual } from 'node:util';
import { translationsOf } from '../../../domain/admin/config/languages.ts';
import { moduleSettings, type ModuleSettings } from '../../../domain/admin/config/module-settings.ts';
import { MENU_SWITCHES, menuItem, type MenuItem, type SubmenuItem } from '../../../domain/admin/config/menu.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { lastDeclared, storeDeclared } from '../declared/declared-records.ts';
import type { Work } from '../work.ts';
import { applicationPage, type Menu, type Page } from './page.ts';

export type StoredMenu = MenuItem & { enterprises?: { submenu?: SubmenuItem[] }[] };

/** The platform's entries of a menu, then those of each enterprise that has arranged its own. */
export const entryLists = (menu: StoredMenu) => [
  menu.submenu,
  ...(menu.enterprises ?? []).map((own) => own.submenu ?? []),
];

/** The route of every page, by the page's id. */
export type Routes = ReadonlyMap<number, string | undefined>;

export const routesOf = (pages: readonly ModuleSettings[]): Routes =>
  new Map(pages.map(({ _id, page_routing }) => [_id, page_routing]));

/** Every entry opens the route of its page, or the address that an administrator typed for it. */
export function setRoutes(submenu: SubmenuItem[], routes: Routes): void {
  for (const entry of submenu) {
    entry.navigation_path =
      (entry.is_url_override && entry.submenu_static_routing_url) || (routes.get(entry.submenu_page.page_id) ?? '');
    for (const item of entry.dropdown_menu ?? [])
      item.navigation_path = routes.get(item.dropdown_menu_name.page_id) ?? '';
  }
}

/** Entries keep the ids that they are stored with, because the roles' menu settings refer to them. */
function entriesOf(
  key: string,
  pages: readonly Page[],
  declared: readonly SubmenuItem[],
  stored: readonly SubmenuItem[],
): SubmenuItem[] {
  // Enterprises number their own entries independently, so one id may stand for several pages.
  const isShared = ({ submenu_id, submenu_page }: SubmenuItem) =>
    stored.some((other) => other.submenu_id === submenu_id && other.submenu_page.page_id !== submenu_page.page_id);
  const earlier = [...declared, ...stored.filter((entry) => !isShared(entry))];
  let lastId = Math.max(0, ...[...declared, ...stored].map((entry) => entry.submenu_id));
  const claimed = new Set<number>();
  const placed = pages
    .flatMap((page) => page.places.filter((place) => place.menu === key).map((place) => ({ page, place })))
    .sort((a, b) => a.place.order - b.place.order)
    .map(({ page, place }) => {
      const known = earlier.find((one) => one.submenu_page.page_name === page.page && !claimed.has(one.submenu_id));
      const id = known?.submenu_id ?? ++lastId;
      claimed.add(id);
      return { page, place, id };
    });
  return placed.map(({ page, place, id }) => ({
    submenu_id: id,
    submenu_name: page.names.en,
    submenu_page: applicationPage(page),
    submenu_display_name: place.caption ?? page.names.en,
    display_sequence: String(place.order),
    icon_name: place.icon,
    icon_display_name: place.icon,
    is_mobile_enabled: place.phone ?? true,
    is_web_enabled: place.web ?? true,
    default_view: place.view ?? '',
    navigation_path: page.route ?? '',
    parent_submenu_id: placed.find((other) => other.page.page === place.below)?.id ?? '',
    dropdown_menu: [],
  }));
}

/** Routes belong to the pages, so they also change in entries that administrators added or edited. */
export async function updateRoutes(work: Work): Promise<void> {
  const routes = routesOf(await work.records.find(moduleSettings));
  for (const stored of await work.records.find(menuItem)) {
    const menu: StoredMenu = structuredClone(stored);
    for (const entries of entryLists(menu)) setRoutes(entries, routes);
    if (!isDeepStrictEqual(menu, stored)) await work.records.update(menuItem, menu._id, menu);
  }
}

/** Stores the declared menus with the entries that pages ask for, and returns the platform's menus. */
export async function registerMenus(
  work: Work,
  menus: readonly Menu[],
  pages: readonly Page[],
  menuType: (name: string) => LookupRef,
): Promise<MenuItem[]> {
  const platformMenus = () => work.records.find(menuItem, { path: 'enterprise.enterprise_id', is: 0 });
  const stored = await platformMenus();
  const last = await lastDeclared(work, menuItem);
  const declared = menus.map((menu): Partial<MenuItem> => {
    const isThis = (one: Partial<MenuItem>) => one.menu_name === menu.key;
    // Entries that administrators removed keep their ids too, or they would come back as new ones.
    const submenu = entriesOf(
      menu.key,
      pages,
      last.find(isThis)?.submenu ?? [],
      stored.filter(isThis).flatMap(entryLists).flat(),
    );
    return {
      menu_name: menu.key,
      menu_display_name: menu.names.en,
      menu_page: submenu[0]?.submenu_page,
      display_sequence: String(menu.order),
      menu_type: menu.types.map(menuType),
      is_show: true,
      icon: { icon_name: menu.icon, icon_display_name: menu.icon },
      menu_settings: Object.fromEntries(MENU_SWITCHES.map((name) => [name, false])),
      language_translations: translationsOf(menu.names, 'display_name').map((entry) => ({
        ...entry,
        display_name: String(entry['display_name']),
        main_menu: menu.names.en,
      })),
      submenu,
      is_enabled: true,
    };
  });
  // A menu of an earlier version loses its entries, which have moved to other menus.
  const retired = stored
    .filter((menu) => !menu.created_by && !menus.some(({ key }) => key === menu.menu_name))
    .map(({ menu_name }) => ({ menu_name, submenu: [] }));
  await storeDeclared(work, menuItem, { keyOf: (menu) => menu.menu_name!, records: [...declared, ...retired] });
  await updateRoutes(work);
  return platformMenus();
}
