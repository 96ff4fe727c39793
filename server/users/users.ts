import { userAccount, type UserAccount } from '../../domain/users/user-account.ts';
import { notAllowed } from '../engine/http/refusal.ts';
import { collection } from '../engine/records/collection.ts';
import { refuseTakenName } from './account-names.ts';
import { enterpriseChoices } from './enterprise-switch.ts';
import { recoveryActions } from './password-recovery.ts';
import { changePassword } from './passwords.ts';
import { register } from './registration.ts';
import { signInActions } from './sign-in.ts';

/** Accounts are never listed: people are found by their profiles. All may change their own. */
export default collection(userAccount, {
  scope: 'platform',
  access: { read: 'own', write: (work, _enterpriseId, record) => (record as UserAccount | undefined)?._id === work.caller.userId },
  owned: ['user_account', 'last_active', 'is_demo'],
  visible: (work) => ({ path: '_id', is: work.caller.userId }),
  async beforeWrite(draft, work, before) {
    if (!draft.user_alias_name) return;
    draft.user_alias_name = draft.user_alias_name.trim();
    await refuseTakenName(work, draft.user_alias_name, before?._id);
  },
  beforeRemove() {
    throw notAllowed();
  },
  reads: { enterprises: enterpriseChoices },
  actions: { ...signInActions, ...recoveryActions, ChangePassword: changePassword, Register: register },
});
