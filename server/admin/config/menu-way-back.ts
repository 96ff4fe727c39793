/*
 * Plays a menu change through in memory before it is stored, and compares what each affected
 * enterprise would see before and after. For every such enterprise it builds both sets of menus,
 * works out the rights of the roles concerned and asks leadsTo whether MENU_MANAGER can still be
 * reached. The lock taken at the start lasts until the transaction ends, so the check has to run
 * in the same transaction as the write and ahead of it.
 */
import { inSequence, leadsTo } from '../../../domain/admin/config/menu-editing.ts';
import { menuItem, type MenuItem, NO_WAY_BACK } from '../../../domain/admin/config/menu.ts';
import { menuSettingsOf } from '../../../domain/admin/users/rights-matrix.ts';
import { menuSettingsByRole } from '../../../domain/admin/users/role-rights.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { ruleBroken } from '../../engine/http/refusal.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import { sharedWithDisabled } from '../../engine/records/shared-records.ts';
import { asSeenBy } from '../../engine/records/shared-settings.ts';
import { isPlatform, membershipIn } from '../../engine/session/caller.ts';
import { governing } from '../../engine/session/role-rights-source.ts';
import type { Work } from '../../engine/work.ts';

type Stored = MenuItem & { enterprises?: { enterprise: EnterpriseRef }[] };

const ADMINISTRATOR = { role: 'ENTERPRISE_ADMIN', userTypes: [] };

/** The platform's changes also reach those who have arranged their own menus around its entries. */
const affectedBy = (enterpriseId: number, menus: readonly Stored[]): Set<number> =>
  new Set(
    enterpriseId
      ? [enterpriseId]
      : [0, ...menus.flatMap((menu) => [menu, ...(menu.enterprises ?? [])].map(enterpriseIdOf))],
  );

/**
 * Refuses an enterprise's changes to a menu, or its removal when there are none, if the caller or the administrators
 * would then find no entry for the menu editor.
 */
export async function keepWayBack(
  work: Work,
  changedIn: number,
  id: number,
  changes?: Partial<MenuItem>,
): Promise<void> {
  // Two changes at once could each remove the entry that the other one counts on.
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [menuItem.path]);
  // A change by the platform, id 0, needs the menus of all owners, because affectedBy gathers the
  // enterprises from them.
  const owners = changedIn ? { path: 'enterprise.enterprise_id', is: [0, changedIn] } : undefined;
  const stored: Stored[] = await work.records.find(menuItem, owners);
  for (const enterpriseId of affectedBy(changedIn, stored)) {
    const seen = (menu: Stored) => asSeenBy(menuItem, menu, { enterprise_id: enterpriseId } as EnterpriseRef);
    // An enterprise's own change lies on top of what it sees. A platform change goes into the
    // stored menu first and is then seen through the enterprise's settings.
    const changed = (menu: Stored) =>
      enterpriseId === changedIn ? { ...seen(menu), ...changes } : seen({ ...menu, ...changes });
    const menus = stored.filter((menu) => [0, enterpriseId].includes(enterpriseIdOf(menu)));
    const before = menus.map(seen);
    // Without changes the menu is being removed and drops out of the list.
    const after = menus.flatMap((menu) => (menu._id !== id ? seen(menu) : changes ? changed(menu) : []));
    // An id that is not stored yet belongs to a new menu, which can itself bring the way back.
    if (changes && !stored.some(({ _id }) => _id === id)) after.push({ ...changes, _id: id } as MenuItem);

    const settings = await sharedWithDisabled(work.records, menuSettingsByRole, enterpriseId);
    // A platform caller's own role is tested only for enterprise 0; when such a caller changes the
    // menus of enterprise 5, only its administrators are tested.
    const isCallers = enterpriseId === (isPlatform(work.caller) ? 0 : changedIn);
    for (const { role, userTypes } of [
      ADMINISTRATOR,
      ...(isCallers ? [membershipIn(work.caller, enterpriseId)] : []),
    ]) {
      const rights = governing(settings, role, userTypes).map(({ role_rights }) => menuSettingsOf(role_rights));
      // One governing right that does not say false is enough, and an entry it does not mention
      // counts as granted. With no governing rights at all, nothing is granted.
      const isGranted = (menu: number, entry: number) =>
        rights.some((one) => one[menu]?.[entry]?.['enabled'] !== false);
      const hasWay = (all: readonly MenuItem[]) => leadsTo(inSequence(all), 'MENU_MANAGER', isGranted);
      // Only a change that takes the way away is refused; where there was none before, changes
      // still go through.
      if (hasWay(before) && !hasWay(after)) throw ruleBroken(NO_WAY_BACK, 'No menu would lead to the menu editor');
    }
  }
}
