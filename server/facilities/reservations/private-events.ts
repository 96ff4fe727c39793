import { isPublicEvent } from '../../../domain/events/event-rules.ts';
import { event, type Event } from '../../../domain/events/event.ts';
import { reservation } from '../../../domain/facilities/reservations/reservation.ts';
import { visitorHistory } from '../../../domain/facilities/visitors/visitor-history.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import { openAmong } from '../../engine/records/access.ts';
import type { OtherWritten } from '../../engine/records/hooks.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';

interface OfEvent {
  event?: { event_id: number; event_name: string } | null;
}

/** What is kept for a private event doesn't store its name, which everybody could search and sort by. */
export const storedName = (one: Event): string => (isPublicEvent(one) ? one.event_name : '');

/** Adds the names of private events for those who can open them. The others don't learn that there is one. */
export async function namePrivateEvents(work: Work, records: readonly OfEvent[]): Promise<void> {
  const unnamed = records.filter((one) => one.event?.event_name === '');
  if (!unnamed.length) return;
  const events = await work.records.find(event, { path: '_id', is: unnamed.map((one) => one.event!.event_id) });
  const open = await openAmong(work.server.collection(event.path)!, work, events);
  const names = new Map(events.filter(({ _id }) => open.has(_id)).map((one) => [one._id, one.event_name]));
  for (const one of unnamed) {
    const event_name = names.get(one.event!.event_id);
    one.event = event_name ? { ...one.event!, event_name } : null;
  }
}

async function forgetNames({ records }: Work, core: CoreOf<OfEvent>, closed: number[]): Promise<void> {
  for (const one of await records.find(core, { path: 'event.event_id', is: closed }))
    await records.updateQuietly(core, one._id, { event: { ...one.event!, event_name: '' } });
}

/** Reservations have just been given the new name of an event that was renamed. */
export async function forgetNewName({ core, record, work }: OtherWritten): Promise<void> {
  if (core.path === event.path && !isPublicEvent(record as Event)) await forgetNames(work, reservation, [record._id]);
}

// Earlier versions stored them.
export default seed('names of private events', 17, async ({ work }) => {
  const closed = await work.records.ids(event, { not: { path: 'privacy_type.lookup_name', is: 'PUBLIC' } });
  for (const core of [reservation, visitorHistory]) await forgetNames(work, core, closed);
});
