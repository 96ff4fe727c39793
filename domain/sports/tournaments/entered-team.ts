import { reference } from '../../records/fields.ts';
import type { EnterpriseRef } from '../../records/references.ts';

/** A team as tournaments and matches name it. */
export interface EnteredTeam {
  team_id: number;
  team_name: string;
  team_short_name: string;
  sport_id: number;
  team_image_path?: string;
  team_image_name?: string;
  /** The team's own, which may be another one than the host. */
  enterprise: EnterpriseRef;
  /** In replies: `sport_id` again. */
  sportId?: number;
}

export const enteredTeam = reference('teams', {
  id: 'team_id',
  required: true,
  anyEnterprise: true,
  copy: {
    team_name: 'team_name',
    team_short_name: 'team_short_name',
    sport_id: 'sport_id._id',
    team_image_path: 'team_image_path',
    team_image_name: 'team_image_name',
    enterprise: 'enterprise',
  },
});
