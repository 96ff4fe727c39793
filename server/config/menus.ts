import { menuItem, type MenuItem } from '../../domain/config/menu.ts';
import { collection } from '../engine/records/collection.ts';
import type { Work } from '../engine/work.ts';

/** Every entry opens the route of its page, or the address that an administrator typed for it. */
function workOutPaths(submenu: MenuItem['submenu'], work: Work): void {
  const routes = new Map(work.server.areas.all('page').map((page) => [page.page as string, page.route ?? '']));
  for (const entry of submenu) {
    entry.navigation_path =
      entry.is_url_override && entry.submenu_static_routing_url
        ? entry.submenu_static_routing_url
        : (routes.get(entry.submenu_page.page_name) ?? '');
    for (const item of entry.dropdown_menu ?? [])
      item.navigation_path = routes.get(item.dropdown_menu_name.page_name) ?? '';
  }
}

export default collection(menuItem, {
  scope: 'shared',
  sort: 'display_sequence$1',
  beforeWrite(draft, work, before) {
    if (before) delete draft.menu_name;
    if (draft.submenu) workOutPaths(draft.submenu, work);
  },
});
