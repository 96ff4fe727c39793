import { endAfter, minutesBetween } from '../../../domain/dates/time-window.ts';
import { reservation } from '../../../domain/facilities/reservations/reservation.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { job } from '../../engine/jobs/job.ts';
import { inState } from '../../engine/records/transitions.ts';
import { NOBODY } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { isOpen } from './booking-checks.ts';
import { limitsOf } from './booking-limits.ts';

/** Nobody can check out after the end, so what is still open when the grace period has run out is closed here. */
export async function closeOverdue(work: Work): Promise<void> {
  const { records } = work;
  const now = work.now.toISOString();
  for (const one of await records.find(reservation, { all: [isOpen, { path: 'end_datetime', to: now }] })) {
    const place = await records.get(facility, one.facility.facility_id);
    const { graceMinutes = 0 } = place ? await limitsOf(work, place) : {};
    if (endAfter(one.end_datetime, graceMinutes)! > now) continue;
    await records.update(reservation, one._id, {
      ...(await inState(work, reservation, 'CLOSED')),
      ...(one.check_in_datetime && {
        check_out_datetime: one.end_datetime,
        usage_in_mins: minutesBetween(one.check_in_datetime, one.end_datetime) ?? 0,
      }),
    });
  }
}

export default job('close overdue reservations', 60, (server) => server.write(NOBODY, closeOverdue));
