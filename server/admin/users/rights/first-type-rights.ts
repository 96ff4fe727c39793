import { translationsOf } from '../../../../domain/admin/config/languages.ts';
import { actionKey } from '../../../../domain/admin/users/rights-matrix.ts';
import { menuSettingsByRole, roleRights, roleRightsByPage } from '../../../../domain/admin/users/role-rights.ts';
import { userType } from '../../../../domain/admin/users/user-type.ts';
import { seed } from '../../../engine/seeds/seed.ts';
import { StoredRights } from './stored-rights.ts';

/** Ridge School has a user type of its own: parents take part like members, but start no groups or events. */
export default seed('rights of parents', 30, async ({ add, enterprise, lookup, work }) => {
  const common = {
    enterprise: enterprise(1),
    user_role: lookup('USER_ROLES', 'ENTERPRISE_END_USER'),
    is_enabled: true,
  };
  const { _id: user_type_id } = await add(userType, {
    ...common,
    user_type_name: 'PARENTS',
    user_type_display_name: 'Parents',
    description: 'Mothers, fathers and guardians of our students',
    create_parent_profile: false,
    language_translations: translationsOf(
      { hd: 'अभिभावक', sp: 'Familias', te: 'తల్లిదండ్రులు' },
      'user_type_display_name',
    ),
  });
  const members = new StoredRights(work, common.enterprise, common.user_role);
  const taken = new Map(['GROUP', 'EVENTS'].map((page) => [actionKey(page, 'create'), false]));
  for (const core of [roleRightsByPage, menuSettingsByRole])
    await add(core, { ...common, user_type_id, role_rights: await members.matrix(core, taken) });
  await add(roleRights, { ...common, user_type_id, role_rights: [] });
});
