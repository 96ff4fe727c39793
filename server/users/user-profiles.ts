import { lookupCode } from '../../domain/config/lookup-code.ts';
import { recordStatusEnum } from '../../domain/constants/record-statuses.ts';
import { administers } from '../../domain/users/administrators.ts';
import { userAccount } from '../../domain/users/user-account.ts';
import { userProfile, type UserProfile } from '../../domain/users/user-profile.ts';
import { notAllowed } from '../engine/http/refusal.ts';
import { collection } from '../engine/records/collection.ts';
import { nothing } from '../engine/records/conditions.ts';
import { GUEST_ROLE, isGuest } from '../engine/session/caller.ts';
import { accountIdOf, personOf } from '../engine/session/sessions.ts';

type Shown = UserProfile & { user_image_path?: string; user_image_name?: string };

/** People see each other in pick lists and read their own profile. All that they can change there is to close it, or to leave another enterprise. */
export default collection<Shown>(userProfile, {
  visible: ({ caller }, picking) => {
    if (!picking) return { path: '_id', is: caller.profileId };
    return isGuest(caller) ? nothing : { not: { path: 'user_role.lookup_name', is: GUEST_ROLE } };
  },
  pick: { fields: ['f_name', 'l_name'] },
  access: { write: ({ caller }, _enterpriseId, record) => record !== undefined && accountIdOf(record as Shown) === caller.userId },
  async beforeWrite(draft, work, before) {
    const leaves = (draft as { unSubscribe?: boolean }).unSubscribe === true;
    // Whoever comes back is an external user: administrators would shut themselves out.
    if (leaves && administers(before?.user_role.lookup_name)) throw notAllowed();
    const status = leaves ? recordStatusEnum.INACTIVE : recordStatusEnum.DEACTIVATE;
    if (draft.status?.lookup_name !== status || (!leaves && before?._id !== work.caller.profileId)) throw notAllowed();
    const code = await work.records.first(lookupCode, {
      all: [{ path: 'lookupType.lookup_type_name', is: 'USER_STATUSES' }, { path: 'lookup_name', is: status }],
    });
    for (const field of Object.keys(draft) as (keyof Shown)[]) delete draft[field];
    draft.status = { lookup_id: code!._id, lookup_name: code!.lookup_name };
    if (leaves) Object.assign(draft, { is_enabled: false, unsubscribed: true });
  },
  async afterWrite({ _id }, work) {
    await work.server.sessions.closeAllOf(work.tx, [_id]);
    work.afterCommit(() => work.server.sockets.disconnect([_id]));
  },
  beforeRemove() {
    throw notAllowed();
  },
  async present(profiles, { records }) {
    const accounts = new Map((await records.find(userAccount, { path: '_id', is: profiles.map(accountIdOf) })).map((one) => [one._id, one]));
    for (const profile of profiles) {
      const { user_image_path, user_image_name } = personOf(profile, accounts.get(accountIdOf(profile)));
      Object.assign(profile, { user_image_path, user_image_name });
    }
  },
});
