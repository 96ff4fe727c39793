import { userAccount } from '../../domain/users/user-account.ts';
import { collection } from '../engine/records/collection.ts';
import { signInActions } from './sign-in.ts';

/** Accounts are never listed: people are found by their profiles. */
export default collection(userAccount, {
  scope: 'platform',
  access: { read: 'own', write: 'own' },
  visible: (work) => ({ path: '_id', is: work.caller.userId }),
  actions: signInActions,
});
