import { flag, number } from '../../../domain/records/fields.ts';
import { enterprise, isInactive, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { administers } from '../../../domain/admin/users/administrators.ts';
import type { UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { notAllowed, notFound, notSignedIn } from '../../engine/http/refusal.ts';
import { action, type Action } from '../../engine/records/collection.ts';
import type { Stored } from '../../engine/records/records.ts';
import { isPlatform } from '../../engine/session/caller.ts';
import { isActive } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { endSession } from './end-session.ts';
import { signIn } from './login-reply.ts';

type Profile = Stored<UserProfile>;

async function ownProfiles({ records, server, caller }: Work): Promise<Profile[]> {
  const own: Profile[] = [];
  for (const profile of await records.find(userProfile, { path: 'user_id', is: caller.userId }))
    if (isActive(profile) && !(await server.isInactive(profile.enterprise.enterprise_id))) own.push(profile);
  return own;
}

const isMemberOf = (enterpriseId: number | undefined) => (profile: Profile) =>
  profile.enterprise.enterprise_id === enterpriseId;

/**
 * With which profile the caller works in an enterprise: a member's, else one that administers it from above, else a fan's.
 * Who follows an enterprise that they administer is a fan there after signing in to it, and by the links of mails, which are
 * for that profile.
 */
function profileFor(
  { caller }: Work,
  target: Stored<Enterprise>,
  profiles: readonly Profile[],
  byLink = false,
): Profile | undefined {
  if (isInactive(target)) return undefined;
  const own = profiles.find(isMemberOf(target._id));
  if (own && (byLink || own.user_role.lookup_name !== 'ENTERPRISE_EXTERNAL_USER')) return own;
  if (isPlatform(caller)) return profiles.find((one) => one._id === caller.profileId);
  const above = profiles.find(isMemberOf(target.parent_enterprise_id?._id));
  return administers(above?.user_role.lookup_name) ? above : own;
}

/** Opens a session in another enterprise in place of the caller's, which would else stay open unseen. */
export const switchEnterprise: Action<UserAccount> = action({
  openTo: 'external',
  takes: { 'enterprise.enterprise_id': number({ required: true }), by_link: flag() },
  async run({ work, values, origin, ip }) {
    const enterpriseId = values.enterprise!.enterprise_id!;
    const target = await work.records.get(enterprise, enterpriseId);
    if (!target) throw notFound();
    const profile = profileFor(work, target, await ownProfiles(work), values.by_link);
    if (!profile) throw notAllowed();
    if (!(await endSession(work))) throw notSignedIn();
    return signIn(work, profile, { origin, ip, enterpriseId });
  },
});

/** The enterprises that the caller can switch to. */
export const enterpriseChoices: Action<UserAccount> = {
  openTo: 'guests',
  async run({ work }) {
    const profiles = await ownProfiles(work);
    const enterprises = await work.records.find(enterprise, { all: [] }, { sort: 'short_name$1' });
    return enterprises
      .filter((one) => profileFor(work, one, profiles))
      .map(({ _id, enterprise_name, short_name }) => ({
        _id,
        ID: _id,
        NAME: short_name,
        enterprise_id: _id,
        enterprise_name,
        short_name,
      }));
  },
};
