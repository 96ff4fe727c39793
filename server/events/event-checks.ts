import { durationMinutes, durationParts } from '../../domain/dates/duration.ts';
import { endAfter, minutesBetween } from '../../domain/dates/time-window.ts';
import { EVENT_REFUSALS, listOrderOf } from '../../domain/events/event-rules.ts';
import { event, YEAR_IN_MINUTES, type Event } from '../../domain/events/event.ts';
import { facility } from '../../domain/facilities/sites/facility.ts';
import { notValid, ruleBroken } from '../engine/http/refusal.ts';
import type { Work } from '../engine/work.ts';
import { checkOpen, isReserved } from '../facilities/index.ts';
import { generalOptionsOf } from '../admin/config/general-options.ts';

export const USUAL_MINUTES = 120;
const USUAL_COORDINATORS = 5;
const DAY = 86_400_000;

/** The length that a body asks for, in whichever way it names one. */
export const minutesAsked = (body: Partial<Event>): number =>
  Number(body.duration) || durationMinutes(body) || (minutesBetween(body.start_datetime, body.end_datetime) ?? 0);

/** All that follows from an event's start and length. */
export function timesOf(start_datetime: string, asked: number, now: Date) {
  const duration = Math.round(asked) || USUAL_MINUTES;
  if (!(duration > 0 && duration <= YEAR_IN_MINUTES)) throw notValid('duration');
  const times = { start_datetime, end_datetime: endAfter(start_datetime, duration)! };
  return { ...times, duration, ...durationParts(duration), list_order: listOrderOf(times, now) };
}

export async function checkCoordinators(work: Work, { enterprise, coordinators }: Event): Promise<void> {
  const most =
    Number((await generalOptionsOf(work, enterprise.enterprise_id))?.eventsCoordinator) || USUAL_COORDINATORS;
  if ((coordinators?.length ?? 0) > most)
    throw ruleBroken(EVENT_REFUSALS.TOO_MANY_COORDINATORS, 'Too many coordinators', most);
}

/** Refuses a closed facility, a time that its own windows don't allow, or one at which it is taken. */
export async function checkFacility(work: Work, wanted: Event, isFirst = true): Promise<void> {
  if (wanted.event_location_type.lookup_name !== 'INTERNAL' || !wanted.facility) return;
  // Locked, so that two events can't take it at once.
  const place = await work.records.hold(facility, wanted.facility.facility_id);
  if (place) await checkOpen(work, place);
  const { advanced_reservation_window_in_days: days, max_reservation_window_in_hrs: hours } = place?.settings ?? {};
  if (isFirst && days && Date.parse(wanted.start_datetime) > work.now.getTime() + days * DAY)
    throw ruleBroken(EVENT_REFUSALS.TOO_FAR_AHEAD, 'Too far ahead', days);
  if (hours && wanted.duration > hours * 60) throw ruleBroken(EVENT_REFUSALS.TOO_LONG, 'Too long', hours);
  const other = await work.records.first(event, {
    all: [
      { path: 'facility.facility_id', is: wanted.facility.facility_id },
      { path: 'event_location_type.lookup_name', is: 'INTERNAL' },
      { path: 'start_datetime', to: wanted.end_datetime },
      { path: 'end_datetime', from: endAfter(wanted.start_datetime, 1)! },
      { path: 'is_canceled', is: false },
      { not: { path: '_id', is: wanted._id ?? 0 } },
    ],
  });
  if (other || (await isReserved(work, wanted.facility.facility_id, wanted, wanted._id)))
    throw ruleBroken(EVENT_REFUSALS.PLACE_TAKEN, 'The facility is taken', wanted.facility.facility_name);
}
