import { datetime, lookup, number } from '../../domain/records/fields.ts';
import { eventRegistration } from '../../domain/events/event-registration.ts';
import { listOrderOf } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import { missing, notValid } from '../engine/http/refusal.ts';
import { action, type Action } from '../engine/records/collection.ts';
import { keepRooms, releaseRooms } from '../facilities/index.ts';
import { checkFacility, minutesAsked, timesOf } from './event-checks.ts';
import { tellEverybody } from './event-notices.ts';
import { callerAsPerson, holdOwnRegistration, newRegistration } from './own-registrations.ts';

export const eventActions: Record<string, Action<Event>> = {
  /** The new end follows from the new duration, and registration stays open until then. */
  extend: action({
    takes: {
      duration: number(),
      days: number({ decimals: true }),
      hours: number({ decimals: true }),
      minutes: number(),
      end_datetime: datetime(),
      reason_extend: lookup('REASONS_EVENT_CANCEL', { required: true }),
    },
    async run({ work, record, values }) {
      const before = record!;
      const minutes = minutesAsked({ ...values, start_datetime: before.start_datetime });
      if (!(minutes > before.duration)) throw notValid('duration');
      const times = timesOf(before.start_datetime, minutes, work.now);
      await checkFacility(work, { ...before, ...times });
      const stored = await work.records.update(event, before._id, {
        ...times,
        extend_time: times.end_datetime,
        registration_close_datetime: times.end_datetime,
        reason_extend: values.reason_extend,
        ...(!before.is_enabled && { moved_while_off: true }),
      });
      await keepRooms(work, stored, before);
      if (stored.is_enabled) await tellEverybody(work, stored, 'extended');
      return stored;
    },
  }),
  cancel: action({
    takes: ['reason_cancel'],
    async run({ work, record, values: { reason_cancel } }) {
      if (!reason_cancel) throw missing('reason_cancel');
      const stored = await work.records.update(event, record!._id, {
        is_canceled: true,
        reason_cancel,
        list_order: listOrderOf({ ...record!, is_canceled: true }, work.now),
      });
      await releaseRooms(work, stored);
      await tellEverybody(work, stored, 'canceled');
      return stored;
    },
  }),
  checkin: {
    async run({ work, record }) {
      const own = await holdOwnRegistration(work, record!._id);
      // The owner needs no seat of their own to be there.
      const marked = {
        ...newRegistration(record!, callerAsPerson(work), 'is_active'),
        check_in_datetime: work.now.toISOString(),
      };
      await (own
        ? work.records.update(eventRegistration, own._id, marked)
        : work.records.insert(eventRegistration, marked));
      return work.records.get(event, record!._id);
    },
  },
  checkout: {
    async run({ work, record }) {
      const own = await holdOwnRegistration(work, record!._id);
      await work.records.update(eventRegistration, own!._id, { check_out_datetime: work.now.toISOString() });
      return record;
    },
  },
};
