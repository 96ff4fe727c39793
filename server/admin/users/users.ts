import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { collection } from '../../engine/records/collection.ts';
import { refuseTakenName } from './account-names.ts';
import { enterpriseChoices } from './enterprise-switch.ts';
import { proveOwner } from './owner-proof.ts';
import { recoveryActions } from './password-recovery.ts';
import { changePassword } from './passwords.ts';
import { register } from './registration.ts';
import { signInActions } from './sign-in.ts';

/** By these people sign in to an account or recover it. */
const KEYS = ['user_alias_name', 'email'] as const;

/** Accounts are never listed: people are found by their profiles. All may change their own. */
export default collection(userAccount, {
  scope: 'platform',
  access: {
    read: 'external',
    write: 'nobody',
    change: ({ work, record: account }) => account?._id === work.caller.userId,
    fields: [
      'user_alias_name',
      'f_name',
      'm_name',
      'l_name',
      'nick_name',
      'email',
      'mobile_number',
      'mobile_number_country_code',
      'gender',
      'date_of_birth',
      'user_image_path',
      'preferences',
      'currentPassword',
    ],
  },
  visible: ({ work }) => ({ path: '_id', is: work.caller.userId }),
  async beforeWrite({ draft, work, before }) {
    const { currentPassword } = draft;
    if (KEYS.some((name) => name in draft && (draft[name] ?? '') !== (before?.[name] ?? '')))
      await proveOwner(work, currentPassword);
    if (!draft.user_alias_name) return;
    await refuseTakenName(work, draft.user_alias_name, before?._id);
  },
  // Forms of the person's profiles send these fields, too: whoever has one open must learn that they are others now.
  async afterWrite({ record: { _id }, work: { records }, before }) {
    if (before) await records.changeAll(userProfile, { path: 'user_id', is: _id }, () => ({}));
  },
  reads: { enterprises: enterpriseChoices },
  actions: { ...signInActions, ...recoveryActions, ChangePassword: changePassword, Register: register },
});
