import { flag, lines, object, reference } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import type { SocialScripts } from './social-scripts.ts';
import type { Sport } from './sport.ts';
import type { ChosenPicture, StarCard } from './squad-member.ts';
import { SPORT_TEXTS } from './sport.ts';

export interface TopPlayer extends ChosenPicture {
  _id?: number;
  /** Stored as the id; replies carry the card. */
  user_profile_id: number | StarCard;
  /** Older records have this in place of `user_profile_id`. */
  star_profile_id?: number;
  f_name?: string;
  l_name?: string;
  is_enabled: boolean;
}

export const topPlayerIdOf = ({ user_profile_id, star_profile_id }: TopPlayer): number =>
  (typeof user_profile_id === 'object' ? user_profile_id._id : user_profile_id) ?? star_profile_id;

/** That an enterprise has taken up a sport, and what it sets for it. */
export interface SportsManager extends TenantRecord {
  sport_id: number;
  top_players: TopPlayer[];
  /** By the lookup's name in lower case. */
  social_medias?: SocialScripts;
  /** In replies. */
  sport?: Pick<Sport, '_id' | 'sport_name' | 'display_name' | 'sport_image'>;
}

/** An enterprise, with its settings of the sport that was asked about. */
export interface SportEnterpriseRow {
  _id: number;
  enterprise_name: string;
  short_name: string;
  sportsManagerObj?: Pick<SportsManager, '_id' | 'sport_id' | 'is_enabled'>;
}

export const sportsManager = core<SportsManager>({
  path: 'sportsmanager',
  display: 'sport.sport_name',
  page: 'SPORTS_MANAGER',
  fields: {
    sport_id: reference('sports', {
      texts: SPORT_TEXTS,
      flat: true,
      required: true,
      fixed: 'kept',
      anyEnterprise: true,
    }),
    top_players: lines<TopPlayer>({
      max: 200,
      unique: ['user_profile_id'],
      fields: {
        user_profile_id: reference('userprofiles', {
          flat: true,
          required: true,
          copy: ['f_name', 'l_name'],
          shown: ['f_name', 'l_name'],
        }),
        is_enabled: flag(true),
      },
    }),
    social_medias: object(),
    is_enabled: flag(true),
    sport: object({ owned: true }),
  },
  unique: [['sport_id']],
});
