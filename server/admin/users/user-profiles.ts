import { recordStatusEnum } from '../../../domain/constants/record-statuses.ts';
import { registrationKindsEnum } from '../../../domain/constants/vocabulary.ts';
import { administers } from '../../../domain/admin/users/administrators.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type ShownProfile } from '../../../domain/admin/users/user-profile.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { GUEST_ROLE, inCircle, isPlatform } from '../../engine/session/caller.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { lookupRef } from '../config/lookup-ref.ts';
import { changeDetails, OWN_DETAILS } from './own-details.ts';
import { privateFields } from './profile-privacy.ts';

type Sent = ShownProfile & { unSubscribe?: boolean; newUserAttributes?: unknown };

const { ATHLETES, COACHES } = registrationKindsEnum;

/** Closes one's own profile, or leaves another enterprise. */
async function close(draft: Draft<Sent>, work: Work, before: Sent): Promise<void> {
  const leaves = draft.unSubscribe === true;
  // Rejoining makes an external user, so administrators would lock themselves out.
  if (leaves && administers(before.user_role.lookup_name)) throw notAllowed();
  const status = leaves ? recordStatusEnum.INACTIVE : recordStatusEnum.DEACTIVATE;
  if (draft.status?.lookup_name !== status || (!leaves && before._id !== work.caller.profileId)) throw notAllowed();
  const { lookup_id, lookup_name } = await lookupRef(work, 'USER_STATUSES', status);
  for (const field of Object.keys(draft) as (keyof Sent)[]) delete draft[field];
  draft.status = { lookup_id, lookup_name };
  if (leaves) Object.assign(draft, { is_enabled: false, unsubscribed: true });
}

/**
 * People list and change their own profiles only. Members pick each other and open each other's profiles; fans open
 * those of athletes and coaches.
 */
export default collection<Sent>(userProfile, {
  access: {
    read: 'external',
    write: 'nobody',
    change: ({ caller }, _enterpriseId, profile) => accountIdOf(profile!) === caller.userId,
    fields: ['status', 'unSubscribe', ...OWN_DETAILS],
  },
  visible({ caller }, picking, query) {
    const own = { path: 'user_id', is: caller.userId };
    if (query && !picking) return own;
    const people = { not: { path: 'user_role.lookup_name', is: GUEST_ROLE } };
    if (isPlatform(caller)) return people;
    const asMember = [...caller.enterprises].filter((id) => inCircle(caller, 'members', id));
    const presented: Condition[] = picking ? [] : [{ path: 'user_types.user_type_name', is: [ATHLETES, COACHES] }];
    return { all: [people, { any: [own, { path: 'enterprise.enterprise_id', is: asMember }, ...presented] }] };
  },
  hidden: ({ caller }, profile) => (profile ? privateFields(profile, caller) : []),
  pick: {
    fields: ['f_name', 'l_name', 'user_image_path', 'user_image_name'],
    by: ['user_role.lookup_id', 'user_types.user_type_id', 'user_types.user_type_name', 'sports.sport_id'],
  },
  async beforeWrite(draft, work, before) {
    const isSwitched = 'status' in draft && draft.status?.lookup_name !== before!.status.lookup_name;
    await (isSwitched || draft.unSubscribe ? close : changeDetails)(draft, work, before!);
  },
  async afterWrite({ _id, status }, work) {
    if (status.lookup_name === recordStatusEnum.ACTIVE) return;
    await work.server.sessions.closeAllOf(work.tx, [_id]);
    work.afterCommit(() => work.server.sockets.disconnect([_id]));
  },
  async present(profiles, { records }) {
    const accounts = new Map(
      (await records.find(userAccount, { path: '_id', is: profiles.map(accountIdOf) })).map((one) => [one._id, one]),
    );
    for (const profile of profiles) {
      const { user_image_path, user_image_name } = personOf(profile, accounts.get(accountIdOf(profile)));
      Object.assign(profile, { user_image_path, user_image_name });
    }
  },
});
