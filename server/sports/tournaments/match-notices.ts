import type { Event } from '../../../domain/events/event.ts';
import { starIdOf } from '../../../domain/sports/teams/squad-member.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import type { Work } from '../../engine/work.ts';

/** The host's own people in the line-ups hear what those hear whom an event's notices reach. */
export async function playersOf(work: Work, match: Pick<Event, '_id' | 'enterprise'>): Promise<number[]> {
  const entries = await work.records.find(eventParticipant, {
    all: [
      { path: 'iot_event.iot_event_id', is: match._id },
      { path: 'team.enterprise.enterprise_id', is: match.enterprise.enterprise_id },
      { path: 'is_enabled', is: true },
    ],
  });
  return entries.flatMap(({ stars }) => stars.filter(({ is_active }) => is_active).map(starIdOf));
}
