import { groupMember, type GroupMember } from '../../../domain/social/groups/group-member.ts';
import { group, manages, type Group } from '../../../domain/social/groups/group.ts';
import type { MembershipStatus } from '../../../domain/social/groups/membership-statuses.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { isGuest } from '../../engine/session/caller.ts';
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

/** The active groups in which a person is an active member. Guests read along in the enterprise's own group. */
export async function groupIdsOf(work: Work, profileId = work.caller.profileId): Promise<number[]> {
  const { caller } = work;
  const theirs =
    profileId === caller.profileId && isGuest(caller)
      ? everyoneGroupOf(caller.enterprise.enterprise_id)
      : { path: '_id', is: await groupsWithStatus(work, profileId, 'is_active') };
  const groups = await work.records.settled.find(group, {
    all: [theirs, { path: 'group_status.lookup_name', is: 'ACTIVE' }],
  });
  return groups.map(({ _id }) => _id);
}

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

export async function managesGroup(work: Work, groupId: number, profileId = work.caller.profileId): Promise<boolean> {
  const found = await work.records.get(group, groupId);
  return !!found && manages(found, profileId);
}

export async function participantGroupsOf(work: Work, profileId: number) {
  const members = await work.records.find(groupMember, ofPerson(profileId));
  const having = (status: MembershipStatus) => members.filter((one) => one.membership_status === status).map(groupIdOf);
  return { active: having('is_active'), requested: having('is_requested'), invited: having('is_invited') };
}
