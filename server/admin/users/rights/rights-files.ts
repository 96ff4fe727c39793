import { menuItem } from '../../../../domain/admin/config/menu.ts';
import { moduleSettings } from '../../../../domain/admin/config/module-settings.ts';
import { withinActions } from '../../../../domain/admin/config/page-actions.ts';
import { enterprise } from '../../../../domain/admin/tenants/enterprise.ts';
import { isPlatformRole } from '../../../../domain/admin/users/roles.ts';
import {
  indexOf,
  laidOver,
  menuMatrix,
  menuSettingsOf,
  pageRightsOf,
} from '../../../../domain/admin/users/rights-matrix.ts';
import { menuSettingsByRole, type RoleRights } from '../../../../domain/admin/users/role-rights.ts';
import { userType } from '../../../../domain/admin/users/user-type.ts';
import type { EnterpriseRef } from '../../../../domain/records/references.ts';
import { lookupCode } from '../../../../domain/admin/config/lookup-code.ts';
import { publication, type PublishedFiles } from '../../../engine/publisher/publication.ts';
import { isPathStep } from '../../../engine/publisher/published-paths.ts';
import { sharedRecords, sharedWithDisabled } from '../../../engine/records/shared-records.ts';
import {
  enterpriseCeiling,
  governing,
  rightsIn,
  typesFromAbove,
  within,
} from '../../../engine/session/role-rights-source.ts';
import type { Work } from '../../../engine/work.ts';

/**
 * One file for each role and one for each of its user types. The app reads only the files of a person's types when the
 * person has some, so a type without rights of its own gets what the role may do.
 */
async function filesOfRoles(
  work: Work,
  enterpriseId: number,
  rights: readonly RoleRights[],
  folder: string,
  shape: (record: RoleRights | undefined) => unknown,
): Promise<PublishedFiles> {
  const roles = await work.records.find(lookupCode, {
    all: [
      { path: 'enterprise.enterprise_id', is: [0, enterpriseId] },
      { path: 'lookupType.lookup_type_name', is: 'USER_ROLES' },
    ],
  });
  // People keep a type that is no longer offered, and its rights.
  const types = [
    ...(await sharedWithDisabled(work.records, userType, enterpriseId)),
    ...(await typesFromAbove(work.records, enterpriseId)),
  ];
  const files: Record<string, unknown> = {};
  for (const role of roles.map((code) => code.lookup_name).filter(isPathStep)) {
    const ofRole = types.filter((type) => type.user_role.lookup_name === role);
    for (const type of [undefined, ...ofRole.map((one) => one._id)]) {
      const [record] = governing(rights, role, type === undefined ? [] : [type]);
      const place = type === undefined ? role : `${role}/user_types/${type}`;
      files[`${folder}/user_roles/${place}/${folder}.json`] = shape(record);
    }
  }
  return files;
}

// Not named like their folders, so that an update writes anew what earlier versions left out.
const PAGE_RIGHTS = 'pages_by_role';
const MENUS = 'menus_by_role';

/** Administrators work in the enterprises below theirs, too, where the files must know their user types. */
export async function publishBelow({ records, server, afterCommit }: Work, { enterprise_id }: EnterpriseRef) {
  const below = await records.find(enterprise, { path: 'parent_enterprise_id._id', is: enterprise_id });
  const ids = below.map(({ _id }) => _id);
  for (const name of [PAGE_RIGHTS, MENUS]) afterCommit(() => server.publisher.renew(name, ids));
}

export default [
  publication(PAGE_RIGHTS, {
    from: ['rolerightsbypage', 'usertypes', 'modulesettings'],
    async files(work, enterpriseId) {
      const ceiling = await enterpriseCeiling(work.records);
      const pages = await sharedWithDisabled(work.records, moduleSettings, enterpriseId);
      const all = await rightsIn(work.records, enterpriseId);
      return filesOfRoles(work, enterpriseId, all, 'role_rights_by_page', (record) => {
        if (!record) return {};
        const rights = withinActions(pageRightsOf(record.role_rights), pages);
        return !enterpriseId || isPlatformRole(record.user_role.lookup_name) ? rights : within(rights, ceiling);
      });
    },
  }),
  publication(MENUS, {
    from: ['menusettingsbyrole', 'usertypes', 'menus'],
    async files(work, enterpriseId) {
      // What was added to the menus after a record was saved is shown to all who may open its page, and so is everything
      // while the record is switched off: an empty menu would lack even "Log out".
      const menus = menuMatrix(await sharedRecords(work.records, menuItem, enterpriseId));
      const all = await sharedWithDisabled(work.records, menuSettingsByRole, enterpriseId);
      return filesOfRoles(work, enterpriseId, all, 'menu_settings_by_role', (record) =>
        menuSettingsOf(laidOver(menus, indexOf(record?.role_rights ?? []))),
      );
    },
  }),
];
