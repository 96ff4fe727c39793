import { endAfter, minutesBetween } from '../../../domain/dates/time-window.ts';
import { reservation, type FacilityReservation } from '../../../domain/facilities/reservations/reservation.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { job } from '../../engine/jobs/job.ts';
import { inState } from '../../engine/records/transitions.ts';
import type { Work } from '../../engine/work.ts';
import { isOpen } from './booking-checks.ts';
import { limitsOf } from './booking-limits.ts';

/**
 * Nobody can check in or out after the end. One that nobody has checked in to lapses before that: when the grace period
 * after its start has run out, or after its last change, if that came later.
 */
function closesAt(one: FacilityReservation, graceMinutes = 0): string {
  if (one.check_in_datetime || !graceMinutes) return one.end_datetime;
  const begun = one.updatedAt > one.start_datetime ? one.updatedAt : one.start_datetime;
  const lapses = endAfter(begun, graceMinutes)!;
  return lapses < one.end_datetime ? lapses : one.end_datetime;
}

export async function closeOverdue(work: Work): Promise<void> {
  const { records } = work;
  const now = work.now.toISOString();
  for (const one of await records.find(reservation, { all: [isOpen, { path: 'start_datetime', to: now }] })) {
    const place = await records.get(facility, one.facility.facility_id);
    const { graceMinutes } = place ? await limitsOf(work, place) : {};
    if (closesAt(one, graceMinutes) > now) continue;
    await records.update(reservation, one._id, {
      ...(await inState(work, reservation, 'CLOSED')),
      ...(one.check_in_datetime && {
        check_out_datetime: one.end_datetime,
        usage_in_mins: minutesBetween(one.check_in_datetime, one.end_datetime) ?? 0,
      }),
    });
  }
}

export default job('close overdue reservations', 60, (server) => server.write(server.itself, closeOverdue));
