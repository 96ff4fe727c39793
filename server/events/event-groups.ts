import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { eventRegistration, type EventRegistration } from '../../domain/events/event-registration.ts';
import { EVENT_REFUSALS, isOpenEvent, ownsEvent, profileIdOf } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import type { NamedPerson } from '../../domain/records/references.ts';
import { groupMember, type GroupMember, type GroupRef } from '../../domain/social/groups/group-member.ts';
import { group, organizes } from '../../domain/social/groups/group.ts';
import { ruleBroken } from '../engine/http/refusal.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { OtherWritten } from '../engine/records/hooks.ts';
import type { Work } from '../engine/work.ts';
import { followAccess } from '../notifications/index.ts';
import {
  applyFor,
  disenrol,
  enrol,
  groupIdsOf,
  groupsClosedTo,
  isPutOut,
  mayBeInvited,
  passGroup,
} from '../social/index.ts';
import { eventsAhead, managedBy } from './event-managers.ts';
import { followRequests, memberIdOf, tell } from './event-notices.ts';
import { codesOf } from './event-replies.ts';
import { ofEvent, ofPerson, withStatus } from './own-registrations.ts';
import { isPublic } from './visible-events.ts';

/** A private group for those who take part, led by the event's owner. */
export async function createEventGroup(work: Work, draft: Event): Promise<GroupRef> {
  const { enterprise, description } = draft;
  const organizer = draft.organizer as NamedPerson;
  const group_name = draft.event_group_name!.trim();
  // The same lock as the groups' own check of their names.
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`groups of ${enterprise.enterprise_id}`]);
  const namesake = await work.records.first(group, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
      { path: 'group_name', is: group_name },
    ],
  });
  if (namesake) throw ruleBroken(EVENT_REFUSALS.GROUP_NAME_TAKEN, 'A group has this name', group_name);
  const made = await work.records.insert(group, {
    enterprise,
    group_name,
    description: description?.slice(0, 1000),
    organizer,
    privacy_type: (await codesOf(work, 'GROUP_TYPES'))('PRIVATE'),
    group_status: (await codesOf(work, 'GROUP_STATUSES'))('ACTIVE'),
    is_mandatory: true,
    messages_broadcasting: false,
    source_page: { page_name: 'EVENTS' },
  });
  await enrol(work, made, organizer);
  return { group_id: made._id, group_name };
}

/**
 * Members come into the event's group with their seat. Anybody can become a fan, and then pay online or be invited with all
 * others: those who run the event must have accepted or invited a fan in person.
 */
const isTakenIn = async (work: Work, of: Event, id: number, before?: EventRegistration): Promise<boolean> =>
  (work.caller !== work.server.itself && work.caller.profileId !== id) ||
  (before?.registration_status_field === 'is_invited' && !of.invite_all) ||
  !!(await work.records.first(userProfile, { all: [{ path: '_id', is: id }, mayBeInvited] }));

const hasPlace = (work: Work, of: readonly Event[], id: number) =>
  work.records.first(eventRegistration, {
    all: [ofEvent(of.map(({ _id }) => _id)), ofPerson(id), withStatus('is_active')],
  });

/** A person is in the event's group while they take part in it, or in another event of its series. */
export async function followInGroup(
  work: Work,
  of: Event,
  registration: EventRegistration,
  before?: EventRegistration,
): Promise<void> {
  const own = of.event_group && (await work.records.get(group, of.event_group.group_id));
  const id = memberIdOf(registration);
  if (!own || ownsEvent(of, id)) return;
  const person = registration.user_profile as NamedPerson;
  if (registration.registration_status_field === 'is_active')
    return (await isTakenIn(work, of, id, before)) ? enrol(work, own, person) : applyFor(work, own, person);
  const series = await work.records.find(event, {
    all: [
      { path: 'organizer.user_profile_id', is: profileIdOf(of.organizer)! },
      { path: 'event_group.group_id', is: own._id },
    ],
  });
  if (await hasPlace(work, series, id)) return;
  await disenrol(work, own._id, id);
}

const isMember = ({ membership_status }: Partial<GroupMember>) => membership_status === 'is_active';

/** A private event, and its own group, close to whoever ran it and is put out of the event's groups, until they are back in one. */
export async function followMembership({ record, core, work, before }: OtherWritten): Promise<void> {
  if (core.path !== groupMember.path) return;
  const { enterprise, group: of, user_profile, removed_at } = record as unknown as GroupMember;
  const [id, isOut] = [user_profile.user_profile_id, isPutOut(record)];
  const earlier = before ?? {};
  if (isOut ? isPutOut(earlier) : !isMember(record) || isMember(earlier)) return;
  // Nothing is closed to whoever was never put out, so most join without a search through all events.
  if (!removed_at && !(await groupsClosedTo(work, id)).length) return;
  const inGroup = (is: number | number[]): Condition => ({ path: 'group.group_id', is });
  const there = [{ path: 'enterprise.enterprise_id', is: enterprise.enterprise_id }, inGroup(of.group_id)];
  const which: Condition[] = isOut
    ? [managedBy(id), { not: isPublic }, { not: inGroup(await groupIdsOf(work, id)) }]
    : [{ path: 'closed_to', is: id }];
  const found = await work.records.find(event, { all: [...there, ...which] });
  for (const one of found) {
    const others = one.closed_to?.filter((other) => other !== id) ?? [];
    const closed_to = isOut ? [...others, id] : others;
    // Whoever decides about the group hasn't edited the event.
    await work.records.updateQuietly(event, one._id, { closed_to });
    if (isOpenEvent(one, work.now)) await followRequests(work, { ...one, closed_to });
    const own = one.event_group && (await work.records.get(group, one.event_group.group_id));
    if (!own) continue;
    if (isOut) await disenrol(work, own._id, id);
    else if (ownsEvent(one, id) || (await hasPlace(work, [one], id))) await enrol(work, own, user_profile);
  }
  if (found.length) await followAccess(work, { to: [id] });
}

/** Whoever takes over a day of a series runs all that are to come, and leads their group. */
export async function handOver(work: Work, stored: Event, before: Event): Promise<void> {
  const { enterprise, organizer, series_id = 0, event_group } = stored;
  const [id, earlier] = [profileIdOf(organizer)!, profileIdOf(before.organizer)!];
  const further = [
    { path: 'series_id', is: series_id },
    { path: 'organizer.user_profile_id', is: earlier },
  ];
  for (const { _id, coordinators } of await eventsAhead(work, enterprise, ...further)) {
    const others = coordinators?.filter((one) => profileIdOf(one) !== id);
    await followRequests(work, await work.records.update(event, _id, { organizer, coordinators: others }));
  }
  await tell(work, { ...stored, series_id: undefined }, 'organizer', [id]);
  const own = event_group && (await work.records.hold(group, event_group.group_id));
  if (own && organizes(own, earlier)) await passGroup(work, own, organizer as NamedPerson);
}
