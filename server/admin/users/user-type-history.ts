/*
 * Keeps the registrations of user types in step with the types on a profile. `recordTypeChanges`
 * compares the ids before and after a write: a gained type settles an open request or opens a new
 * entry, and a lost one gets its entries ended.
 */
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { userTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import { tellOthers } from '../../engine/records/tell-others.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { requestOf } from './user-type-request.ts';

/**
 * Ids become numbers so that `includes` can compare them; a missing profile or list counts as no
 * types.
 */
export const typeIdsOf = (profile?: Partial<UserProfile>) =>
  (profile?.user_types ?? []).map(({ user_type_id }) => Number(user_type_id));

/** Who is given a type has no need to ask for it any more. */
async function settleRequest(work: Work, profileId: number, typeId: number): Promise<boolean> {
  const before = await work.records.first(userTypeRegistration, {
    all: [
      { path: 'user_profile_id', is: profileId },
      { path: 'user_type_id', is: typeId },
      { path: 'status', is: 'REQUESTED' },
    ],
  });
  if (!before) return false;
  // The open request itself turns into the history entry, so the caller must not insert another.
  const record = await work.records.update(userTypeRegistration, before._id, { status: 'APPROVED', is_active: true });
  await tellOthers({ record, before, core: userTypeRegistration, work });
  return true;
}

/** Opens a history entry for each type that the person has gained, and ends those of the types that they have lost. */
export async function recordTypeChanges(work: Work, profile: UserProfile, before?: UserProfile): Promise<void> {
  const { records } = work;
  // With types 1 and 3 held now and 1 and 2 before, 3 is gained and 2 is lost. Without `before`,
  // each held type counts as gained.
  const [held, had, now] = [typeIdsOf(profile), typeIdsOf(before), work.now.toISOString()];
  for (const id of held.filter((one) => !had.includes(one))) {
    if (await settleRequest(work, profile._id, id)) continue;
    const [account, type] = [await records.get(userAccount, accountIdOf(profile)), await records.get(userType, id)];
    await records.insert(userTypeRegistration, {
      enterprise: await enterpriseOf(work, profile.enterprise.enterprise_id),
      ...requestOf(account!, profile, type!),
      start_datetime: now,
      status: 'APPROVED',
      is_active: true,
      is_rejected: false,
    });
  }
  const lost = had.filter((one) => !held.includes(one));
  if (!lost.length) return;
  const entries = await records.find(userTypeRegistration, {
    all: [
      { path: 'user_profile_id', is: profile._id },
      { path: 'user_type_id', is: lost },
      { path: 'status', is: 'APPROVED' },
    ],
  });
  // A type can be lost more than once, so entries that already have an end keep it.
  for (const { _id, end_datetime } of entries)
    if (!end_datetime) await records.update(userTypeRegistration, _id, { end_datetime: now });
}
