import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import { isPublicEvent, managesEvent, ownsEvent, profileIdOf } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import type { EnterpriseRef } from '../../domain/records/references.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { Stored } from '../engine/records/records.ts';
import { isPerson } from '../engine/session/caller.ts';
import type { Work } from '../engine/work.ts';
import { opens } from '../notifications/index.ts';
import { groupsClosedTo, putOutOf } from '../social/index.ts';

export const managerIdsOf = ({ organizer, coordinators }: Event) =>
  [organizer, ...(coordinators ?? [])].map((one) => profileIdOf(one)!);
const groupIdsIn = ({ group = [] }: Event) => group.map(({ group_id }) => group_id);

export const isExternal = ({ user_role }: UserProfile) => user_role.lookup_name === 'ENTERPRISE_EXTERNAL_USER';

export const managedBy = (is: number): Condition => ({
  any: ['organizer', 'coordinators'].map((role) => ({ path: `${role}.user_profile_id`, is })),
});

/** The events that the person manages and that aren't over. */
export const eventsAheadOf = (
  { records, now }: Work,
  { enterprise_id: is }: EnterpriseRef,
  profileId: number,
  ...more: Condition[]
) =>
  records.find(event, {
    all: [
      { path: 'enterprise.enterprise_id', is },
      { path: 'end_datetime', from: now.toISOString() },
      { path: 'is_canceled', is: false },
      managedBy(profileId),
      ...more,
    ],
  });

/** A private event is closed to those of its managers who were put out of its groups, as the groups' surveys are. */
export async function closedAmong(work: Work, events: readonly Event[]) {
  const closing = events.filter((one) => !isPublicEvent(one) && one.group?.length);
  if (!closing.length) return () => false;
  const isOut = await putOutOf(work, closing.flatMap(managerIdsOf), closing.flatMap(groupIdsIn));
  return (one: Event, id: number) => closing.includes(one) && managesEvent(one, id) && isOut(id, groupIdsIn(one));
}

/** The ids of the events that are closed to the caller so. */
export async function closedToCaller(work: Work): Promise<number[]> {
  const { caller, records } = work;
  const is = isPerson(caller) ? await groupsClosedTo(work, caller.profileId) : [];
  if (!is.length) return [];
  const there = [
    { path: 'enterprise.enterprise_id', is: [...caller.enterprises] },
    { path: 'group.group_id', is },
  ];
  const managed = await records.find(event, { all: [...there, managedBy(caller.profileId)] });
  const isClosed = await closedAmong(work, managed);
  return managed.filter((one) => isClosed(one, caller.profileId)).map(({ _id }) => _id);
}

/** Those managers of each event who can still open it. Fans can coordinate one, but an organizer who is one now has left. */
export async function presentManagers(work: Work, events: readonly Event[]) {
  const people: Stored<UserProfile>[] = [];
  for (const one of await work.records.find(userProfile, { path: '_id', is: events.flatMap(managerIdsOf) }))
    if (await opens(work, 'EVENTS', one)) people.push(one);
  const isClosed = await closedAmong(work, events);
  return (of: Event) =>
    people.filter(
      (one) => managesEvent(of, one._id) && !(isExternal(one) && ownsEvent(of, one._id)) && !isClosed(of, one._id),
    );
}
