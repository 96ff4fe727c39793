import { isDeepStrictEqual } from 'node:util';
import { translationsOf } from '../../../domain/admin/config/languages.ts';
import { menuItem, type MenuItem, type SubmenuItem } from '../../../domain/admin/config/menu.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { lastDeclared, storeDeclared } from '../declared/declared-records.ts';
import type { Work } from '../work.ts';
import { applicationPage, type Menu, type Page } from './page.ts';

type StoredMenu = MenuItem & { enterprises?: { submenu?: SubmenuItem[] }[] };

/** The platform's entries of a menu, then those of each enterprise that has arranged its own. */
const entryLists = (menu: StoredMenu) => [menu.submenu, ...(menu.enterprises ?? []).map((own) => own.submenu ?? [])];

/** Every entry opens the route of its page, or the address that an administrator typed for it. */
export function setRoutes(submenu: SubmenuItem[], pages: readonly Page[]): void {
  const routeOf = (name: string) => pages.find(({ page }) => page === name)?.route ?? '';
  for (const entry of submenu) {
    entry.navigation_path =
      entry.is_url_override && entry.submenu_static_routing_url
        ? entry.submenu_static_routing_url
        : routeOf(entry.submenu_page.page_name);
    for (const item of entry.dropdown_menu ?? []) item.navigation_path = routeOf(item.dropdown_menu_name.page_name);
  }
}

/** Entries keep the ids that they are stored with, because the roles' menu settings refer to them. */
function entriesOf(key: string, pages: readonly Page[], earlier: readonly SubmenuItem[]): SubmenuItem[] {
  let lastId = Math.max(0, ...earlier.map((entry) => entry.submenu_id));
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

/** Routes belong to the code, so they also change in entries that administrators added or edited. */
async function updateRoutes(work: Work, pages: readonly Page[]): Promise<void> {
  for (const stored of await work.records.find(menuItem)) {
    const menu: StoredMenu = structuredClone(stored);
    for (const entries of entryLists(menu)) setRoutes(entries, pages);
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
    const earlier = [last.find(isThis)?.submenu ?? [], ...stored.filter(isThis).flatMap(entryLists)].flat();
    return {
      menu_name: menu.key,
      menu_display_name: menu.names.en,
      display_sequence: String(menu.order),
      menu_type: menu.types.map(menuType),
      is_show: true,
      icon: { icon_name: menu.icon, icon_display_name: menu.icon },
      menu_settings: {},
      language_translations: translationsOf(menu.names, 'display_name').map((entry) => ({
        ...entry,
        main_menu: menu.names.en,
      })),
      submenu: entriesOf(menu.key, pages, earlier),
      is_enabled: true,
    };
  });
  // A menu of an earlier version loses its entries, which have moved to other menus.
  const retired = stored
    .filter((menu) => !menu.created_by && !menus.some(({ key }) => key === menu.menu_name))
    .map(({ menu_name }) => ({ menu_name, submenu: [] }));
  await storeDeclared(work, menuItem, { keyOf: (menu) => menu.menu_name!, records: [...declared, ...retired] });
  await updateRoutes(work, pages);
  return platformMenus();
}
