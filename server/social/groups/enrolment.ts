import { configOption } from '../../../domain/admin/config/config-option.ts';
import type { GeneralSettings } from '../../../domain/admin/config/general-settings.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { groupLimits, isFull, type GroupLimits } from '../../../domain/social/groups/group-limits.ts';
import { groupMember, type GroupMember } from '../../../domain/social/groups/group-member.ts';
import type { Group } from '../../../domain/social/groups/group.ts';
import { MEMBERSHIP_REFUSED, NO_MEMBERSHIP } from '../../../domain/social/groups/membership-transitions.ts';
import { notAllowed, ruleBroken } from '../../engine/http/refusal.ts';
import { changeAndTell } from '../../engine/records/tell-others.ts';
import type { Work } from '../../engine/work.ts';
import { followAccess } from '../../notifications/index.ts';
import { announceMembership } from './membership-notices.ts';
import { isPutOut, ofGroup, ofPerson } from './memberships.ts';
import { mayBeInvited } from './person-rows.ts';

export const named = ({ _id, f_name, l_name }: Pick<UserProfile, '_id' | 'f_name' | 'l_name'>): NamedPerson => ({
  user_profile_id: _id,
  f_name,
  l_name,
});

export async function limitsOf(work: Work, enterpriseId: number): Promise<GroupLimits> {
  const option = await work.records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'configoption_name', is: 'generalSettings' },
    ],
  });
  return groupLimits((option?.configoption_json as Partial<GeneralSettings> | undefined)?.generalConfigOptions);
}

/** The group must be locked, so that its last place is given once. */
export async function refuseWhenFull(work: Work, held: Group): Promise<void> {
  if (isFull(held, await limitsOf(work, held.enterprise.enterprise_id)))
    throw ruleBroken(MEMBERSHIP_REFUSED, 'The group is full');
}

/** Managers don't see whether somebody has left the enterprise, or is an external user by now. */
export async function refuseOutsiders(work: Work, of: Group, profileId: number): Promise<void> {
  // Everybody belongs to the enterprise's own group, and an event's follows the event.
  if (of.is_everyone || of.source_page) return;
  if (!(await work.records.first(userProfile, { all: [{ path: '_id', is: profileId }, mayBeInvited] })))
    throw notAllowed('Not a member of the enterprise', 'REFUSALS.NOT_IN_ENTERPRISE');
}

/** A person's membership of a group; one in the starting state is made where there is none. */
export async function membershipOf(work: Work, of: Group, user_profile: NamedPerson): Promise<GroupMember> {
  const id = user_profile.user_profile_id;
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`member ${id} of ${of._id}`]);
  return (
    (await work.records.first(groupMember, { all: [ofGroup(of._id), ofPerson(id)] })) ??
    work.records.insert(groupMember, {
      enterprise: of.enterprise,
      group: { group_id: of._id, group_name: of.group_name },
      user_profile,
      membership_status: NO_MEMBERSHIP,
    })
  );
}

/** Makes somebody an active member without asking them, and whatever the limit. */
export async function enrol(work: Work, into: Group, person: NamedPerson): Promise<void> {
  const member = await membershipOf(work, into, person);
  if (member.membership_status === 'is_active') return;
  const active = { membership_status: 'is_active', joined_at: work.now.toISOString() } as const;
  // Whoever was put out gets back what they have run there.
  if (isPutOut(member)) await changeAndTell(work, groupMember, member, active);
  else await work.records.update(groupMember, member._id, active);
  await followAccess(work, { to: [person.user_profile_id] });
}

/** Leaves it to a group's managers whether somebody comes in. */
export async function applyFor(work: Work, into: Group, person: NamedPerson): Promise<void> {
  const { _id, membership_status: before } = await membershipOf(work, into, person);
  if (before === 'is_active' || before === 'is_requested') return;
  const asking = await work.records.update(groupMember, _id, { membership_status: 'is_requested' });
  await announceMembership(asking, before, work);
}

/** Ends somebody's membership without asking them, also one that waits for an answer. */
export async function disenrol(work: Work, groupId: number, profileId: number): Promise<void> {
  const member = await work.records.first(groupMember, { all: [ofGroup(groupId), ofPerson(profileId)] });
  const before = member?.membership_status;
  if (!member || !before || !['is_active', 'is_invited', 'is_requested'].includes(before)) return;
  const membership_status = before === 'is_active' ? 'is_self_rejected' : 'is_canceled';
  await announceMembership(await work.records.update(groupMember, member._id, { membership_status }), before, work);
}
