import { event } from '../../../domain/events/event.ts';
import { eventStatsOf, playerIdOf } from '../../../domain/sports/statistics/event-stats.ts';
import type { SportFigures } from '../../../domain/sports/statistics/sport-figures.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import { readable } from '../../engine/records/access.ts';
import { readListRequest, type Query } from '../../engine/records/list-request.ts';
import type { Work } from '../../engine/work.ts';

const PAGE = 9;

/** The entries of a team (`team_id`) or a player (`user_profile_id`) that have figures in a category, latest first. */
export async function playedMatches(figures: SportFigures, work: Work, query: Query) {
  const { records, server } = work;
  const stats = eventStatsOf(figures);
  const [teamId, playerId] = [Number(query['team_id']), Number(query['user_profile_id'])];
  if (!teamId && !playerId) throw badRequest('Missing: team_id or user_profile_id');
  const inSight = await readable(server.collection(stats.path)!, work, query['enterprise.enterprise_id'], false, query);
  const ofPlayer = { all: [inSight, { path: 'tournament_event_stats.user_profile_id', is: playerId }] };
  // Who has left a line-up since keeps the figures, so they tell of a player's matches.
  const whose = playerId
    ? { path: 'iot_event.iot_event_id', is: await records.idsAt(stats, ofPlayer, 'tournament_event_id') }
    : { path: 'team.team_id', is: teamId };
  const entries = await records.find(eventParticipant, { all: [whose, { path: 'is_enabled', is: true }] });
  const stored = await records.find(stats, {
    all: [
      inSight,
      { path: 'tournament_event_id', is: entries.map(({ iot_event }) => iot_event.iot_event_id) },
      ...(figures.categories[''] ? [] : [{ path: 'event_stat_type', is: query['event_stat_type'] ?? '' }]),
    ],
  });
  const withFigures = new Set(
    stored
      .flatMap((record) => record.tournament_event_stats)
      .filter((row) => !playerId || playerIdOf(row) === playerId)
      .map((row) => row.tournament_event_team_id),
  );
  const matches = await records.find(event, { path: '_id', is: stored.map((one) => one.tournament_event_id) });
  const starts = new Map(matches.map(({ _id, start_datetime }) => [_id, start_datetime]));
  const played = entries
    .filter(({ _id }) => withFigures.has(_id))
    .map(({ _id, iot_event }) => ({ _id, iot_event, start_datetime: starts.get(iot_event.iot_event_id) ?? '' }))
    .sort((a, b) => b.start_datetime.localeCompare(a.start_datetime) || b._id - a._id);
  const skip = (readListRequest(query).page - 1) * PAGE;
  return { rows: played.slice(skip, skip + PAGE), totalCount: played.length, pages: Math.ceil(played.length / PAGE) };
}
