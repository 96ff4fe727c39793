import { grants, mergePageRights, type RoleRightsByPageJson } from '../../../domain/admin/users/page-rights.ts';
import { pageRightsOf } from '../../../domain/admin/users/rights-matrix.ts';
import { roleRightsByPage, type RoleRights } from '../../../domain/admin/users/role-rights.ts';
import type { Queryable } from '../database/database.ts';
import { Records } from '../records/records.ts';
import { sharedRecords } from '../records/shared-records.ts';
import { PLATFORM_ROLES } from './caller.ts';
import type { RightsSource } from './rights.ts';

/** What applies to a person: the record of each user type, or the role's own where a type has none. */
export function governing(all: readonly RoleRights[], role: string, userTypes: readonly number[]): RoleRights[] {
  const ofRole = all.filter((record) => record.user_role.lookup_name === role);
  const byType = new Map(ofRole.map((record) => [Number(record.user_type_id || 0), record]));
  const wanted = userTypes.length ? userTypes : [0];
  return wanted.map((type) => byType.get(type) ?? byType.get(0)).filter((record) => record !== undefined);
}

/** The intersection of two sets of rights. */
const within = (rights: RoleRightsByPageJson, limits: RoleRightsByPageJson): RoleRightsByPageJson =>
  Object.fromEntries(
    Object.entries(rights).map(([page, { enabled, page_settings = {} }]) => {
      const settings = Object.entries(page_settings).map(([setting, { setting_fields = {} }]) => {
        const fields = Object.keys(setting_fields).filter(
          (field) => setting_fields[field] && grants(limits, page, field, setting),
        );
        return [setting, { setting_fields: Object.fromEntries(fields.map((field) => [field, true])) }];
      });
      return [page, { enabled, page_settings: Object.fromEntries(settings) }];
    }),
  );

export const rightsFromRecords =
  (database: Queryable): RightsSource =>
  async (enterpriseId, role, userTypes) => {
    const records = new Records(database, new Date(), undefined, () => undefined);
    const merge = (found: readonly RoleRights[]) => {
      const merged: RoleRightsByPageJson = {};
      for (const record of found) mergePageRights(merged, pageRightsOf(record.role_rights));
      return merged;
    };
    const ofRole = await sharedRecords(records, roleRightsByPage, enterpriseId, [
      { path: 'user_role.lookup_name', is: role },
    ]);
    const own = merge(governing(ofRole, role, userTypes));
    if (enterpriseId === 0) return own;
    // An enterprise can't give its people what the platform keeps for itself.
    const belowPlatform = { not: { path: 'user_role.lookup_name', is: PLATFORM_ROLES } };
    return within(own, merge(await sharedRecords(records, roleRightsByPage, 0, [belowPlatform])));
  };
