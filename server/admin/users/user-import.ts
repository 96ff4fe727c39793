import type { ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import type { ImportOptions } from '../../engine/records/collection.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';

/** One person a row. `user_type` names types by key or display name, with commas between, and implies their role. */
export const userImport: ImportOptions<ManagedProfile & { user_type?: string }> = {
  key: ['user_account'],
  columns: [
    'user_account',
    'f_name',
    'l_name',
    'email',
    'user_role',
    'user_type',
    'gender',
    'date_of_birth',
    'alternative_phone',
  ],
  async complete(draft, work) {
    if (!draft.user_type) return;
    const known = await sharedRecords(work.records, userType, draft.enterprise!.enterprise_id);
    const types = String(draft.user_type)
      .split(',')
      .map((part) => {
        const name = part.trim().toLowerCase();
        const type = known.find((one) =>
          [one.user_type_name, one.user_type_display_name].some((text) => text.toLowerCase() === name),
        );
        if (!type) throw badRequest(`Not a user type: ${part.trim()}`);
        return type;
      });
    draft.user_types = types.map(({ _id }) => ({ user_type_id: _id }));
    draft.user_role ??= types[0]!.user_role;
  },
};
