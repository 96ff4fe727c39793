import { flag, list, number, object } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** That an enterprise has taken up a sport, and what it sets for it. */
export interface SportsManager extends TenantRecord {
  sport_id: number;
  top_players: { user_profile_id: number; is_enabled: boolean }[];
  /** Scripts to embed, by the name of the medium. */
  social_medias?: Record<string, string>;
}

export const sportsManager = core<SportsManager>({
  path: 'sportsmanager',
  display: 'sport_id',
  page: 'SPORTS',
  fields: {
    sport_id: number({ required: true }),
    top_players: list(),
    social_medias: object(),
    is_enabled: flag(true),
  },
  indexed: ['sport_id'],
  unique: [['sport_id']],
});
