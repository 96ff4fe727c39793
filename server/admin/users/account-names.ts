import { ACCOUNT_REFUSALS } from '../../../domain/admin/users/account-refusals.ts';
import { userAccount, type UserAccount } from '../../../domain/admin/users/user-account.ts';
import { ruleBroken } from '../../engine/http/refusal.ts';
import type { Stored } from '../../engine/records/records.ts';
import type { Work } from '../../engine/work.ts';

const called = (name: string, work: Work) =>
  work.records.find(userAccount, {
    any: [
      { path: 'user_account', is: name },
      { path: 'user_alias_name', is: name },
    ],
  });

/** People sign in by their account name or their alias. */
export async function accountNamed(name: string, work: Work): Promise<Stored<UserAccount> | undefined> {
  const found = await called(name, work);
  return found.find((account) => account.user_account.toLowerCase() === name.toLowerCase()) ?? found[0];
}

/** No name may lead to two accounts, be it the account's own or an alias. */
export async function refuseTakenName(work: Work, name: string, ownId?: number): Promise<void> {
  // The lock serialises concurrent requests for the same name.
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', ['account names']);
  if ((await called(name, work)).some((account) => account._id !== ownId))
    throw ruleBroken(ACCOUNT_REFUSALS.NAME_TAKEN, 'The name is taken:', name);
}
