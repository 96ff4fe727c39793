/*
 * Sets the rules for profile records: who may read, change, list and pick them, and what happens
 * around a write. `visible` builds the condition that limits which profiles a caller reaches, and
 * `hidden` names the fields withheld from one of them. A write passes `beforeWrite`, which treats
 * new and changed profiles apart, and then `afterWrite`, which follows up on types and closes the
 * sessions of profiles that are not active. On the way out, `present` lays account data over the
 * profiles where the caller sees them whole.
 */
import { PRESENTED_TYPES } from '../../../domain/admin/users/managing-people.ts';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { preferencesInEffect } from '../../../domain/admin/users/preferences.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { ACCOUNT_FIELDS, userProfile, type ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import { recordStatusEnum } from '../../../domain/constants/record-statuses.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import { group } from '../../../domain/social/groups/group.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import { among } from '../../engine/records/among.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Filter, WriteRequest } from '../../engine/records/hooks.ts';
import { present } from '../../engine/records/present-records.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import { GUEST_ROLE, inCircle, isPlatform } from '../../engine/session/caller.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import { joined } from './members.ts';
import { completeProfile } from './new-profiles.ts';
import { OWN_DETAILS } from './own-details.ts';
import { changeProfile } from './profile-changes.ts';
import { mayForUsers, privateFields, seesWhole } from './profile-privacy.ts';
import { profilesInSight } from './user-accounts.ts';
import { userImport } from './user-import.ts';
import { recordTypeChanges } from './user-type-history.ts';

/**
 * Turns a group id from the query into a condition on profile ids, by way of the group's active
 * memberships.
 */
async function inGroup({ value: id, work }: Filter): Promise<Condition> {
  // At most 15 digits, so that `Number(id)` below stays exact: 999999999999999 is still under the
  // largest safe integer, while 16 digits may not be.
  if (!/^\d{1,15}$/.test(id)) throw badRequest('Not a group');
  // The result is dropped: the call counts for what it refuses, and it has to come before the
  // members are read.
  await findReadable(work.server.collection(group.path)!, Number(id), work);
  const members = await work.records.find(groupMember, {
    all: [
      { path: 'group.group_id', is: id },
      { path: 'membership_status', is: 'is_active' },
    ],
  });
  return { path: '_id', is: members.map(({ user_profile }) => user_profile.user_profile_id) };
}

/**
 * One's own account is enough without any right, whichever of its profiles is changed. For others,
 * one of the three rights in the enterprise suffices, and the loop stops at the first that is
 * held.
 */
async function mayChange({ work, enterpriseId, record: profile }: WriteRequest<ManagedProfile>): Promise<boolean> {
  if (accountIdOf(profile!) === work.caller.userId) return true;
  for (const right of ['EDIT', 'ACTIVATE', 'INACTIVATE'] as const)
    if (await mayForUsers(work, right, enterpriseId)) return true;
  return false;
}

/**
 * A list holds one's own profiles; with `mobileStatus=true` and the right of the users page, the enterprise's. Members
 * pick each other and open each other's profiles; fans open those of athletes and coaches.
 */
export default collection<ManagedProfile>(userProfile, {
  access: {
    read: 'external',
    remove: 'nobody',
    change: mayChange,
    fields: [
      'status',
      'is_enabled',
      'reason_block',
      'reason_unblock',
      'dependent_groups',
      'unSubscribe',
      ...OWN_DETAILS,
    ],
  },
  sort: 'f_name$1',
  sortAs: { 'user_roles.role_name': 'user_role.lookup_name' },
  listedWith: { mobileStatus: 'true' },
  // Gives one of three answers: for a list, everybody but guests or just one's own; for platform
  // callers, everybody but guests; for the rest, a choice of own, fellow members' and presented
  // profiles.
  async visible({ work, picking, query }) {
    const { caller } = work;
    const own = { path: 'user_id', is: caller.userId };
    const people = { not: { path: 'user_role.lookup_name', is: GUEST_ROLE } };
    if (query && !picking) {
      // The right is checked for the enterprise that the query names, or for the caller's own if
      // it names none.
      const asked = Number(query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);
      // A list without the flag or the right is not refused; it shrinks to the caller's own
      // profiles.
      return query['mobileStatus'] === 'true' && (await mayForUsers(work, 'VIEW', asked)) ? people : own;
    }
    if (isPlatform(caller)) return people;
    const asMember = [...caller.enterprises].filter((id) => inCircle(caller, 'members', id));
    // Presented types widen what can be opened, not what can be picked.
    const presented: Condition[] = picking ? [] : [{ path: 'user_types.user_type_name', is: PRESENTED_TYPES }];
    // The guest test stands outside `any`, so it binds each of the alternatives.
    return { all: [people, { any: [own, { path: 'enterprise.enterprise_id', is: asMember }, ...presented] }] };
  },
  hidden: ({ work, record: profile }) => (profile ? privateFields(profile, work) : []),
  pick: {
    fields: ['f_name', 'l_name', 'user_image_path', 'user_image_name'],
    by: [
      'user_role.lookup_id',
      'user_role.lookup_name',
      'user_types.user_type_id',
      'user_types.user_type_name',
      'sports.sport_id',
    ],
  },
  filters: {
    usertypeids: among('user_types.user_type_id'),
    sportIds: among('sports.sport_id'),
    selected_group_id: inGroup,
  },
  import: userImport as never,
  report: {
    title: ['Users', 'COMMON_PAGE_TITLES.USERS'],
    right: 'VIEW',
    columns: {
      f_name: ['First name', 'COMMON_FIELDS.FIRST_NAME'],
      l_name: ['Last name', 'COMMON_FIELDS.LAST_NAME'],
      user_account: ['User name', 'COMMON_FIELDS.USER_NAME'],
      user_role: ['Role', 'COMMON_FIELDS.ROLE'],
      'user_types.user_type_display_name': ['User type', 'USERS.USER_TYPE'],
      status: ['Status', 'COMMON_FIELDS.STATUS'],
      createdAt: ['Created', 'COMMON_RECORD_HISTORY.CREATED_DATE'],
    },
  },
  reads: {
    ofAccount: {
      right: 'VIEW',
      async run({ work, query }) {
        const profiles: StoredRecord[] = await profilesInSight(Number(query['user_id']), work);
        return present(work.server.collection(userProfile.path)!, profiles, work, work.caller.enterprise);
      },
    },
  },
  // `before` is missing for a new profile, and that alone decides which of the two paths runs.
  beforeWrite: ({ draft, work, before }) =>
    before ? changeProfile(draft, work, before) : completeProfile(draft, work),
  // The follow-up on types comes before the early return, so it runs whatever the status is.
  async afterWrite({ record: profile, work, before }) {
    await (before ? recordTypeChanges(work, profile, before) : joined(work, profile));
    if (profile.status.lookup_name === recordStatusEnum.ACTIVE) return;
    await work.server.sessions.closeAllOf(work, [profile._id]);
    // A dropped connection can't be rolled back, so this waits until the new status is committed.
    work.afterCommit(() => work.server.sockets.disconnect([profile._id]));
  },
  // Fetches the accounts of all the profiles with one query and then changes the records in place.
  async present({ records: profiles, work, request }) {
    const accounts = new Map(
      (await work.records.find(userAccount, { path: '_id', is: profiles.map(accountIdOf) })).map((one) => [
        one._id,
        one,
      ]),
    );
    for (const profile of profiles) {
      const account = accounts.get(accountIdOf(profile));
      // Read before the account's fields are laid over the profile, so the image comes from the
      // profile as it was stored.
      const { user_image_path, user_image_name } = personOf(profile, account);
      if (account && (await seesWhole(profile, work))) {
        // Empty account fields are skipped and leave the profile's own value standing.
        for (const name of ACCOUNT_FIELDS) if (account[name]) Object.assign(profile, { [name]: account[name] });
        // Lists don't show them.
        if (!request) {
          const home = await work.records.get(enterprise, profile.enterprise.enterprise_id);
          profile.preferences = preferencesInEffect(profile, account, home);
        }
      }
      // A type without a display name flattens to nothing: “Athletes”, none and “Coaches” become
      // “Athletes, Coaches”, with no stray comma.
      const types = (profile.user_types ?? []).flatMap((type) => type.user_type_display_name ?? []);
      Object.assign(profile, { user_image_path, user_image_name, user_type_display_name: types.join(', ') });
    }
  },
});
