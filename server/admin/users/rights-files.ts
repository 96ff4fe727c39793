import { menuSettingsOf, pageRightsOf } from '../../../domain/admin/users/rights-matrix.ts';
import { menuSettingsByRole, roleRightsByPage, type RoleRights } from '../../../domain/admin/users/role-rights.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { publication, type PublishedFiles } from '../../engine/publisher/publication.ts';
import { isPathStep } from '../../engine/publisher/published-paths.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import { governing } from '../../engine/session/role-rights-source.ts';
import type { Work } from '../../engine/work.ts';

/**
 * One file for each role and one for each of its user types. The app reads only the files of a person's types when the
 * person has some, so a type without rights of its own gets what the role may do.
 */
async function filesOfRoles(
  work: Work,
  enterpriseId: number,
  core: CoreOf<RoleRights>,
  folder: string,
  shape: (record: RoleRights) => unknown,
): Promise<PublishedFiles> {
  const roles = await work.records.find(lookupCode, {
    all: [
      { path: 'enterprise.enterprise_id', is: [0, enterpriseId] },
      { path: 'lookupType.lookup_type_name', is: 'USER_ROLES' },
    ],
  });
  const types = await sharedRecords(work.records, userType, enterpriseId);
  const files: Record<string, unknown> = {};
  const rights = await sharedRecords(work.records, core, enterpriseId);
  for (const role of roles.map((code) => code.lookup_name).filter(isPathStep)) {
    const ofRole = types.filter((type) => type.user_role.lookup_name === role);
    for (const type of [undefined, ...ofRole.map((one) => one._id)]) {
      const [record] = governing(rights, role, type === undefined ? [] : [type]);
      const place = type === undefined ? role : `${role}/user_types/${type}`;
      files[`${folder}/user_roles/${place}/${folder}.json`] = record ? shape(record) : {};
    }
  }
  return files;
}

export default [
  publication('role_rights_by_page', {
    from: ['rolerightsbypage', 'usertypes'],
    files: (work, enterpriseId) =>
      filesOfRoles(work, enterpriseId, roleRightsByPage, 'role_rights_by_page', (record) =>
        pageRightsOf(record.role_rights),
      ),
  }),
  publication('menu_settings_by_role', {
    from: ['menusettingsbyrole', 'usertypes'],
    files: (work, enterpriseId) =>
      filesOfRoles(work, enterpriseId, menuSettingsByRole, 'menu_settings_by_role', (record) =>
        menuSettingsOf(record.role_rights),
      ),
  }),
];
