import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { groupMember, type GroupMember } from '../../../domain/social/groups/group-member.ts';
import { group, isActiveGroup, manages, type Group } from '../../../domain/social/groups/group.ts';
import type { MembershipStatus } from '../../../domain/social/groups/membership-statuses.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { inCircle, isGuest, type Caller } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';

export const ofPerson = (is: number | readonly number[]): Condition => ({ path: 'user_profile.user_profile_id', is });
export const ofGroup = (is: number | readonly number[]): Condition => ({ path: 'group.group_id', is });
export const withStatus = (...is: MembershipStatus[]): Condition => ({ path: 'membership_status', is });

export const everyoneGroupOf = (enterpriseId: number): Condition => ({
  all: [
    { path: 'enterprise.enterprise_id', is: enterpriseId },
    { path: 'is_everyone', is: true },
  ],
});

const groupIdOf = (member: GroupMember) => member.group.group_id;

/** The ids of the groups, active or not, in which a person has one of the statuses. */
export const groupsWithStatus = async (work: Work, profileId: number, ...statuses: MembershipStatus[]) =>
  (await work.records.settled.find(groupMember, { all: [ofPerson(profileId), withStatus(...statuses)] })).map(
    groupIdOf,
  );

/** Whether somebody else has put the person out, and they aren't back. */
export const isPutOut = ({ joined_at = '', removed_at = '' }: Partial<GroupMember>) => removed_at > joined_at;

/** The ids of the groups that a person was put out of, and isn't back in. Who leaves by themself wasn't. */
export async function groupsClosedTo(work: Work, profileId: number): Promise<number[]> {
  const removed = { path: 'removed_at', from: '0' };
  const members = await work.records.settled.find(groupMember, { all: [ofPerson(profileId), removed] });
  return members.filter(isPutOut).map(groupIdOf);
}

async function activeGroupsOf(work: Work, profileId: number): Promise<Group[]> {
  const { caller } = work;
  const theirs =
    profileId === caller.profileId && isGuest(caller)
      ? everyoneGroupOf(caller.enterprise.enterprise_id)
      : { path: '_id', is: await groupsWithStatus(work, profileId, 'is_active') };
  return work.records.settled.find(group, { all: [theirs, { path: 'group_status.lookup_name', is: 'ACTIVE' }] });
}

/** The active groups in which a person is an active member. Guests read along in the enterprise's own group. */
export const groupIdsOf = async (work: Work, profileId = work.caller.profileId): Promise<number[]> =>
  (await activeGroupsOf(work, profileId)).map(({ _id }) => _id);

/** Whether the caller, as a member, chats and calls in a group. Anybody can become a fan, so fans don't in that of everybody. */
export const talksIn = (caller: Caller, { is_everyone, enterprise }: Group): boolean =>
  inCircle(caller, is_everyone ? 'members' : 'external', enterprise.enterprise_id);

/** The groups in which the caller chats and calls. */
export const talkingGroupIdsOf = async (work: Work): Promise<number[]> =>
  (await activeGroupsOf(work, work.caller.profileId)).filter((one) => talksIn(work.caller, one)).map(({ _id }) => _id);

/** The profile ids of the active members of any of the groups, each once. */
export async function activeMemberIds(work: Work, groupIds: readonly number[]): Promise<number[]> {
  const active = { all: [ofGroup(groupIds), withStatus('is_active')] };
  return [...(await work.records.idsAt(groupMember, active, 'user_profile.user_profile_id'))];
}

/** Those of these people who are active members of a group, read through the indexes of its enterprise. */
export async function activeMembersAmong(
  work: Work,
  { _id, enterprise }: Pick<Group, '_id' | 'enterprise'>,
  profileIds: readonly number[],
): Promise<ReadonlySet<number>> {
  const among: Condition[] = [
    { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
    ofGroup(_id),
    ofPerson(profileIds),
    withStatus('is_active'),
  ];
  return new Set(await work.records.settled.idsAt(groupMember, { all: among }, 'user_profile.user_profile_id'));
}

/** Those who chat and call in a group: all of them, or some of these people. */
export async function talkersIn(work: Work, groupId: number, among?: readonly number[]): Promise<ReadonlySet<number>> {
  const one = await work.records.settled.get(group, groupId);
  if (!one || !isActiveGroup(one)) return new Set();
  const ids = among ? await activeMembersAmong(work, one, among) : new Set(await activeMemberIds(work, [groupId]));
  if (!one.is_everyone) return ids;
  const fans = await work.records.settled.ids(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: one.enterprise.enterprise_id },
      { path: 'user_role.lookup_name', is: 'ENTERPRISE_EXTERNAL_USER' },
    ],
  });
  const silent = new Set(fans);
  return new Set([...ids].filter((id) => !silent.has(id)));
}

export async function managesGroup(work: Work, groupId: number, profileId = work.caller.profileId): Promise<boolean> {
  const found = await work.records.get(group, groupId);
  return !!found && manages(found, profileId);
}

export async function participantGroupsOf(work: Work, profileId: number) {
  const members = await work.records.find(groupMember, ofPerson(profileId));
  const having = (status: MembershipStatus) => members.filter((one) => one.membership_status === status).map(groupIdOf);
  return { active: having('is_active'), requested: having('is_requested'), invited: having('is_invited') };
}
