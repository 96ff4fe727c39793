import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { eventRegistration } from '../../../domain/events/event-registration.ts';
import { event, type Event } from '../../../domain/events/event.ts';
import { reservation } from '../../../domain/facilities/reservations/reservation.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import type { BuildingLocation } from '../../../domain/facilities/sites/locating.ts';
import { unlessRefused } from '../../engine/http/refusal.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { buildingIdOf } from './building-files.ts';
import { closedAmong } from './facility-tree.ts';

const NOWHERE: BuildingLocation = { buildingCode: '' };

/** Has a building code only when that building's published file shows the facility's floor. */
export async function locationOf(work: Work, one: Facility): Promise<BuildingLocation> {
  const { records } = work;
  const point = { facilityId: one._id, facilityCoordinates: one.address?.geo_coordinates };
  if ((await closedAmong(work, [one])).size) return { ...NOWHERE, ...point, is_closed: true };
  const floor = one.floor_plan_facilityObj ? await records.get(facility, one.floor_plan_facilityObj) : undefined;
  const building = floor && (await records.get(facility, buildingIdOf(floor)));
  if (!building) return { ...NOWHERE, ...point };
  return {
    buildingCode: building.facility_code,
    currentFloor: floor.facility_name,
    currentFloorId: floor._id,
    ...point,
  };
}

async function readable(work: Work, path: string, id: number): Promise<object | undefined> {
  const collection = work.server.areas.all('collection').find((one) => !one.servedAs && one.core.path === path)!;
  return unlessRefused(findReadable(collection, id, work));
}

/** A person is where they are checked in, at a running event or else in a room, for those who may read that record. */
async function placeOfPerson(work: Work, profileId: number): Promise<Facility | undefined> {
  const now = work.now.toISOString();
  const registrations = await work.records.find(eventRegistration, {
    path: 'user_profile.user_profile_id',
    is: profileId,
  });
  for (const { _id, event: named, check_in_datetime, check_out_datetime } of registrations) {
    if (!check_in_datetime || check_out_datetime || !(await readable(work, eventRegistration.path, _id))) continue;
    const held = (await readable(work, event.path, named.event_id)) as Event | undefined;
    if (!held?.facility || held.is_canceled || held.end_datetime <= now) continue;
    const place = await work.records.get(facility, held.facility.facility_id);
    if (place) return place;
  }
  const all = [
    { path: 'reserved_by.user_profile_id', is: profileId },
    { path: 'reservation_status.lookup_name', is: 'CHECKED_IN' },
    { path: 'end_datetime', from: now },
  ];
  const booked = await work.records.first(reservation, { all });
  if (!booked || !(await readable(work, reservation.path, booked._id))) return undefined;
  return work.records.get(facility, booked.facility.facility_id);
}

export async function locationOfPerson(work: Work, profileId: number): Promise<BuildingLocation> {
  const place = await placeOfPerson(work, profileId);
  const profile = place && (await work.records.get(userProfile, profileId));
  if (!profile) return NOWHERE;
  const account = await work.records.get(userAccount, accountIdOf(profile));
  return { ...(await locationOf(work, place)), person: personOf(profile, account) };
}
