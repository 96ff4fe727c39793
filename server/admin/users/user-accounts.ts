import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { notFound } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { supplement } from '../../engine/records/supplement.ts';
import { GUEST_ROLE } from '../../engine/session/caller.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { mayForUsers, seesWhole } from './profile-privacy.ts';

/** An account's profiles in the enterprises whose users the caller may see. */
export async function profilesInSight(accountId: number, work: Work): Promise<UserProfile[]> {
  if (!Number.isSafeInteger(accountId)) return [];
  const seen: UserProfile[] = [];
  for (const profile of await work.records.find(userProfile, { path: 'user_id', is: accountId }, { sort: '_id$1' }))
    if (
      profile.user_role.lookup_name !== GUEST_ROLE &&
      (await mayForUsers(work, 'VIEW', profile.enterprise.enterprise_id))
    )
      seen.push(profile);
  return seen;
}

/** Without who made or changed it, who may belong to another enterprise. */
async function shownAccount(id: number, { records }: Work) {
  const { created_by, updated_by, enterprise, is_demo, ...account } = {
    enterprise: undefined,
    ...(await records.get(userAccount, id)),
  };
  return account;
}

export default [
  route('GET', 'api/v1/useraccounts/:id', {
    async handle(work, { params }) {
      const id = Number(params['id']);
      if (!(await profilesInSight(id, work)).length) throw notFound();
      return shownAccount(id, work);
    },
  }),
  supplement(userProfile, async (profile, work) =>
    (await seesWhole(profile, work)) ? { user_id: await shownAccount(accountIdOf(profile), work) } : {},
  ),
];
