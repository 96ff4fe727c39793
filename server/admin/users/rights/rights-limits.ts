import { givesAllTypes } from '../../../../domain/admin/users/managing-people.ts';
import {
  isKeeper,
  KEEPER_PAGES,
  KEEPER_RIGHTS,
  rightsRefusals,
} from '../../../../domain/admin/users/rights-keepers.ts';
import { grantedKeys, indexOf, laidOver, pageRightsOf } from '../../../../domain/admin/users/rights-matrix.ts';
import { menuSettingsByRole, type RightsRow, roleRightsByPage } from '../../../../domain/admin/users/role-rights.ts';
import { userProfile, type UserProfile } from '../../../../domain/admin/users/user-profile.ts';
import { ruleBroken } from '../../../engine/http/refusal.ts';
import { membershipIn } from '../../../engine/session/caller.ts';
import { enterpriseCeiling } from '../../../engine/session/role-rights-source.ts';
import type { Work } from '../../../engine/work.ts';
import { typeIdsOf } from '../user-type-history.ts';
import type { RightsChanges, StoredRights } from './stored-rights.ts';

type Standing = Pick<UserProfile, 'user_role' | 'user_types'>;

const keysOf = (rows: readonly RightsRow[] = []) => grantedKeys(pageRightsOf(rows));
const grantsMore = () => ruleBroken(rightsRefusals.GRANTS_MORE, 'Nobody grants a right without having it');
const locksOut = () => ruleBroken(rightsRefusals.LOCKS_OUT, 'The administrators would be locked out');

/** The keys of what the caller may give in an enterprise. Only the platform's highest role has no limit. */
export async function grantable(work: Work, enterpriseId: number): Promise<ReadonlySet<string> | undefined> {
  const ceiling = enterpriseId ? grantedKeys(await enterpriseCeiling(work.records)) : undefined;
  if (work.caller.role === 'SUPER_ADMIN') return ceiling;
  const held = grantedKeys(await work.server.rights.of(work.caller, enterpriseId));
  return new Set([...held].filter((key) => ceiling?.has(key) ?? true));
}

/** A role or a user type brings rights too. Beyond a member's, only those that the giver has, or who sets up enterprises. */
export async function checkGivenStanding(work: Work, enterpriseId: number, given: Standing, before?: Standing) {
  const { caller, server } = work;
  if (givesAllTypes(membershipIn(caller, enterpriseId).role)) return;
  const keysFor = async (one: Standing) =>
    grantedKeys(await server.rights.ofRole(enterpriseId, one.user_role.lookup_name, typeIdsOf(one)));
  const open = new Set([
    ...grantedKeys(await server.rights.of(caller, enterpriseId)),
    ...grantedKeys(await server.rights.ofRole(enterpriseId, 'ENTERPRISE_END_USER')),
    ...(before ? await keysFor(before) : []),
  ]);
  if ([...(await keysFor(given))].some((key) => !open.has(key))) throw grantsMore();
}

/** Whether the caller sees every page that the enterprise's highest administrators see: nobody has taken one away. */
export async function seesAll({ caller, server }: Work, enterpriseId: number): Promise<boolean> {
  if (givesAllTypes(membershipIn(caller, enterpriseId).role)) return true;
  const held = grantedKeys(await server.rights.of(caller, enterpriseId));
  const all = grantedKeys(await server.rights.ofRole(enterpriseId, 'ENTERPRISE_ADMIN'));
  return [...all].every((key) => !key.endsWith('/view') || held.has(key));
}

/** Plain administrators are the keepers where nobody above them is left. */
async function keepsRights({ work, enterprise, role }: StoredRights): Promise<boolean> {
  if (role.lookup_name !== 'ADMIN' || !enterprise.enterprise_id) return isKeeper(role.lookup_name);
  return !(await work.records.first(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
      { path: 'user_role.lookup_name', is: 'ENTERPRISE_ADMIN' },
      { path: 'status.lookup_name', is: 'ACTIVE' },
    ],
  }));
}

/** Judged by what is in force before and after: switching a record on or off gives and takes rights too. */
export async function checkPageRights(rights: StoredRights, changes: RightsChanges): Promise<void> {
  const before = keysOf(await rights.inForce(roleRightsByPage));
  const after = keysOf(await rights.inForce(roleRightsByPage, changes));
  const limit = await grantable(rights.work, rights.enterprise.enterprise_id);
  // A disabled record must not store more either, for somebody else to switch on unawares.
  const stored = keysOf(await rights.matrix(roleRightsByPage));
  const gained = [
    ...[...after].filter((key) => !before.has(key)),
    ...[...keysOf(changes.role_rights)].filter((key) => !stored.has(key)),
  ];
  if (limit && gained.some((key) => !limit.has(key))) throw grantsMore();
  if (KEEPER_RIGHTS.some((key) => before.has(key) && !after.has(key)) && (await keepsRights(rights))) throw locksOut();
}

export async function checkMenuSettings(rights: StoredRights, changes: RightsChanges): Promise<void> {
  if (!(await keepsRights(rights))) return;
  const menus = await rights.matrix(menuSettingsByRole);
  const shownPages = (rows: readonly RightsRow[] | undefined) =>
    (rows ? laidOver(menus, indexOf(rows)) : [])
      .filter((menu) => menu.is_enabled)
      .flatMap(({ children }) => children.filter((entry) => entry.is_enabled).map((entry) => entry.page_name));
  const before = shownPages(await rights.inForce(menuSettingsByRole));
  const after = shownPages(await rights.inForce(menuSettingsByRole, changes));
  if (KEEPER_PAGES.some((page) => before.includes(page) && !after.includes(page))) throw locksOut();
}
