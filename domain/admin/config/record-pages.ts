import type { MenuItem, SubmenuItem } from './menu.ts';

type Id = string | number;

const PLACEHOLDER = 'id';
/** Other ways to write it, as in ":id"; with letters beside it, it is part of a word. */
const OTHERWISE = /[:{]?(?<![a-z])id(?![a-z])\}?/i;

/** The address that a menu entry about one record has for the record. */
export function recordPath(navigationPath: string, recordId: number): string {
  const steps = navigationPath.split('/');
  const place = steps.indexOf(PLACEHOLDER);
  return place < 0
    ? navigationPath.replace(OTHERWISE, String(recordId))
    : steps.with(place, String(recordId)).join('/');
}

/** Ids come as numbers from records and as texts from addresses; an empty one is none. */
export const isSameEntry = (a: Id | undefined, b: Id | undefined): boolean =>
  a !== undefined && a !== '' && String(a) === String(b);

/**
 * The menu entry that a page belongs to: the one it was opened from, or else the first that leads to it. Links carry
 * their entry on to other pages, whose records are not that entry's.
 */
export function entryOfPage(
  menus: readonly MenuItem[],
  menuId: Id,
  submenuId: Id,
  pageName: string,
): { readonly menu: MenuItem; readonly entry: SubmenuItem } | undefined {
  const all = menus
    .flatMap((menu) => menu.submenu.map((entry) => ({ menu, entry })))
    .filter(({ entry }) => entry.submenu_page.page_name === pageName);
  return (
    all.find(({ menu, entry }) => isSameEntry(menu._id, menuId) && isSameEntry(entry.submenu_id, submenuId)) ?? all[0]
  );
}
