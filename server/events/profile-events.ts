import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { eventRegistration } from '../../domain/events/event-registration.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { Filter } from '../engine/records/hooks.ts';
import { supplement } from '../engine/records/supplement.ts';
import type { Work } from '../engine/work.ts';
import { ofPerson, withStatus } from './own-registrations.ts';
import { visibleRegistrations } from './visible-events.ts';

/** Of other people's registrations, only those that the caller could find on the events' own pages. */
const knownOf = async (profileId: number, work: Work): Promise<Condition> =>
  profileId === work.caller.profileId
    ? ofPerson(profileId)
    : { all: [ofPerson(profileId), await visibleRegistrations(work)] };

/** The events that a person takes part in, has asked to join or is invited to. */
export async function eventsOfProfile({ value: profileId, work }: Filter): Promise<Condition> {
  const registrations = await work.records.find(eventRegistration, {
    all: [
      await knownOf(Number(profileId) || work.caller.profileId, work),
      withStatus('is_active', 'is_requested', 'is_invited'),
    ],
  });
  return { path: '_id', is: registrations.map(({ event }) => event.event_id) };
}

export default supplement(userProfile, async ({ _id }, work) => {
  const { total: _, ...counts } = await work.records.count(eventRegistration, await knownOf(_id, work), {
    count_events_active: withStatus('is_active'),
    count_events_requested: withStatus('is_requested'),
    count_events_invited: withStatus('is_invited'),
  });
  return counts;
});
