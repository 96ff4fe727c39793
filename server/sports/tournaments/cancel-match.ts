import { listOrderOf } from '../../../domain/events/event-rules.ts';
import { event, type Event } from '../../../domain/events/event.ts';
import type { Work } from '../../engine/work.ts';
import { tellEverybody } from '../../events/index.ts';
import { releaseRooms } from '../../facilities/index.ts';
import { playersOf } from './match-notices.ts';

/** Frees its rooms and tells everybody concerned. */
export async function cancelMatch(work: Work, match: Pick<Event, '_id'> & Partial<Event>): Promise<Event> {
  const list_order = listOrderOf({ ...match, is_canceled: true } as Event, work.now);
  const stored = await work.records.update(event, match._id, { is_canceled: true, list_order });
  await releaseRooms(work, stored);
  await tellEverybody(work, stored, 'canceled', await playersOf(work, stored));
  return stored;
}

/** Of a tournament that is called off: a match that is being played says so, too. */
export async function cancelOpenMatches(work: Work, tournamentId: number): Promise<void> {
  const open = await work.records.find(event, {
    all: [
      { path: 'tournament.tournament_id', is: tournamentId },
      { path: 'is_canceled', is: false },
      { path: 'end_datetime', from: work.now.toISOString() },
    ],
  });
  for (const match of open) await cancelMatch(work, match);
}
