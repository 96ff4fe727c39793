import { minutesBetween } from '../../../domain/dates/time-window.ts';
import type { Event } from '../../../domain/events/event.ts';
import { reservation } from '../../../domain/facilities/reservations/reservation.ts';
import { inState } from '../../engine/records/transitions.ts';
import { unlessRefused } from '../../engine/http/refusal.ts';
import type { Work } from '../../engine/work.ts';
import { checkBooking, isOpen, timesOf } from './booking-checks.ts';

/** A match is an event too, which its reservations name by another field. */
const serving = ({ records }: Work, { _id }: Event) =>
  records.find(reservation, {
    all: [{ any: ['event.event_id', 'iot_event.iot_event_id'].map((path) => ({ path, is: _id })) }, isOpen],
  });

const shifted = (moment: string, from: string, to: string) =>
  new Date(Date.parse(moment) + Date.parse(to) - Date.parse(from)).toISOString();

/** A canceled event gives its rooms back. Anyone who is in one already checks out as usual. */
export async function releaseRooms(work: Work, canceled: Event): Promise<void> {
  for (const one of await serving(work, canceled))
    if (!one.check_in_datetime)
      await work.records.update(reservation, one._id, await inState(work, reservation, 'CANCELLED'));
}

/** Rooms follow an event to its new time, where they are free then. */
export async function moveRooms(work: Work, moved: Event, before: Event): Promise<void> {
  for (const one of await serving(work, moved)) {
    if (one.check_in_datetime) continue;
    const start_datetime = shifted(one.start_datetime, before.start_datetime, moved.start_datetime);
    const end_datetime = shifted(one.end_datetime, before.end_datetime, moved.end_datetime);
    if (end_datetime <= start_datetime || (start_datetime === one.start_datetime && end_datetime === one.end_datetime))
      continue;
    const times = timesOf({ start_datetime, end_datetime });
    if (await unlessRefused(checkBooking(work, { ...one, ...times }, one)))
      await work.records.update(reservation, one._id, times);
  }
}

/** A room that was booked until the event's end is kept until its new one, where the facility can take that. */
export async function keepRooms(work: Work, extended: Event, before: Event): Promise<void> {
  const { end_datetime } = extended;
  for (const one of await serving(work, extended)) {
    if (one.end_datetime < before.end_datetime || one.end_datetime >= end_datetime) continue;
    const times = timesOf({ start_datetime: one.start_datetime, end_datetime });
    if (!(await unlessRefused(checkBooking(work, { ...one, ...times }, one)))) continue;
    const extend_time = (one.extend_time ?? 0) + minutesBetween(one.end_datetime, end_datetime)!;
    await work.records.update(reservation, one._id, { ...times, extend_time });
  }
}
