import { event } from '../../../domain/events/event.ts';
import {
  byPlayer,
  eventStatsOf,
  playerIdOf,
  playerKeyOf,
  STAT_PATH,
  type EventStats,
  type PlayerStats,
} from '../../../domain/sports/statistics/event-stats.ts';
import { OF_ONE_MATCH } from '../../../domain/sports/statistics/figure-values.ts';
import {
  allFieldsOf,
  categoryOf,
  SPORT_FIGURES,
  type SportFigures,
} from '../../../domain/sports/statistics/sport-figures.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { starIdOf } from '../../../domain/sports/teams/squad-member.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import type { Present } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';
import { starCards } from '../teams/star-cards.ts';
import { ofShownMatches } from '../tournaments/hidden-matches.ts';
import { checkedFigures } from './checked-figures.ts';
import { keepersOf } from './keepers.ts';
import { playedMatches } from './played-matches.ts';

async function fileUnderMatch(draft: Draft<EventStats>, figures: SportFigures, { records }: Work): Promise<void> {
  const match = (await records.get(event, draft.tournament_event_id!))!;
  const played = match.tournament && match.sport_id ? await records.get(sport, match.sport_id) : undefined;
  if (played?.sport_name !== figures.sport) throw notValid('tournament_event_id');
  if (!categoryOf(figures, draft.event_stat_type)) throw notValid('event_stat_type');
  if (figures.categories['']) delete draft.event_stat_type;
  Object.assign(draft, { tournament_id: match.tournament!.tournament_id, sport_id: played._id });
  draft.tournament_event_stats ??= [];
}

/** Figures belong to somebody in a line-up of the match. Who has left it since may keep theirs. */
async function checkedRows(record: EventStats, figures: SportFigures, { records }: Work, before?: EventStats) {
  const sides = await records.find(eventParticipant, {
    path: 'iot_event.iot_event_id',
    is: record.tournament_event_id,
  });
  const lineUps = sides.flatMap(({ _id, stars = [] }) =>
    stars.map((star) => ({ tournament_event_team_id: _id, user_profile_id: starIdOf(star) })),
  );
  const stored = byPlayer(before?.tournament_event_stats);
  const allowed = new Set([...lineUps.map(playerKeyOf), ...stored.keys()]);
  const { fields } = categoryOf(figures, record.event_stat_type)!;
  return [...byPlayer(record.tournament_event_stats).values()].map((row): PlayerStats => {
    if (!allowed.has(playerKeyOf(row))) throw notValid('tournament_event_stats');
    return {
      tournament_event_team_id: Number(row.tournament_event_team_id),
      user_profile_id: playerIdOf(row),
      stats: checkedFigures(row.stats, fields, () => OF_ONE_MATCH, stored.get(playerKeyOf(row))?.stats),
    };
  });
}

async function presentPlayers({ records, work }: Present<EventStats>): Promise<void> {
  const rows = records.flatMap(({ tournament_event_stats = [] }) => tournament_event_stats);
  const cards = await starCards(work, rows.map(playerIdOf));
  for (const row of rows)
    row.user_profile_id = cards.get(playerIdOf(row)) ?? { _id: playerIdOf(row), f_name: '', l_name: '' };
}

export default SPORT_FIGURES.map((figures) =>
  collection(eventStatsOf(figures), {
    access: {
      write: keepersOf(figures.sport, 'TOURNAMENT_EVENT_STATS', 'EDIT'),
      remove: 'nobody',
      fields: ['tournament_event_id', 'event_stat_type', 'tournament_event_stats'],
    },
    visible: ofShownMatches('tournament_event_id'),
    upsertBy: figures.categories[''] ? ['tournament_event_id'] : ['tournament_event_id', 'event_stat_type'],
    async beforeWrite({ draft, work, before }) {
      if (!before) await fileUnderMatch(draft, figures, work);
      if ('tournament_event_stats' in draft)
        draft.tournament_event_stats = await checkedRows({ ...before, ...draft } as EventStats, figures, work, before);
    },
    filters: {
      event_stat_type: ({ value: is }) => (figures.categories[''] ? undefined : { path: 'event_stat_type', is }),
    },
    present: presentPlayers,
    reads: {
      fields: {
        openTo: 'guests',
        run: async () => ({ columns: allFieldsOf(figures).map((field) => STAT_PATH + field) }),
      },
      played: { right: 'VIEW', run: ({ work, query }) => playedMatches(figures, work, query) },
    },
  }),
);
