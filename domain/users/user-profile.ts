import { flag, image, list, lookup, number, object, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';
import type { AddressEntry } from '../tenants/enterprise.ts';
import type { UserAccount } from './user-account.ts';
import type { UserPreferences } from './preferences.ts';

/** A person's membership in one enterprise, with the role held there. */
export interface UserProfile extends TenantRecord {
  /** The account's id; replies carry the account itself. */
  user_id: number | UserAccount;
  user_account: string;
  user_role: LookupRef;
  user_types: { user_type_id: number; user_type_name?: string; user_type_display_name?: string }[];
  display_name: string;
  f_name: string;
  l_name: string;
  status: LookupRef;
  is_enabled: boolean;
  alternative_phone?: string;
  alternative_email?: string;
  alternative_user_image_path?: string;
  alternative_user_image_name?: string;
  preferences?: UserPreferences;
  sports?: { sport_id: number; sport_name?: string }[];
  /** In centimetres and kilograms, as athletes give them. */
  height?: number;
  weight?: number;
  address?: AddressEntry[];
  participant_groups?: { active: number[]; requested: number[]; invited: number[] };
  /** The person has left the enterprise, and may come back. */
  unsubscribed?: boolean;
}

export const userProfile = core<UserProfile>({
  path: 'userprofiles',
  display: 'display_name',
  search: ['f_name', 'l_name', 'user_account', 'display_name'],
  page: 'USERS',
  json: 'userProfilesData',
  fields: {
    user_id: number(),
    user_role: lookup('USER_ROLES'),
    user_types: list(),
    display_name: text({ max: 120 }),
    status: lookup('USER_STATUSES'),
    reason_block: lookup('REASONS_USER_PROFILE_ACTIVATE'),
    reason_unblock: lookup('REASONS_USER_PROFILE_INACTIVATE'),
    is_enabled: flag(true),
    alternative_phone: text({ max: 20 }),
    alternative_email: text({ max: 120, format: 'email' }),
    alternative_user_image_path: image('userProfileImage', 'alternative_user_image_name'),
    preferences: object(),
    sports: list(),
    height: number({ min: 30, max: 300 }),
    weight: number({ min: 1, max: 500 }),
    address: list(),
  } as never,
  indexed: ['user_id', 'user_account', 'user_role.lookup_name', 'status.lookup_name', 'l_name', 'f_name'],
});
