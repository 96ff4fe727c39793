import { userType } from '../../../domain/admin/users/user-type.ts';
import { collection } from '../../engine/records/collection.ts';

const keyFrom = (displayName: string) => displayName.toUpperCase().replace(/[^\p{L}\p{N}]+/gu, '_');

export default collection(userType, {
  scope: 'shared',
  access: { pick: 'guests' },
  sort: 'user_type_display_name$1',
  pick: { fields: ['user_type_name', 'user_role'] },
  beforeWrite(draft, _work, before) {
    if (before) {
      delete draft.user_role;
      delete draft.user_type_name;
    } else draft.user_type_name ||= keyFrom(String(draft.user_type_display_name));
  },
});
