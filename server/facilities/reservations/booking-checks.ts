import { durationParts } from '../../../domain/dates/duration.ts';
import { minutesBetween } from '../../../domain/dates/time-window.ts';
import { event, YEAR_IN_MINUTES } from '../../../domain/events/event.ts';
import {
  isReservable,
  OPEN_STATES,
  reservation,
  RESERVATION_REFUSALS as REFUSALS,
  type FacilityReservation,
} from '../../../domain/facilities/reservations/reservation.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { notValid, ruleBroken } from '../../engine/http/refusal.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';
import { closedAmong } from '../sites/facility-tree.ts';
import { limitsOf, type BookingLimits } from './booking-limits.ts';

const MINUTE = 60_000;
const DAY = 86_400_000;

type Span = Pick<FacilityReservation, 'start_datetime' | 'end_datetime'>;

export const isOpen: Condition = { path: 'reservation_status.lookup_name', is: OPEN_STATES };

export const holdsItsRoom: Condition = {
  all: [
    { path: 'event_location_type.lookup_name', is: 'INTERNAL' },
    { path: 'is_canceled', is: false },
  ],
};

/** One span may begin exactly where another ends. */
const during = (facilityId: number, { start_datetime, end_datetime }: Span): Condition => ({
  all: [
    { path: 'facility.facility_id', is: facilityId },
    { path: 'start_datetime', to: end_datetime },
    { path: 'end_datetime', from: new Date(Date.parse(start_datetime) + 1).toISOString() },
  ],
});

export const servedBy = (one: FacilityReservation) => one.event?.event_id ?? one.iot_event?.iot_event_id;

/** All that follows from a start and an end. */
export function timesOf({ start_datetime, end_datetime }: Span) {
  const minutes = minutesBetween(start_datetime, end_datetime);
  if (!minutes || minutes > YEAR_IN_MINUTES) throw notValid('end_datetime');
  return {
    start_datetime,
    end_datetime,
    extended_end_datetime: end_datetime,
    duration_in_mins: minutes,
    extended_duration_in_mins: String(minutes),
    ...durationParts(minutes),
  };
}

/** Whether a reservation other than those made for this event holds the facility. Lock the facility first. */
export async function isReserved(work: Work, facilityId: number, span: Span, eventId?: number): Promise<boolean> {
  const rivals = await work.records.find(reservation, { all: [during(facilityId, span), isOpen] });
  return rivals.some((one) => eventId === undefined || servedBy(one) !== eventId);
}

async function isTaken({ records }: Work, wanted: FacilityReservation): Promise<boolean> {
  const overlaps = during(wanted.facility.facility_id, wanted);
  const other = (id = 0): Condition => ({ not: { path: '_id', is: id } });
  return !!(
    (await records.first(reservation, { all: [overlaps, isOpen, other(wanted._id)] })) ??
    (await records.first(event, { all: [overlaps, holdsItsRoom, other(servedBy(wanted))] }))
  );
}

async function checkCount(work: Work, wanted: FacilityReservation, limits: BookingLimits): Promise<void> {
  const serves = servedBy(wanted) !== undefined;
  const most = serves ? limits.serving : limits.plain;
  if (!most) return;
  const holder = wanted.reserved_by.user_profile_id;
  // The facility's lock does not cover bookings of several rooms at once.
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`reservations of ${holder}`]);
  const held = await work.records.find(reservation, {
    all: [
      { path: 'enterprise.enterprise_id', is: wanted.enterprise.enterprise_id },
      { path: 'reserved_by.user_profile_id', is: holder },
      { path: 'end_datetime', from: work.now.toISOString() },
      isOpen,
    ],
  });
  if (held.filter((one) => (servedBy(one) !== undefined) === serves).length >= most)
    throw ruleBroken(REFUSALS.TOO_MANY, 'Too many reservations', most);
}

/** Refuses what would take place in a closed facility, or inside a closed floor, building or branch. */
export async function checkOpen(work: Work, place: Facility): Promise<void> {
  if ((await closedAmong(work, [place])).size)
    throw ruleBroken(REFUSALS.NOT_RESERVABLE, 'Not open', place.facility_name);
}

/** Refuses a booking that the facility can't take, and returns the facility, locked until the booking is stored. */
export async function checkBooking(
  work: Work,
  wanted: FacilityReservation,
  before?: FacilityReservation,
): Promise<Facility> {
  const place = (await work.records.hold(facility, wanted.facility.facility_id))!;
  const limits = await limitsOf(work, place);
  const { daysAhead, hours } = limits;
  const now = work.now.getTime();
  const hasMoved = wanted.start_datetime !== before?.start_datetime;
  // What was booked before the place was closed stays, and can still be described or shortened.
  if (hasMoved || wanted.end_datetime > before!.end_datetime) {
    if (!isReservable(place)) throw ruleBroken(REFUSALS.NOT_RESERVABLE, 'Not reservable', place.facility_name);
    await checkOpen(work, place);
  }
  if (Date.parse(wanted.end_datetime) <= now) throw ruleBroken(REFUSALS.IN_THE_PAST, 'In the past');
  if (hasMoved && daysAhead && Date.parse(wanted.start_datetime) > now + daysAhead * DAY)
    throw ruleBroken(REFUSALS.TOO_FAR_AHEAD, 'Too far ahead', daysAhead);
  if (hours && wanted.duration_in_mins > hours * 60) throw ruleBroken(REFUSALS.TOO_LONG, 'Too long', hours);
  if (await isTaken(work, wanted)) throw ruleBroken(REFUSALS.PLACE_TAKEN, 'The facility is taken', place.facility_name);
  if (!before) await checkCount(work, wanted, limits);
  return place;
}

export async function checkEarlyWindow(work: Work, one: FacilityReservation): Promise<void> {
  const { earlyMinutes } = await limitsOf(work, (await work.records.get(facility, one.facility.facility_id))!);
  if (earlyMinutes !== undefined && work.now.getTime() < Date.parse(one.start_datetime) - earlyMinutes * MINUTE)
    throw ruleBroken(REFUSALS.TOO_EARLY, 'Too early to check in', earlyMinutes);
}
