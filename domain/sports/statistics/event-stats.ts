import { list, number, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import type { StarCard } from '../teams/squad-member.ts';
import type { Figures } from './figure-values.ts';
import type { SportFigures, StatCategory } from './sport-figures.ts';

export interface PlayerStats {
  /** The id of the team's entry in the match. */
  tournament_event_team_id: number;
  /** Stored as the id; replies carry the player's card. */
  user_profile_id: number | StarCard;
  stats: Figures;
}

/** The statistics of one match in one category. */
export interface EventStats extends TenantRecord {
  tournament_event_id: number;
  /** Both are the match's, set by the server. */
  tournament_id: number;
  sport_id: number;
  /** Absent in a sport without categories. */
  event_stat_type?: StatCategory;
  tournament_event_stats: PlayerStats[];
}

/** How `getFieldNames` names a figure, followed by its field. */
export const STAT_PATH = 'tournament_event_stats.$.stats.';

export const playerIdOf = ({ user_profile_id }: Pick<PlayerStats, 'user_profile_id'>): number =>
  Number(typeof user_profile_id === 'object' ? user_profile_id?._id : user_profile_id);

/** Two teams can share a name, and one person can play for both. */
export const playerKeyOf = (row: Omit<PlayerStats, 'stats'>): string =>
  `${row.tournament_event_team_id}/${playerIdOf(row)}`;

/** A later row of the same team and player replaces an earlier one. */
export const byPlayer = (rows?: readonly PlayerStats[] | null): Map<string, PlayerStats> =>
  new Map((rows ?? []).map((row) => [playerKeyOf(row), row]));

export const eventStatsOf = ({ eventCollection }: Pick<SportFigures, 'eventCollection'>) =>
  core<EventStats>({
    path: eventCollection,
    display: 'tournament_event_id',
    page: 'TOURNAMENT_EVENT_STATS',
    fields: {
      tournament_event_id: reference('events', { flat: true, required: true, fixed: 'kept' }),
      event_stat_type: text({ fixed: 'kept', max: 40 }),
      tournament_event_stats: list(),
      tournament_id: number({ owned: true }),
      sport_id: number({ owned: true }),
    },
    indexed: ['tournament_event_id', 'event_stat_type'],
  });
