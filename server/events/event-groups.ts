import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { eventRegistration, type EventRegistration } from '../../domain/events/event-registration.ts';
import { EVENT_REFUSALS, ownsEvent, profileIdOf } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import type { NamedPerson } from '../../domain/records/references.ts';
import { groupMember, type GroupMember, type GroupRef } from '../../domain/social/groups/group-member.ts';
import { group, organizes } from '../../domain/social/groups/group.ts';
import { ruleBroken } from '../engine/http/refusal.ts';
import type { OtherWritten } from '../engine/records/hooks.ts';
import type { Work } from '../engine/work.ts';
import { applyFor, disenrol, enrol, isPutOut, mayBeInvited, passGroup } from '../social/index.ts';
import { closedAmong, eventsAheadOf } from './event-managers.ts';
import { followRequests, memberIdOf, tell, tellCoordinators } from './event-notices.ts';
import { codesOf } from './event-replies.ts';
import { ofEvent, ofPerson, withStatus } from './own-registrations.ts';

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

/** Whoever is put out of a group leaves its private events, with their own groups and requests, and comes back with it. */
export async function followMembership({ record, core, work, before }: OtherWritten): Promise<void> {
  if (core.path !== groupMember.path) return;
  const now = record as unknown as GroupMember;
  // An import replaces the membership of whoever comes back.
  if (before && isPutOut(now) === isPutOut(before)) return;
  const id = now.user_profile.user_profile_id;
  const inGroup = { path: 'group.group_id', is: now.group.group_id };
  const managed = await eventsAheadOf(work, now.enterprise, id, inGroup);
  const isClosed = await closedAmong(work, managed);
  for (const one of managed) {
    await followRequests(work, one);
    const own = one.event_group && (await work.records.get(group, one.event_group.group_id));
    if (!own) continue;
    if (isClosed(one, id)) await disenrol(work, own._id, id);
    else if (ownsEvent(one, id) || (await hasPlace(work, [one], id))) await enrol(work, own, now.user_profile);
  }
}

/** Whoever takes over a day of a series runs all that are to come, and leads their group. */
export async function handOver(work: Work, stored: Event, before: Event): Promise<void> {
  const { enterprise, organizer, series_id = 0, event_group } = stored;
  const [id, earlier] = [profileIdOf(organizer)!, profileIdOf(before.organizer)!];
  const further = await eventsAheadOf(work, enterprise, earlier, { path: 'series_id', is: series_id });
  for (const one of further.filter((other) => ownsEvent(other, earlier))) {
    const coordinators = one.coordinators?.filter((other) => profileIdOf(other) !== id);
    await tellCoordinators(work, await work.records.update(event, one._id, { organizer, coordinators }), one);
  }
  await tell(work, { ...stored, series_id: undefined }, 'organizer', [id]);
  const own = event_group && (await work.records.hold(group, event_group.group_id));
  if (own && organizes(own, earlier)) await passGroup(work, own, organizer as NamedPerson);
  if (own && !(await hasPlace(work, [stored, ...further], earlier))) await disenrol(work, own._id, earlier);
}
