import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import { ownsEvent, profileIdOf } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import type { EnterpriseRef } from '../../domain/records/references.ts';
import { groupMember, type GroupMember } from '../../domain/social/groups/group-member.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { Stored } from '../engine/records/records.ts';
import type { Work } from '../engine/work.ts';
import { opens } from '../notifications/index.ts';
import { isPutOut } from '../social/index.ts';

export const managerIdsOf = ({ organizer, coordinators = [], closed_to = [] }: Event) =>
  [organizer, ...coordinators].map((one) => profileIdOf(one)!).filter((id) => !closed_to.includes(id));

export const isExternal = ({ user_role }: UserProfile) => user_role.lookup_name === 'ENTERPRISE_EXTERNAL_USER';

export const managedBy = (is: number): Condition => ({
  any: ['organizer', 'coordinators'].map((role) => ({ path: `${role}.user_profile_id`, is })),
});

/** The events that aren't over. */
export const eventsAhead = ({ records, now }: Work, { enterprise_id: is }: EnterpriseRef, ...more: Condition[]) =>
  records.find(event, {
    all: [
      { path: 'enterprise.enterprise_id', is },
      { path: 'end_datetime', from: now.toISOString() },
      { path: 'is_canceled', is: false },
      ...more,
    ],
  });

/** Those whom others let run a new private event, such as a copy of last week's, but who were put out of its groups. */
export async function putOutOf(work: Work, made: Event): Promise<number[]> {
  const ids = managerIdsOf(made).filter((id) => id !== work.caller.profileId);
  const members = await work.records.find(groupMember, {
    all: [
      { path: 'group.group_id', is: (made.group ?? []).map(({ group_id }) => group_id) },
      { path: 'user_profile.user_profile_id', is: ids },
    ],
  });
  const idsOf = (some: GroupMember[]) => some.map(({ user_profile }) => user_profile.user_profile_id);
  const present = idsOf(members.filter(({ membership_status }) => membership_status === 'is_active'));
  return idsOf(members.filter(isPutOut)).filter((id) => !present.includes(id));
}

/** Those managers of each event who can still open it. Fans can coordinate one, but an organizer who is one now has left. */
export async function presentManagers(work: Work, events: readonly Event[]) {
  const people: Stored<UserProfile>[] = [];
  for (const one of await work.records.find(userProfile, { path: '_id', is: events.flatMap(managerIdsOf) }))
    if (await opens(work, 'EVENTS', one)) people.push(one);
  return (of: Event) =>
    people.filter((one) => managerIdsOf(of).includes(one._id) && !(isExternal(one) && ownsEvent(of, one._id)));
}
