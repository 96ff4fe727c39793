import { eventRegistration } from '../../domain/events/event-registration.ts';
import { listOrderOf } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import type { LookupRef } from '../../domain/records/references.ts';
import { missing, notValid } from '../engine/http/refusal.ts';
import { cleanBody } from '../engine/records/clean-body.ts';
import type { Action } from '../engine/records/collection.ts';
import { keepRooms, releaseRooms } from '../facilities/index.ts';
import { checkFacility, minutesAsked, timesOf } from './event-checks.ts';
import { tellEverybody } from './event-notices.ts';
import { callerAsPerson, holdOwnRegistration, newRegistration } from './own-registrations.ts';

async function reasonIn(body: Record<string, unknown>, name: 'reason_cancel' | 'reason_extend'): Promise<LookupRef> {
  const reason = (await cleanBody(event, { [name]: body[name] }, [], false))[name] as LookupRef | undefined;
  if (!reason) throw missing(name);
  return { lookup_id: Number(reason.lookup_id), lookup_name: String(reason.lookup_name) };
}

export const eventActions: Record<string, Action<Event>> = {
  /** The new end follows from the new duration, and registration stays open until then. */
  extend: {
    async run({ work, record, body }) {
      const before = record!;
      const minutes = minutesAsked(body);
      if (!(minutes > before.duration)) throw notValid('duration');
      const times = timesOf(before.start_datetime, minutes, work.now);
      await checkFacility(work, { ...before, ...times });
      const stored = await work.records.update(event, before._id, {
        ...times,
        extend_time: times.end_datetime,
        registration_close_datetime: times.end_datetime,
        reason_extend: await reasonIn(body, 'reason_extend'),
      });
      await keepRooms(work, stored, before);
      await tellEverybody(work, stored, 'extended');
      return stored;
    },
  },
  cancel: {
    async run({ work, record, body }) {
      const stored = await work.records.update(event, record!._id, {
        is_canceled: true,
        reason_cancel: await reasonIn(body, 'reason_cancel'),
        list_order: listOrderOf({ ...record!, is_canceled: true }, work.now),
      });
      await releaseRooms(work, stored);
      await tellEverybody(work, stored, 'canceled');
      return stored;
    },
  },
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
