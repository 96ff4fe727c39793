import type { DropdownMenuItem, MenuItem, SubmenuItem } from './menu.ts';

/** Splits a URL's path: segment 0 is empty, 1 names the module, 2 the page. */
export const stepsOf = (address: string): string[] => address.split(/[?#]/)[0]!.split('/');

export interface MenuMatch {
  readonly menu: MenuItem;
  readonly entry: SubmenuItem;
  /** The drop-down entry that the address belongs to. */
  readonly item?: DropdownMenuItem;
}

export interface MatchRule {
  /** Only entries that are offered on the device. */
  readonly device?: 'is_web_enabled' | 'is_mobile_enabled';
  /** Pages below "facilitiesui" are told apart by their fourth step. */
  readonly facilities?: true;
  /** A conversation, and the phone's list of them, belong to the entry of their module. */
  readonly conversations?: true;
  /** Entries with drop-down entries match through these. */
  readonly dropdowns?: true;
}

/** The matching rules of each menu. */
export const matchRules = {
  plain: {},
  sidebar: { facilities: true },
  phoneWindow: { dropdowns: true },
  webTitle: { device: 'is_web_enabled', facilities: true, conversations: true },
  phoneTitle: { device: 'is_mobile_enabled', facilities: true, conversations: true },
} satisfies Record<string, MatchRule>;

const CHAT_PAGES = new Set<string | undefined>(['chatdetails', 'chatsummary']);
/** Its entry stands for all pages of the media library that have none of their own. */
const MEDIA_HOME = '/digitalassets/home';

function leadsTo(entry: SubmenuItem, route: readonly string[], rule: MatchRule): boolean {
  const path = stepsOf(entry.navigation_path);
  // An entry about one record is told from the record's own pages by what follows the id, if anything does.
  const ofRecord = path[3] !== ':id' ? 3 : path[4] ? 4 : 2;
  const key = entry.parent_submenu_id ? ofRecord : rule.facilities && route[2] === 'facilitiesui' ? 3 : 2;
  const samePage = path[key] === route[key] || (rule.conversations === true && CHAT_PAGES.has(route[2]));
  return path[1] === route[1] && samePage && (route.at(-1) !== 'list' || path.at(-2) === route.at(-2));
}

/** When several entries match, the one that shares most segments with the URL wins. */
const nearness = ({ navigation_path }: SubmenuItem, route: readonly string[]) =>
  stepsOf(navigation_path).filter((step) => step && route.includes(step)).length;

/** The entry that an address belongs to, so that a page knows its menu however it was reached. */
export function matchRoute(
  menus: readonly MenuItem[],
  address: string,
  rule: MatchRule = matchRules.plain,
): MenuMatch | undefined {
  const route = stepsOf(address);
  const matches = menus.flatMap((menu) =>
    menu.submenu.flatMap((entry): MenuMatch[] => {
      if (rule.device && !entry[rule.device]) return [];
      if (!rule.dropdowns || !entry.dropdown_menu?.length) return leadsTo(entry, route, rule) ? [{ menu, entry }] : [];
      const item = entry.dropdown_menu.find(({ navigation_path }) => {
        const path = stepsOf(navigation_path);
        return !!path[5] && path[4] === route[4];
      });
      return item ? [{ menu, entry, item }] : [];
    }),
  );
  if (!matches.length && route[1] === stepsOf(MEDIA_HOME)[1] && address !== MEDIA_HOME)
    return matchRoute(menus, MEDIA_HOME, rule);
  const nearest = Math.max(...matches.map(({ entry }) => nearness(entry, route)));
  return matches.find(({ entry }) => nearness(entry, route) === nearest);
}

/** The entry that opens the first of these pages, for addresses below a page which resemble no entry. */
export function matchPage(
  menus: readonly MenuItem[],
  pages: readonly (string | undefined)[],
  { device }: MatchRule,
): MenuMatch | undefined {
  for (const page of pages)
    for (const menu of menus)
      for (const entry of menu.submenu)
        if (entry.submenu_page.page_name === page && (!device || entry[device])) return { menu, entry };
  return undefined;
}
