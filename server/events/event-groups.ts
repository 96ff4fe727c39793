import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { eventRegistration, type EventRegistration } from '../../domain/events/event-registration.ts';
import { EVENT_REFUSALS, ownsEvent, profileIdOf } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import type { NamedPerson } from '../../domain/records/references.ts';
import type { GroupRef } from '../../domain/social/groups/group-member.ts';
import { group } from '../../domain/social/groups/group.ts';
import { ruleBroken } from '../engine/http/refusal.ts';
import type { Work } from '../engine/work.ts';
import { applyFor, disenrol, enrol, mayBeInvited } from '../social/index.ts';
import { memberIdOf } from './event-notices.ts';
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
  const elsewhere = [ofEvent(series.map(({ _id }) => _id)), ofPerson(id), withStatus('is_active')];
  if (await work.records.first(eventRegistration, { all: elsewhere })) return;
  await disenrol(work, own._id, id);
}
