import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import { offPages, withinActions } from '../../../domain/admin/config/page-actions.ts';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { ADMINISTRATOR_ROLES } from '../../../domain/admin/users/administrators.ts';
import { grants, mergePageRights, type RoleRightsByPageJson } from '../../../domain/admin/users/page-rights.ts';
import { grantedByBoth, pageRightsOf } from '../../../domain/admin/users/rights-matrix.ts';
import { roleRightsByPage, type RoleRights } from '../../../domain/admin/users/role-rights.ts';
import { userType, type UserType } from '../../../domain/admin/users/user-type.ts';
import type { Queryable } from '../database/database.ts';
import type { Condition } from '../records/conditions.ts';
import { Records, type Stored } from '../records/records.ts';
import { sharedRecords, sharedWithDisabled } from '../records/shared-records.ts';
import { PLATFORM_ROLES } from './caller.ts';
import type { RightsSource } from './rights.ts';

/** The user types with which the administrators of the enterprises above work in this one. */
export async function typesFromAbove(records: Records, enterpriseId: number): Promise<Stored<UserType>[]> {
  const parentOf = async (id: number) => (await records.get(enterprise, id))?.parent_enterprise_id?._id;
  const above: number[] = [];
  for (let id = await parentOf(enterpriseId); id; id = await parentOf(id)) above.push(id);
  if (!above.length) return [];
  return records.find(userType, {
    all: [
      { path: 'enterprise.enterprise_id', is: above },
      { path: 'user_role.lookup_name', is: ADMINISTRATOR_ROLES },
    ],
  });
}

/** The rights records that count in an enterprise. A user type from above has what both its role here and its own record grant. */
export async function rightsIn(
  records: Records,
  enterpriseId: number,
  more: readonly Condition[] = [],
): Promise<RoleRights[]> {
  const own = await sharedWithDisabled(records, roleRightsByPage, enterpriseId, more);
  const types = (await typesFromAbove(records, enterpriseId)).map(({ _id }) => _id);
  const above = await records.find(roleRightsByPage, { all: [{ path: 'user_type_id', is: types }, ...more] });
  const limited = above.map((record) => {
    const [ofRole] = governing(own, record.user_role.lookup_name, []);
    return { ...record, role_rights: grantedByBoth(record.role_rights, ofRole?.role_rights ?? []) };
  });
  return [...own, ...limited];
}

/** Among a role's records, that of a user type or the role-wide one. An enterprise's own comes before the platform's. */
export function recordFor(ofRole: readonly RoleRights[], userType = 0): RoleRights | undefined {
  const found = ofRole.filter((record) => Number(record.user_type_id || 0) === userType);
  return found.find(({ enterprise }) => enterprise.enterprise_id !== 0) ?? found[0];
}

/** What applies to a person: the record of each user type, or the role's own where a type has no enabled one. */
export function governing(all: readonly RoleRights[], role: string, userTypes: readonly number[]): RoleRights[] {
  const ofRole = all.filter((record) => record.user_role.lookup_name === role);
  return (userTypes.length ? userTypes : [0]).flatMap(
    (type) =>
      [recordFor(ofRole, type), recordFor(ofRole)].find((record) => record && record.is_enabled !== false) ?? [],
  );
}

/** The rights without the fields that the limits don't grant. */
export const within = (rights: RoleRightsByPageJson, limits: RoleRightsByPageJson): RoleRightsByPageJson =>
  Object.fromEntries(
    Object.entries(rights).map(([page, { enabled, page_settings = {} }]) => {
      const settings = Object.entries(page_settings).map(([setting, { setting_fields = {} }]) => {
        const fields = Object.entries(setting_fields).map(([field, on]) => [
          field,
          on && grants(limits, page, field, setting),
        ]);
        return [setting, { setting_fields: Object.fromEntries(fields) }];
      });
      return [page, { enabled, page_settings: Object.fromEntries(settings) }];
    }),
  );

function merged(records: readonly RoleRights[]): RoleRightsByPageJson {
  const rights: RoleRightsByPageJson = {};
  for (const record of records) mergePageRights(rights, pageRightsOf(record.role_rights));
  return rights;
}

/** An enterprise can't give its people what the platform keeps for itself. */
export async function enterpriseCeiling(records: Records): Promise<RoleRightsByPageJson> {
  const belowPlatform = { not: { path: 'user_role.lookup_name', is: PLATFORM_ROLES } };
  const found = await sharedRecords(records, roleRightsByPage, 0, [belowPlatform]);
  return merged(
    found.map((record) => ({ ...record, role_rights: record.role_rights.filter((row) => row.is_enabled) })),
  );
}

export function rightsFromRecords(database: Queryable): RightsSource {
  const read = () => new Records(database, new Date(), undefined, () => undefined);
  return {
    async ofRole(enterpriseId, role, userTypes) {
      const records = read();
      const ofRole = await rightsIn(records, enterpriseId, [{ path: 'user_role.lookup_name', is: role }]);
      const pages = await sharedWithDisabled(records, moduleSettings, enterpriseId);
      const own = withinActions(merged(governing(ofRole, role, userTypes)), pages);
      return enterpriseId === 0 ? own : within(own, await enterpriseCeiling(records));
    },
    offPages: async (enterpriseId) => offPages(await sharedWithDisabled(read(), moduleSettings, enterpriseId)),
  };
}
