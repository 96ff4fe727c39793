import { list, reference, number, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import { STAT_PATH } from './event-stats.ts';
import type { Figures } from './figure-values.ts';
import { SPORT_TEXTS } from '../teams/sport.ts';

/** An athlete's goals in one sport: their own, or those that one coach has set. */
export interface GoalSetting extends TenantRecord {
  sport_id: number;
  athlete_id: number;
  /** Each entry has one key: a statistics field. */
  stats_values: Figures[];
  /** Set by the server. */
  coach_id?: number;
  /** In replies. */
  coach_name?: string;
}

export const goalSetting = core<GoalSetting>({
  path: 'goalsettings',
  display: 'athlete_id',
  page: 'GOAL_SETTINGS',
  fields: {
    sport_id: reference('sports', { texts: SPORT_TEXTS, flat: true, required: true, fixed: 'kept' }),
    athlete_id: reference('userprofiles', { flat: true, required: true, fixed: 'kept' }),
    stats_values: list({ required: true }),
    coach_id: number({ owned: true }),
    coach_name: text({ owned: true }),
  },
  unique: [['athlete_id', 'sport_id', 'coach_id']],
  owners: ['athlete_id', 'coach_id'],
});

export interface StatsField {
  readonly ID: number;
  readonly NAME: string;
  readonly upperCase: string;
}

/** The statistics fields among a collection's field paths. */
export const statsFieldsIn = (columns: readonly string[]): StatsField[] =>
  columns.flatMap((path, ID) => {
    const NAME = path.replace(STAT_PATH, '');
    return NAME === path ? [] : [{ ID, NAME, upperCase: NAME.toUpperCase().replace('_PERCENTAGE', ' %') }];
  });

/** The stored goals that the sport still has fields for, in the order of its fields. */
export function goalsIn(record: Pick<GoalSetting, 'stats_values'> | undefined, fields: readonly StatsField[]): Figures {
  const goals = new Map(record?.stats_values.flatMap((goal) => Object.entries(goal).slice(0, 1)));
  return Object.fromEntries(fields.filter(({ NAME }) => goals.has(NAME)).map(({ NAME }) => [NAME, goals.get(NAME)]));
}
