import { statusRules } from '../../records/action-rules.ts';
import { image, lines, lookup, object, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import type { SocialScripts } from './social-scripts.ts';
import type { SportRef } from './sport.ts';
import { squadFields, type SquadMember } from './squad-member.ts';
import { SPORT_TEXTS } from './sport.ts';

export interface TeamMemberEntry extends SquadMember {
  /** The member's picture in this team's kit. */
  member_image_path?: string;
  member_image_name?: string;
}

export interface Team extends TenantRecord {
  team_name: string;
  team_short_name: string;
  sport_id: SportRef;
  status: LookupRef;
  team_image_path?: string;
  team_image_name?: string;
  team_members: TeamMemberEntry[];
  /** By the lookup's name as it is. */
  social_medias?: SocialScripts;
}

export const team = core<Team>({
  path: 'teams',
  display: 'team_name',
  search: ['team_name', 'team_short_name', 'sport_id.display_name'],
  page: 'TEAM',
  json: 'TeamsData',
  actions: statusRules,
  fields: {
    team_name: text({ required: true, max: 80 }),
    team_short_name: text({ required: true, max: 20 }),
    sport_id: reference('sports', { texts: SPORT_TEXTS, required: true, copy: ['display_name', 'sport_name'] }),
    status: lookup('TEAM_STATUSES', { required: true }),
    team_image_path: image('teamImage', 'team_image_name', { public: true }),
    team_members: lines<TeamMemberEntry>({
      max: 200,
      unique: ['star_profile_id'],
      fields: {
        ...squadFields(),
        member_image_path: image('teamMemberImg', 'member_image_name', { public: true }),
      },
    }),
    social_medias: object(),
  },
  indexed: ['team_name', 'team_short_name', 'sport_id._id', 'status.lookup_name'],
  tiles: {
    TOTAL_TEAMS: {},
    TOTAL_TEAMS_ACTIVE: { 'status.lookup_name': 'ACTIVE' },
    TOTAL_TEAMS_INACTIVE: { 'status.lookup_name': 'INACTIVE' },
  },
});
