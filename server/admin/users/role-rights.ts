import { menuSettingsByRole, roleRights, roleRightsByPage } from '../../../domain/admin/users/role-rights.ts';
import type { RecordCore } from '../../../domain/records/record-core.ts';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import { collection } from '../../engine/records/collection.ts';

/** An enterprise uses the platform's rights until it sets its own. A record's role never changes. */
const rights = (core: RecordCore<RoleRights>) =>
  collection(core, {
    scope: 'shared',
    pick: { fields: ['user_role', 'user_type_id'] },
    beforeWrite(draft, _work, before) {
      if (!before) return;
      delete draft.user_role;
      delete draft.user_type_id;
    },
  });

export default [rights(roleRights), rights(roleRightsByPage), rights(menuSettingsByRole)];
