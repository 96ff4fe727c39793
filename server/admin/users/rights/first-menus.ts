import { menuItem } from '../../../../domain/admin/config/menu.ts';
import type { MenuKey } from '../../../../domain/constants/menus.ts';
import type { PageKind } from '../../../../domain/constants/pages.ts';
import { childKey, rowKey } from '../../../../domain/admin/users/rights-matrix.ts';
import { menuSettingsByRole } from '../../../../domain/admin/users/role-rights.ts';
import { seed } from '../../../engine/seeds/seed.ts';
import { StoredRights } from './stored-rights.ts';

interface Unused {
  readonly enterprises: readonly number[];
  readonly roles: readonly string[];
  readonly menus: readonly MenuKey[];
  readonly pages?: readonly PageKind[];
}

/** A school's members keep no working hours, and a shipyard has no teams. */
const UNUSED: readonly Unused[] = [
  { enterprises: [1, 2, 4], roles: ['ENTERPRISE_END_USER'], menus: ['WORK'] },
  {
    enterprises: [3],
    roles: ['ENTERPRISE_ADMIN', 'ENTERPRISE_END_USER', 'ENTERPRISE_EXTERNAL_USER', 'GUEST_USER'],
    menus: ['SPORTS'],
    pages: ['SCHOOLS', 'PUBLIC_EVENTS', 'ANIMAL_SPOTLIGHT', 'LUMORA', 'VANTRO'],
  },
];

/** The pages stay open to these roles, so an administrator can bring the entries back. */
export default seed('menus that fit', 25, async ({ enterprise, lookup, work }) => {
  const menus = await work.records.find(menuItem);
  for (const { enterprises, roles, menus: keys, pages = [] } of UNUSED) {
    const hidden = new Set(
      menus.filter((menu) => (keys as readonly string[]).includes(menu.menu_name)).map(({ _id }) => _id),
    );
    for (const id of enterprises)
      for (const role of roles) {
        const rights = new StoredRights(work, enterprise(id), lookup('USER_ROLES', role));
        const flags = (await rights.matrix(menuSettingsByRole)).flatMap((row) =>
          hidden.has(row.menu_management_id!)
            ? [[rowKey(row), false] as const]
            : row.children
                .filter((entry) => (pages as readonly string[]).includes(entry.page_name!))
                .map((entry) => [childKey(row, entry), false] as const),
        );
        await rights.store(menuSettingsByRole, {
          role_rights: await rights.matrix(menuSettingsByRole, new Map(flags)),
        });
      }
  }
});
