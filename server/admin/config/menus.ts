import { menuItem } from '../../../domain/admin/config/menu.ts';
import { setRoutes } from '../../engine/pages/register-menus.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(menuItem, {
  scope: 'shared',
  sort: 'display_sequence$1',
  beforeWrite(draft, work, before) {
    if (before) delete draft.menu_name;
    if (draft.submenu) setRoutes(draft.submenu, work.server.areas.all('page'));
  },
});
