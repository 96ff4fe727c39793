import { mergePageRights, type RoleRightsByPageJson } from '../../../domain/rights/page-rights.ts';
import { pageRightsOf } from '../../../domain/rights/rights-matrix.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import { roleRightsByPage, type RoleRights } from '../../../domain/users/role-rights.ts';
import type { Queryable } from '../database/database.ts';
import { Records } from '../records/records.ts';
import { sharedRecords } from '../records/shared-records.ts';
import type { RightsSource } from './rights.ts';

/** What applies to a person: the record of each user type, or the role's own where a type has none. */
export async function governing(
  records: Records,
  core: CoreOf<RoleRights>,
  enterpriseId: number,
  role: string,
  userTypes: readonly number[],
): Promise<RoleRights[]> {
  const ofRole = await sharedRecords(records, core, enterpriseId, [{ path: 'user_role.lookup_name', is: role }]);
  const byType = new Map(ofRole.map((record) => [Number(record.user_type_id || 0), record]));
  const wanted = userTypes.length ? userTypes : [0];
  return wanted.map((type) => byType.get(type) ?? byType.get(0)).filter((record) => record !== undefined);
}

export const rightsFromRecords =
  (database: Queryable): RightsSource =>
  async (enterpriseId, role, userTypes) => {
    const records = new Records(database, new Date(), undefined, () => undefined);
    const merged: RoleRightsByPageJson = {};
    for (const record of await governing(records, roleRightsByPage, enterpriseId, role, userTypes))
      mergePageRights(merged, pageRightsOf(record.role_rights));
    return merged;
  };
