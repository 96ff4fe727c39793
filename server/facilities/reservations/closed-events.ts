import { event } from '../../../domain/events/event.ts';
import { openAmong } from '../../engine/records/access.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Hidden } from '../../engine/records/hooks.ts';
import { oversees, whereCallerIs } from '../../engine/records/where-caller.ts';
import type { Work } from '../../engine/work.ts';

interface OfEvent {
  event?: { event_id: number; event_name?: string } | null;
}

const openEvents = async (work: Work, asked: Condition): Promise<ReadonlySet<number>> =>
  openAmong(work.server.collection(event.path)!, work, await work.records.find(event, asked));

/** What is kept for an event names it to those only who can open it. */
export async function withoutClosedEvents(work: Work, records: readonly OfEvent[]): Promise<void> {
  const open = await openEvents(work, { path: '_id', is: records.flatMap((one) => one.event?.event_id ?? []) });
  for (const one of records) if (one.event?.event_id && !open.has(one.event.event_id)) delete one.event;
}

/** A text search finds what is kept for the events that the caller can open. */
export const ofOpenEvents = async ({ work, text }: { work: Work; text: string }): Promise<Condition> => ({
  path: 'event.event_id',
  is: [...(await openEvents(work, { all: [whereCallerIs(work, 'external'), { path: 'event_name', contains: text }] }))],
});

/** Lists are asked about the names by those only who see all events: others could find them out letter by letter. */
export const unlessSeesAllEvents = async <T>({ work, record, listedIn }: Hidden<T>) =>
  record || (await oversees(work, listedIn, 'EVENTS', 'EDIT')) ? [] : (['event.event_name'] as const);
