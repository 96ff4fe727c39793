import { lookupKeyOf } from '../../../domain/admin/config/lookup-code.ts';
import { mayGiveRole } from '../../../domain/admin/users/managing-people.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { membershipIn } from '../../engine/session/caller.ts';
import { publishBelow } from './rights/rights-files.ts';

export default collection(userType, {
  scope: 'shared',
  access: { pick: 'guests' },
  sort: 'user_type_display_name$1',
  pick: { fields: ['user_type_name', 'user_role'] },
  async beforeWrite({ draft, work, before, enterpriseId }) {
    if (before) return;
    if (!mayGiveRole(membershipIn(work.caller, enterpriseId).role, draft.user_role!.lookup_name)) throw notAllowed();
    draft.user_type_name = lookupKeyOf(draft.user_type_name || draft.user_type_display_name!);
  },
  afterWrite: ({ record, work }) => publishBelow(work, record.enterprise),
});
