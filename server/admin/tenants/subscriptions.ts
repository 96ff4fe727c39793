/*
 * Tells what the caller is in other enterprises and lets the caller join one as an external user.
 * Both work on the caller's profiles, of which there is one per enterprise under the same account.
 * Subscribing first checks the enterprise, the user type and, where the type needs it, a referral
 * code; then, under a lock, it either adds a profile or revives one that the caller had given up.
 */
import { number, text } from '../../../domain/records/fields.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { needsCode, userType } from '../../../domain/admin/users/user-type.ts';
import { badRequest, duplicate, notAllowed } from '../../engine/http/refusal.ts';
import { action, type Action } from '../../engine/records/collection.ts';
import type { Stored } from '../../engine/records/records.ts';
import { changeAndTell } from '../../engine/records/tell-others.ts';
import { isGuest } from '../../engine/session/caller.ts';
import { isActive } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { addMember, membershipAs } from '../users/members.ts';
import { checkOffered } from '../users/offered-type.ts';
import { enterpriseOfCode } from './referral-codes.ts';

/** What the caller is in another enterprise, as its row in a list tells. */
export interface Standing {
  readonly userProfileId: number;
  readonly userProfileStatus: LookupRef;
  readonly userProfileRole: string;
  /**
   * True only while the profile is active; a profile that is not still gives a standing, with this
   * set to false.
   */
  readonly isSubscribed: boolean;
}

const profilesIn = ({ records, caller }: Work, enterpriseIds: readonly number[]): Promise<Stored<UserProfile>[]> =>
  records.find(userProfile, {
    all: [
      { path: 'user_id', is: caller.userId },
      { path: 'enterprise.enterprise_id', is: enterpriseIds },
    ],
  });

/** All guests share an account, which says nothing about any of them. */
export async function standingsIn(work: Work, enterpriseIds: readonly number[]): Promise<Map<number, Standing>> {
  if (isGuest(work.caller)) return new Map();
  const profiles = await profilesIn(work, enterpriseIds);
  // An enterprise in which the caller has no profile is absent from the map, so a lookup gives
  // undefined.
  return new Map(
    profiles.map((profile) => [
      profile.enterprise.enterprise_id,
      {
        userProfileId: profile._id,
        userProfileStatus: profile.status,
        userProfileRole: profile.user_role.lookup_name,
        isSubscribed: isActive(profile),
      },
    ]),
  );
}

/** Subscribes the caller to another enterprise, always as an external user. */
export const subscribe: Action<Enterprise> = action({
  openTo: 'external',
  takes: { user_type_id: number({ required: true }), referral_code: text() },
  async run({ work, id, values: { user_type_id, referral_code }, ip }) {
    if (id === undefined) throw badRequest('Which enterprise?');
    const home = await work.records.get(enterprise, id);
    // An unknown, predefined or inactive enterprise and the caller's own all get the same refusal.
    if (
      !home ||
      home.is_predefined ||
      home.status.lookup_name !== 'ACTIVE' ||
      home._id === work.caller.enterprise.enterprise_id
    )
      throw notAllowed();
    const type = await work.records.get(userType, user_type_id!);
    // An unknown type gives undefined here and is refused together with the types of any other
    // role.
    if (type?.user_role.lookup_name !== 'ENTERPRISE_EXTERNAL_USER') throw badRequest('As whom?');
    await checkOffered(work, type, home._id);
    if (needsCode(type)) {
      // The enterprise's id ties the code to this enterprise: a code that is valid elsewhere for
      // the same type is refused.
      const code = { user_type_id: type._id, referral_code, enterpriseId: home._id };
      await enterpriseOfCode(work, code, ip);
    }
    // Two requests at once must not make two profiles.
    await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`subscription ${work.caller.userId}`]);
    // Has to be read after the lock is taken; read earlier, it could miss a profile that a
    // parallel request is just adding.
    const [known] = await profilesIn(work, [home._id]);
    // No profile yet means a new one. An active one is a duplicate, and an inactive one is revived
    // only if it is marked as unsubscribed.
    if (!known)
      return {
        _id: (await addMember(work, (await work.records.get(userAccount, work.caller.userId))!, home, type))._id,
      };
    if (isActive(known)) throw duplicate();
    // A profile that the enterprise has deactivated can't reactivate itself.
    if (!known.unsubscribed) throw notAllowed();
    // The membership follows the type asked for now, not the earlier one. The mark is cleared
    // because, left true, it would let the caller come back after the enterprise deactivates the
    // profile.
    const membership = { ...(await membershipAs(work, type)), unsubscribed: false };
    await changeAndTell(work, userProfile, known, membership);
    return { _id: known._id };
  },
});
