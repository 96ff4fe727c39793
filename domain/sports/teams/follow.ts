import type { UserProfile } from '../../admin/users/user-profile.ts';
import { person, reference } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { NamedPerson, PersonRef, TenantRecord } from '../../records/references.ts';
import type { Team } from './team.ts';

export type FollowedUser = Omit<PersonRef, 'user_id' | 'user_profile_id'> & Pick<UserProfile, 'sports'>;
export type FollowedTeam = Pick<
  Team,
  '_id' | 'team_name' | 'team_short_name' | 'team_image_path' | 'team_image_name'
> & { sport_id: number };

export type FollowedKind = 'users' | 'teams';

/** That somebody follows a person or a team. */
export interface Follow extends TenantRecord {
  follower: NamedPerson;
  assettype: FollowedKind;
  user_profile_id?: number;
  team_id?: number;
}

/** Replies carry whom or what is followed in place of its id. */
export interface FollowRow extends Omit<Follow, 'user_profile_id' | 'team_id'> {
  user_profile_id?: FollowedUser;
  team_id?: FollowedTeam;
}

export const follow = core<Follow>({
  path: 'follows',
  display: 'assettype',
  page: 'FANS',
  fields: {
    follower: person({ required: true }),
    user_profile_id: reference('userprofiles', { flat: true }),
    team_id: reference('teams', { flat: true }),
  },
  owners: ['follower.user_profile_id'],
  indexed: ['follower.user_profile_id', 'assettype'],
});
