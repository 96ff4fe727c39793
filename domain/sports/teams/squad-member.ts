import { flag, lookup, reference, text } from '../../records/fields.ts';
import type { LookupRef } from '../../records/references.ts';
import { USER_TYPE_TEXTS } from '../../admin/users/user-type.ts';

/** What replies show of a star in place of the profile's id. */
export interface StarCard {
  _id: number;
  f_name: string;
  l_name: string;
  nick_name?: string;
  user_image_path?: string;
  user_image_name?: string;
}

/** The picture of a star that a line has just got. It isn't stored there: replies carry the star's card. */
export type ChosenPicture = Pick<StarCard, 'user_image_path' | 'user_image_name'>;

/** A line of a team, of its squad in a tournament, or of its line-up in a match. */
export interface SquadMember extends ChosenPicture {
  _id?: number;
  user_role: LookupRef;
  user_type_id?: number | null;
  user_type_name?: string;
  user_type_display_name?: string;
  /** Stored as the id; `starIdOf` reads both forms. */
  star_profile_id: number | StarCard;
  f_name: string;
  l_name: string;
  /** Such as a playing position. */
  player_role?: string;
  is_active: boolean;
  /** In replies: the star as an option of a picker. */
  ID?: number;
  NAME?: string;
}

/** The roles whose people can be stars. */
export const STAR_ROLES = ['ENTERPRISE_END_USER', 'ENTERPRISE_EXTERNAL_USER'];

export const starIdOf = ({ star_profile_id }: Pick<SquadMember, 'star_profile_id'>): number =>
  typeof star_profile_id === 'object' ? star_profile_id._id : star_profile_id;

export const isCoach = ({ user_type_name }: Pick<SquadMember, 'user_type_name'>) => user_type_name === 'COACHES';

/** The fields of such a line. A tournament's squads may come from other enterprises than the host. */
export const squadFields = ({ anyEnterprise = false } = {}) => ({
  user_role: lookup('USER_ROLES', { required: true }),
  user_type_id: reference('usertypes', {
    texts: USER_TYPE_TEXTS,
    flat: true,
    copy: ['user_type_display_name', 'user_type_name'],
    anyEnterprise,
  }),
  star_profile_id: reference('userprofiles', {
    flat: true,
    required: true,
    copy: ['f_name', 'l_name'],
    shown: ['f_name', 'l_name'],
    anyEnterprise,
  }),
  player_role: text({ max: 60 }),
  is_active: flag(true),
});
