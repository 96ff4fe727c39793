import { endAfter } from '../../../domain/dates/time-window.ts';
import { event } from '../../../domain/events/event.ts';
import { reservation, type ReservationState } from '../../../domain/facilities/reservations/reservation.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { inState } from '../../engine/records/transitions.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../../social/index.ts';
import { timesOf } from './booking-checks.ts';

/** Without an hour (UTC) it has just begun. */
type When = readonly [days: number, hour: number | undefined, minutes: number];
type Story = readonly [code: string, by: string, when: When, state: ReservationState, notes: string, serves?: string];

/** Open bookings keep events out, and move with the day of the first start: none is in a hall, a lab or F06. */
const STORIES: Readonly<Record<number, readonly Story[]>> = {
  1: [
    ['F07', 'ridge.member', [0, undefined, 240], 'CHECKED_IN', 'Study group for the exams.'],
    ['F07', 'ridge.member', [1, 9, 60], 'RESERVED', 'Planning the charity run.'],
    ['F07', 'ridge.coach', [1, 11, 45], 'RESERVED', 'Going through the match video with the captains.'],
    ['F05', 'ridge.athlete', [3, 10, 90], 'RESERVED', 'Painting the banner for sports day.'],
    ['F03', 'ridge.admin', [6, 12, 180], 'RESERVED', 'Cloakroom and refreshments.', 'Open evening'],
    ['F07', 'ridge.member', [-3, 9, 60], 'CLOSED', 'Student council.'],
    ['F02', 'ridge.member', [2, 8, 120], 'CANCELLED', 'Editing the yearbook.'],
  ],
  3: [
    ['F09', 'harbour.admin', [0, undefined, 240], 'CHECKED_IN', 'Quarterly review.'],
    ['F05', 'harbour.employee', [1, 8, 120], 'RESERVED', 'Design review with the supplier.'],
    ['F07', 'harbour.employee', [-2, 13, 30], 'CLOSED', 'Call with a customer.'],
  ],
};

export default seed('reservations', 45, async ({ work, add, enterprise, lookup, daysFromNow }) => {
  for (const [id, stories] of Object.entries(STORIES)) {
    const there = { path: 'enterprise.enterprise_id', is: Number(id) };
    const cast = await demoCommunity(work, Number(id));
    const places = await work.records.find(facility, there);
    const events = await work.records.find(event, there);
    for (const [code, by, [days, hour, minutes], state, notes, serves] of stories) {
      const { _id, facility_name, branch, facility_type } = places.find((one) => one.facility_code === code)!;
      const served = events.find(({ event_name }) => event_name === serves);
      const start_datetime = daysFromNow(days, hour ?? work.now.getUTCHours());
      const end_datetime = endAfter(start_datetime, minutes)!;
      await add(reservation, {
        enterprise: enterprise(Number(id)),
        facility: { facility_id: _id, facility_name },
        branch,
        facility_type,
        is_transactable: true,
        event: served && { event_id: served._id, event_name: served.event_name },
        reserved_by: cast.named(by),
        created_by: cast.author(by),
        ...timesOf({ start_datetime, end_datetime }),
        ...(await inState(work, reservation, state)),
        usage_in_mins: state === 'CLOSED' ? minutes : 0,
        ...((state === 'CHECKED_IN' || state === 'CLOSED') && { check_in_datetime: start_datetime }),
        ...(state === 'CLOSED' && { check_out_datetime: end_datetime }),
        ...(state === 'CANCELLED' && { reason_cancel: lookup('REASONS_RESERVATION_CANCEL', 'PLANS_CHANGED') }),
        notes,
        is_enabled: true,
      });
    }
  }
});
