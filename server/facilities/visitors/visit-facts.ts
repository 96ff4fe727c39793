import { eventRegistration, type EventRegistration } from '../../../domain/events/event-registration.ts';
import { event, type Event } from '../../../domain/events/event.ts';
import type { Beacon } from '../../../domain/facilities/sites/beacon.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import type { VisitorActivity } from '../../../domain/facilities/visitors/visitor-history.ts';
import type { Work } from '../../engine/work.ts';
import { storedName } from '../reservations/private-events.ts';

export const kioskAttributeOf = ({ facilityTypeAttributes = [] }: Facility) =>
  facilityTypeAttributes.find(({ attribute_name }) => attribute_name === 'KIOSK_ID');

/** The person's registration for the event that is nearest in time. */
export async function nearestRegistration(
  { records, now }: Work,
  profileId: number,
): Promise<{ registration: EventRegistration; held: Event } | undefined> {
  const registrations = await records.find(eventRegistration, {
    all: [
      { path: 'user_profile.user_profile_id', is: profileId },
      { path: 'registration_status_field', is: 'is_active' },
    ],
  });
  const events = await records.find(event, { path: '_id', is: registrations.map((one) => one.event.event_id) });
  const away = ({ start_datetime, end_datetime }: Event) =>
    Math.max(0, Date.parse(start_datetime) - now.getTime(), now.getTime() - Date.parse(end_datetime));
  const [held] = events.filter(({ is_canceled }) => !is_canceled).toSorted((a, b) => away(a) - away(b));
  return held && { held, registration: registrations.find((one) => one.event.event_id === held._id)! };
}

/** Nothing for a beacon that stands at no facility. */
export async function visitAt({ records }: Work, met: Beacon, visitedAt: string): Promise<VisitorActivity | undefined> {
  const place = met.facility && (await records.get(facility, met.facility.facility_id));
  if (!place) return undefined;
  const owner = place.created_by;
  return {
    beacon: { beacon_id: met._id, beacon_name: met.beacon_name },
    facility: { facility_id: place._id, facility_name: place.facility_name },
    facility_owner: owner && { user_profile_id: owner._id, f_name: owner.f_name, l_name: owner.l_name },
    kiosk_id: kioskAttributeOf(place)?.attribute_values[0]?.toString(),
    visitedAt,
  };
}

export const eventPartOf = (held: Event) => ({
  event_id: held._id,
  event_name: storedName(held),
  venue_details: held.address?.venue,
});
