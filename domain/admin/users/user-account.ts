import { date, image, lookup, phone, text, datetime, flag, unstored } from '../../records/fields.ts';
import { notInFuture } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, StoredRecord } from '../../records/references.ts';
import { preferenceSpecs, type UserPreferences } from './preferences.ts';

/** One person's account; the memberships in enterprises are user profiles. */
export interface UserAccount extends StoredRecord {
  user_account: string;
  user_alias_name?: string;
  f_name: string;
  m_name?: string;
  l_name: string;
  nick_name?: string;
  email: string;
  mobile_number?: string;
  mobile_number_country_code?: LookupRef;
  gender?: LookupRef;
  date_of_birth?: string;
  user_image_path?: string;
  user_image_name?: string;
  preferences?: UserPreferences;
  /** When the person last signed in or used the app; absent until the first time. */
  last_active?: string;
  /** One of those that an installation starts with: all of them share the demo password. */
  is_demo?: boolean;
  /** In requests: proves whose account it is. */
  currentPassword?: string;
}

export const userAccount = core<UserAccount>({
  path: 'users',
  display: 'user_account',
  search: ['user_account', 'f_name', 'l_name', 'email'],
  page: 'USERS',
  fields: {
    user_account: text({ owned: true, required: true, min: 3, max: 60 }),
    user_alias_name: text({ max: 60 }),
    f_name: text({ required: true, max: 60 }),
    m_name: text({ max: 60 }),
    l_name: text({ required: true, max: 60 }),
    nick_name: text({ max: 60 }),
    email: text({ required: true, max: 120, format: 'email' }),
    mobile_number: phone({ local: true }),
    mobile_number_country_code: lookup('COUNTRY_CODES'),
    gender: lookup('GENDER'),
    date_of_birth: date(),
    user_image_path: image('userImage', 'user_image_name', { public: true }),
    ...preferenceSpecs,
    last_active: datetime({ owned: true }),
    is_demo: flag(undefined, { owned: true }),
    currentPassword: unstored(),
  },
  rules: [notInFuture('date_of_birth')],
  indexed: ['user_account', 'user_alias_name', 'email'],
});
