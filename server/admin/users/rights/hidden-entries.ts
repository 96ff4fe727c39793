import { menuItem } from '../../../../domain/admin/config/menu.ts';
import { childKey, rowKey } from '../../../../domain/admin/users/rights-matrix.ts';
import { menuSettingsByRole } from '../../../../domain/admin/users/role-rights.ts';
import type { MenuKey } from '../../../../domain/constants/menus.ts';
import type { PageKind } from '../../../../domain/constants/pages.ts';
import type { EnterpriseRef } from '../../../../domain/records/references.ts';
import type { Work } from '../../../engine/work.ts';
import { lookupRef } from '../../config/lookup-ref.ts';
import { StoredRights } from './stored-rights.ts';

export interface HiddenEntries {
  readonly roles: readonly string[];
  readonly menus?: readonly MenuKey[];
  readonly pages?: readonly PageKind[];
}

/** What only schools have a use for. */
export const SCHOOL_PAGES: HiddenEntries = {
  roles: ['ENTERPRISE_ADMIN', 'ADMIN', 'ENTERPRISE_END_USER', 'ENTERPRISE_EXTERNAL_USER', 'GUEST_USER'],
  pages: ['SCHOOLS', 'SUBSCRIBE_ENTERPRISES', 'DIST_ALUMNI', 'RANKERS', 'TEACHERS'],
};

/**
 * Takes whole menus and single entries out of these roles' menus. The pages stay open to them, so an administrator can bring
 * the entries back.
 */
export async function hideEntries(
  work: Work,
  enterprise: EnterpriseRef,
  { roles, menus = [], pages = [] }: HiddenEntries,
): Promise<void> {
  const items = await work.records.find(menuItem);
  const hidden = new Set(
    items.filter((menu) => (menus as readonly string[]).includes(menu.menu_name)).map(({ _id }) => _id),
  );
  for (const role of roles) {
    const rights = new StoredRights(work, enterprise, await lookupRef(work, 'USER_ROLES', role));
    const flags = (await rights.matrix(menuSettingsByRole)).flatMap((row) =>
      hidden.has(row.menu_management_id!)
        ? [[rowKey(row), false] as const]
        : row.children
            .filter((entry) => (pages as readonly string[]).includes(entry.page_name!))
            .map((entry) => [childKey(row, entry), false] as const),
    );
    await rights.store(menuSettingsByRole, { role_rights: await rights.matrix(menuSettingsByRole, new Map(flags)) });
  }
}
