import { lookupKeyOf } from '../../../domain/admin/config/lookup-code.ts';
import { mayGiveRole } from '../../../domain/admin/users/managing-people.ts';
import { isGivenRole } from '../../../domain/admin/users/roles.ts';
import { userType, type UserType } from '../../../domain/admin/users/user-type.ts';
import { badRequest, notAllowed } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { membershipIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { checkedRole } from './checked-role.ts';

/** Who can't give a role doesn't divide it either. */
function checkGives({ caller }: Work, enterpriseId: number, { user_role }: UserType): void {
  if (!mayGiveRole(membershipIn(caller, enterpriseId).role, user_role.lookup_name)) throw notAllowed();
}

export default collection(userType, {
  scope: 'shared',
  access: { pick: 'guests' },
  sort: 'user_type_display_name$1',
  pick: { fields: ['user_type_name', 'user_role'] },
  async beforeWrite({ draft, work, before, enterpriseId }) {
    if (before) {
      checkGives(work, enterpriseId, before);
      delete draft.user_role;
      delete draft.user_type_name;
      return;
    }
    draft.user_role = await checkedRole(work, draft.user_role);
    if (!isGivenRole(draft.user_role.lookup_name)) throw badRequest('This role has no user types');
    checkGives(work, enterpriseId, draft as UserType);
    draft.user_type_name = lookupKeyOf(draft.user_type_name || draft.user_type_display_name!);
  },
  beforeRemove: ({ record, work }) => checkGives(work, record.enterprise.enterprise_id, record),
});
