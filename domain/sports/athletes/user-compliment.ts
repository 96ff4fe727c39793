import { flag, number, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

export interface UserCompliment extends TenantRecord {
  /** Who receives it. */
  user_profile_id: number;
  compliment: string;
  /** A disabled one is shown to its author alone. */
  is_enabled: boolean;
}

export const LONGEST_COMPLIMENT = 1000;

export const userCompliment = core<UserCompliment>({
  path: 'usercompliments',
  display: 'compliment',
  page: 'USER_COMPLIMENTS',
  fields: {
    // Not a reference, since fans have no pick list of people: the collection checks it.
    user_profile_id: number({ required: true }),
    compliment: text({ required: true, max: LONGEST_COMPLIMENT }),
    is_enabled: flag(true),
  },
  indexed: ['user_profile_id'],
});
