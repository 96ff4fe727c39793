import type { Event } from '../../../domain/events/event.ts';
import { starIdOf } from '../../../domain/sports/teams/squad-member.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import type { Work } from '../../engine/work.ts';
import { tellEverybody } from '../../events/index.ts';

/** Tells those whom an event's notices reach, and the host's own people in the line-ups. */
export async function tellMatch(work: Work, match: Event, notice: 'canceled' | 'moved'): Promise<void> {
  const entries = await work.records.find(eventParticipant, {
    all: [
      { path: 'iot_event.iot_event_id', is: match._id },
      { path: 'team.enterprise.enterprise_id', is: match.enterprise.enterprise_id },
      { path: 'is_enabled', is: true },
    ],
  });
  const playing = entries.flatMap(({ stars }) => stars.filter(({ is_active }) => is_active).map(starIdOf));
  await tellEverybody(work, match, notice, playing);
}
