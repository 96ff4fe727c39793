import { eventRegistration } from '../../../domain/events/event-registration.ts';
import { profileIdOf } from '../../../domain/events/event-rules.ts';
import { event, type Event } from '../../../domain/events/event.ts';
import { reservation, type FacilityReservation } from '../../../domain/facilities/reservations/reservation.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { badRequest, notFound, unlessRefused } from '../../engine/http/refusal.ts';
import { actorOf } from '../../engine/records/actor.ts';
import type { Action } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { findReadable, listRecords, readRecord } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';
import { idsWithin } from '../sites/facility-tree.ts';
import { holdsItsRoom, isOpen, servedBy } from './booking-checks.ts';

/** What keeps a room from being booked: a reservation, or an event that takes place there. */
export type RoomHold = Pick<
  FacilityReservation,
  '_id' | 'enterprise' | 'facility' | 'event' | 'reserved_by' | 'start_datetime' | 'end_datetime' | 'check_in_datetime'
> & { reservation_status: { lookup_name: string } };

const served = (work: Work, { path }: { path: string }) => work.server.collection(path)!;

/** An event holds its room as its organizer's reservation would, under its own id. */
async function holdOf({ records }: Work, held: Event): Promise<RoomHold> {
  const { _id, enterprise, event_name, organizer, start_datetime, end_datetime } = held;
  const user_profile_id = profileIdOf(organizer)!;
  const own = await records.first(eventRegistration, {
    all: [
      { path: 'event.event_id', is: _id },
      { path: 'user_profile.user_profile_id', is: user_profile_id },
    ],
  });
  const state = own?.check_in_datetime ? 'CHECKED_IN' : 'RESERVED';
  return {
    _id,
    enterprise,
    facility: held.facility!,
    event: { event_id: _id, event_name },
    reserved_by: { user_profile_id, f_name: organizer.f_name, l_name: organizer.l_name },
    start_datetime,
    end_datetime,
    check_in_datetime: own?.check_in_datetime,
    reservation_status: { lookup_name: own?.check_out_datetime ? 'CLOSED' : state },
  };
}

/** By their start. An event for which its room has been reserved counts once, as that reservation. */
export async function roomHolds(work: Work, ...where: Condition[]): Promise<RoomHold[]> {
  const booked = await work.records.find(reservation, { all: [...where, isOpen] });
  const events = await work.records.find(event, { all: [...where, holdsItsRoom] });
  const isBooked = ({ _id, facility }: Event) =>
    booked.some((one) => servedBy(one) === _id && one.facility.facility_id === facility!.facility_id);
  const holds: RoomHold[] = [...booked];
  for (const one of events) if (!isBooked(one)) holds.push(await holdOf(work, one));
  return holds.sort((a, b) => a.start_datetime.localeCompare(b.start_datetime));
}

/** How many reservations and events are still to take place in these facilities, or inside them. */
export async function countAhead(work: Work, places: readonly number[]): Promise<number> {
  const inside = { path: 'facility.facility_id', is: await idsWithin(work, places) };
  return (await roomHolds(work, inside, { path: 'end_datetime', from: work.now.toISOString() })).length;
}

/** Anyone can become a guest, and an event may be private: the others learn that a place is taken, not by whom. */
export async function seesHolder(work: Work, hold: RoomHold): Promise<boolean> {
  if (!(await actorOf(work, reservation, hold as FacilityReservation)).can('VIEW')) return false;
  return (
    hold._id !== hold.event?.event_id || !!(await unlessRefused(findReadable(served(work, event), hold._id, work)))
  );
}

async function readHold(work: Work, id: number): Promise<RoomHold> {
  const held = await work.records.first(event, { all: [{ path: '_id', is: id }, holdsItsRoom] });
  if (!held) return (await readRecord(served(work, reservation), id, {}, work)) as RoomHold;
  const hold = await holdOf(work, held);
  if (!(await seesHolder(work, hold))) throw notFound();
  return hold;
}

/** For the map's popup. The event and its registrations are read with the caller's own rights. */
export const maplocate: Action<FacilityReservation> = {
  right: 'VIEW',
  flag: 'maplocate',
  foreignId: true,
  async run({ work, id }) {
    if (!id) throw badRequest('Which reservation?');
    const record = await readHold(work, id);
    const { settings, address, contact_details } = (await work.records.get(facility, record.facility.facility_id))!;
    const eventId = record.event?.event_id;
    const ofEvent = {
      'event.event_id': String(eventId),
      'enterprise.enterprise_id': String(record.enterprise.enterprise_id),
    };
    const eventsData = eventId ? await unlessRefused(readRecord(served(work, event), eventId, {}, work)) : undefined;
    const registered = eventsData && (await unlessRefused(listRecords(served(work, eventRegistration), ofEvent, work)));
    return {
      ...record,
      address,
      facilityInfo: { ...record.facility, _id: record.facility.facility_id, settings, address },
      contactsDetails: { phone: contact_details?.phone, phone_country_code: contact_details?.phone_country_code },
      eventsData,
      eventRegistrationsData: registered?.rows ?? [],
    };
  },
};
