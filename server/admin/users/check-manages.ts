import { mayManage } from '../../../domain/admin/users/managing-people.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import { type Caller, membershipIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';

/** Whether the caller's role in a profile's enterprise lets them change the person there. */
export const manages = (caller: Caller, { enterprise, user_role }: Pick<UserProfile, 'enterprise' | 'user_role'>) =>
  mayManage(membershipIn(caller, enterprise.enterprise_id).role, user_role.lookup_name);

export function checkManages({ caller }: Work, profile: UserProfile): void {
  if (!manages(caller, profile)) throw notAllowed('This person stands above you', 'REFUSALS.STANDS_ABOVE');
}
