import type { Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { UserType } from '../../../domain/admin/users/user-type.ts';
import { lookupRef } from '../config/lookup-ref.ts';
import type { Stored } from '../../engine/records/records.ts';
import { enterpriseRefOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { recordTypeChanges } from './user-type-history.ts';

/** What a person is in an enterprise as one of its user types. */
export const membershipAs = async (work: Work, type: Stored<UserType>) => ({
  user_role: type.user_role,
  user_types: [
    {
      user_type_id: type._id,
      user_type_name: type.user_type_name,
      user_type_display_name: type.user_type_display_name,
    },
  ],
  status: await lookupRef(work, 'USER_STATUSES', 'ACTIVE'),
  is_enabled: true,
});

/** Adds a person to an enterprise. */
export async function addMember(
  work: Work,
  account: Stored<UserAccount>,
  home: Stored<Enterprise>,
  type: Stored<UserType>,
  details: Partial<UserProfile> = {},
  isDefault = false,
): Promise<Stored<UserProfile>> {
  const profile = await work.records.insert(userProfile, {
    ...details,
    enterprise: { ...enterpriseRefOf(home), ...(isDefault && { default_enterprise: true }) },
    user_id: account._id,
    user_account: account.user_account,
    display_name: `${account.f_name} ${account.l_name}`,
    f_name: account.f_name,
    l_name: account.l_name,
    ...(await membershipAs(work, type)),
  });
  await joined(work, profile);
  return profile;
}

/** What follows every new profile: its history begins, and the areas give it what each person has from the start. */
export async function joined(work: Work, profile: Stored<UserProfile>): Promise<void> {
  await recordTypeChanges(work, profile);
  for (const one of work.server.areas.all('collection')) await one.memberAdded?.({ profile, work });
}
