import { statusRules } from '../../records/action-rules.ts';
import { lookup, reference, object } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';

/** Links a star to a team. It is independent of the team's own `team_members`, from which squads are chosen. */
export interface TeamMember extends TenantRecord {
  team: { team_id: number; team_name: string };
  star: { star_id: number; star_name: string };
  status: LookupRef;
  /** In replies, from the star's profile. */
  user_role?: LookupRef;
  user_type?: { user_type_id: number; user_type_name?: string; user_type_display_name?: string };
  star_profile?: { _id: number; f_name: string; l_name: string; user_image_path?: string; user_image_name?: string };
}

export const teamMember = core<TeamMember>({
  path: 'teammembers',
  display: 'star.star_name',
  page: 'TEAMS',
  actions: statusRules,
  fields: {
    team: reference('teams', { id: 'team_id', copy: ['team_name'], required: true }),
    star: reference('userprofiles', { id: 'star_id', copy: { star_name: 'display_name' }, required: true }),
    status: lookup('USER_STATUSES', { required: true }),
    user_role: object({ owned: true }),
    user_type: object({ owned: true }),
    star_profile: object({ owned: true }),
  },
  unique: [['team.team_id', 'star.star_id']],
});
