import { minutesBetween } from '../../../domain/dates/time-window.ts';
import { event } from '../../../domain/events/event.ts';
import {
  reservation,
  RESERVATION_REFUSALS,
  type FacilityReservation,
} from '../../../domain/facilities/reservations/reservation.ts';
import { given, missing, ruleBroken } from '../../engine/http/refusal.ts';
import { collection, type Action, type Draft, action } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { checkBooking, checkEarlyWindow, timesOf } from './booking-checks.ts';
import { forgetNewName, namePrivateEvents, storedName } from './private-events.ts';
import { tellHolder, tellOfRemoval } from './reservation-notices.ts';
import { maplocate } from './room-holds.ts';

async function completeBooking(draft: Draft<FacilityReservation>, work: Work, before?: FacilityReservation) {
  Object.assign(draft, timesOf({ ...before, ...draft } as FacilityReservation));
  const place = await checkBooking(work, { ...before, ...draft } as FacilityReservation, before);
  const { branch, facility_type } = place;
  const served = !before && draft.event && (await work.records.get(event, draft.event.event_id));
  if (served) draft.event!.event_name = storedName(served);
  if (!before) Object.assign(draft, { branch, facility_type, is_transactable: true, usage_in_mins: 0 });
}

const extend: Action<FacilityReservation> = action({
  takes: ['end_datetime', 'reason_extend', 'notes', 'is_enabled'],
  async run({ work, record, values }) {
    const before = given(record);
    const changes: Draft<FacilityReservation> = { ...values };
    if (!changes.reason_extend) throw missing('reason_extend');
    const added = minutesBetween(before.end_datetime, changes.end_datetime);
    if (!added) throw ruleBroken(RESERVATION_REFUSALS.NOT_LATER, 'Not a later end');
    await completeBooking(changes, work, before);
    const extended = await work.records.update(reservation, before._id, {
      ...changes,
      extend_time: (before.extend_time ?? 0) + added,
      registration_close_datetime: changes.end_datetime,
    });
    await tellHolder({ record: extended, work, before });
    return extended;
  },
});

export default collection(reservation, {
  sort: 'start_datetime$1',
  sortAs: { statusDisplay: 'reservation_status.lookup_name' },
  beforeWrite: ({ draft, work, before }) => completeBooking(draft, work, before),
  onTransition: {
    checkin: ({ work, before }) => checkEarlyWindow(work, before),
    checkout({ draft: changes, work, before }) {
      changes.usage_in_mins = minutesBetween(before.check_in_datetime, work.now) ?? 0;
    },
    cancel({ draft: changes }) {
      if (!changes.reason_cancel) throw missing('reason_cancel');
    },
  },
  afterWrite: tellHolder,
  afterRemove: tellOfRemoval,
  otherWritten: forgetNewName,
  present: ({ records, work }) => namePrivateEvents(work, records),
  actions: { extend },
  reads: { maplocate },
});
