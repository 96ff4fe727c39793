import { image, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

export interface Team extends TenantRecord {
  team_name: string;
  team_short_name: string;
  sport_id: number;
  team_image_path?: string;
  team_image_name?: string;
}

export const team = core<Team>({
  path: 'teams',
  display: 'team_name',
  page: 'TEAMS',
  fields: {
    team_name: text({ required: true, max: 80 }),
    team_short_name: text({ required: true, max: 20 }),
    sport_id: reference('sports', { flat: true, required: true }),
    team_image_path: image('teamImage', 'team_image_name', { public: true }),
  },
});
