import {
  eventRegistration,
  type EventMemberStatus,
  type EventRegistration,
} from '../../domain/events/event-registration.ts';
import { profileIdOf } from '../../domain/events/event-rules.ts';
import type { Event, EventPerson } from '../../domain/events/event.ts';
import { hasDeclined } from '../../domain/events/member-rules.ts';
import type { Condition } from '../engine/records/conditions.ts';
import { isPerson } from '../engine/session/caller.ts';
import type { Work } from '../engine/work.ts';

export const ofEvent = (is: number | readonly number[]): Condition => ({ path: 'event.event_id', is });
export const ofPerson = (is: number | readonly number[]): Condition => ({ path: 'user_profile.user_profile_id', is });
export const withStatus = (...is: EventMemberStatus[]): Condition => ({ path: 'registration_status_field', is });

/** Guests share one profile, so they have none. */
export async function ownRegistrations({ caller, records }: Work, ...all: Condition[]): Promise<EventRegistration[]> {
  return isPerson(caller) ? records.find(eventRegistration, { all: [ofPerson(caller.profileId), ...all] }) : [];
}

export const eventIdsOf = async (work: Work, ...statuses: EventMemberStatus[]) =>
  (await ownRegistrations(work, withStatus(...statuses))).map(({ event }) => event.event_id);

/** Whether somebody else has ended the person's part in the event, or turned them away. */
export function wasPutOut(own: EventRegistration): boolean {
  const { registration_status_field: status, updated_by, user_profile } = own;
  if (status === 'is_canceled') return updated_by?._id !== profileIdOf(user_profile);
  return status === 'is_blocked' || (status === 'is_rejected' && !hasDeclined(own));
}

/** Locked, which transitions do before they lock the event. */
export async function holdOwnRegistration(work: Work, eventId: number): Promise<EventRegistration | undefined> {
  const [own] = await ownRegistrations(work, ofEvent(eventId));
  return own && work.records.hold(eventRegistration, own._id);
}

export const callerAsPerson = ({ caller: { person } }: Work): EventPerson => ({
  user_profile_id: person._id,
  f_name: person.f_name,
  l_name: person.l_name,
});

export const newRegistration = (of: Event, user_profile: EventPerson, status: EventMemberStatus) => ({
  enterprise: of.enterprise,
  event: { event_id: of._id, event_name: of.event_name },
  user_profile,
  registration_status_field: status,
});
