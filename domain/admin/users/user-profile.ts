import { addressList } from '../../records/contact-specs.ts';
import { date, flag, image, list, lookup, number, object, phone, text, unstored } from '../../records/fields.ts';
import { notInFuture } from '../../records/period-rules.ts';
import { core, coreFor } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import type { Condition } from '../../records/rules.ts';
import type { AddressEntry, StoredAttribute } from '../tenants/enterprise.ts';
import { ADMINISTRATOR_ROLES } from './administrators.ts';
import type { HandedGroup } from './group-hand-over.ts';
import { type UserAccount, userAccount } from './user-account.ts';
import { preferenceSpecs, type UserPreferences } from './preferences.ts';

/** Steps a day, and hours of sleep a night. */
export interface ActivityGoals {
  steps: number;
  sleep: number;
}

export const GOALS = {
  steps: { min: 1, max: 30_000, start: 8000 },
  sleep: { min: 1, max: 12, start: 8 },
} as const;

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
  /** The reason given with the last activation; `reason_unblock` is that of the last inactivation. */
  reason_block?: LookupRef;
  reason_unblock?: LookupRef;
  /** Nobody signs in with the profile after this day. */
  expiry_date?: string;
  country?: LookupRef;
  alternative_phone?: string;
  alternative_email?: string;
  alternative_user_image_path?: string;
  alternative_user_image_name?: string;
  preferences?: UserPreferences;
  /** The list of events opens as a calendar. */
  default_view?: boolean;
  sync_calendar?: { calendar_type?: LookupRef; mail?: string; is_sync_enabled?: boolean };
  /** Embed scripts, by the medium's lookup name. Stored as text, never run in the app's own document. */
  social_medias?: Record<string, string>;
  sports?: { sport_id: number; sport_name?: string }[];
  /** In centimetres and kilograms, as athletes give them. */
  height?: number;
  weight?: number;
  address?: AddressEntry[];
  activity_goals?: ActivityGoals;
  participant_groups?: { active: number[]; requested?: number[]; invited?: number[] };
  /** The person has left the enterprise, and may come back. */
  unsubscribed?: boolean;
}

type ActivityCount =
  | `count_events_${'active' | 'requested' | 'invited'}`
  | `count_posts_${'shares' | 'comments' | 'likes' | 'published' | 'drafts'}`
  | `count_polls_${'voted' | 'organizer'}`
  | `count_surveys_${'responded' | 'organizer'}`
  | 'count_projects_created'
  | 'coordinatedprojects';

/** A profile as it is read by its id: with the person's picture, and with what other areas count of them. */
export interface ShownProfile extends UserProfile, Partial<Record<ActivityCount, number>> {
  user_image_path?: string;
  user_image_name?: string;
  userAttributes?: StoredAttribute[];
  userTypeAttributes?: StoredAttribute[];
  /** Of a fan, for those who don't see the addresses. */
  home_town?: Pick<AddressEntry, 'city' | 'country'>;
}

/** What the account keeps, though administrators enter it with the profile. */
export const ACCOUNT_FIELDS = ['email', 'gender', 'date_of_birth', 'nick_name', 'user_alias_name'] as const;

/** A profile as the administrators' forms and workbooks hold it. */
export interface ManagedProfile extends ShownProfile, Partial<Pick<UserAccount, (typeof ACCOUNT_FIELDS)[number]>> {
  /** The person enters this enterprise when signing in. */
  default_enterprise?: boolean;
  user_roles?: { role_type: number; role_name?: string };
  dependent_groups?: HandedGroup[];
  unSubscribe?: boolean;
  newUserAttributes?: StoredAttribute[];
  newUserTypeAttributes?: StoredAttribute[];
}

export const DEFAULT_EXPIRY = '2099-12-31T00:00:00.000Z';
export const LONGEST_SCRIPT = 2000;

/** Somebody without an account gets one with the profile. */
const isNewcomer: Condition<ManagedProfile> = ({ user_id }, { before }) => !before && !user_id;
/** Some forms send the role under another name. */
const hasRole = ({ user_roles }: Partial<ManagedProfile>) => !!user_roles?.role_type;

export const userProfile = coreFor<UserProfile>(
  core<ManagedProfile>({
    path: 'userprofiles',
    display: 'display_name',
    search: ['f_name', 'l_name', 'user_account', 'display_name'],
    page: 'USERS',
    json: 'userProfilesData',
    fields: {
      user_id: number({ fixed: 'kept' }),
      user_account: text({ min: 3, max: 60, required: isNewcomer }),
      email: text({ max: 120, format: 'email', required: isNewcomer }),
      gender: lookup('GENDER'),
      date_of_birth: date(),
      nick_name: text({ max: 60 }),
      user_alias_name: text({ max: 60 }),
      expiry_date: date(),
      country: lookup('COUNTRIES'),
      default_view: flag(),
      'sync_calendar.calendar_type': lookup('CALENDAR_TYPES'),
      'sync_calendar.mail': text({ max: 120 }),
      'sync_calendar.is_sync_enabled': flag(),
      social_medias: object(),
      dependent_groups: list(),
      unSubscribe: unstored(),
      default_enterprise: unstored(),
      user_roles: unstored(),
      userAttributes: list(),
      newUserAttributes: list(),
      userTypeAttributes: list(),
      newUserTypeAttributes: list(),
      user_role: lookup('USER_ROLES', { required: (profile: Partial<ManagedProfile>) => !hasRole(profile) }),
      user_types: list({ of: 'usertypes', carries: ['user_type_display_name'] }),
      display_name: text({ max: 120 }),
      f_name: text({ required: true, max: 60 }),
      l_name: text({ required: true, max: 60 }),
      // That of a new profile follows from whether it is enabled.
      status: lookup('USER_STATUSES', { required: (_profile, { before }) => !!before }),
      reason_block: lookup('REASONS_USER_PROFILE_ACTIVATE'),
      reason_unblock: lookup('REASONS_USER_PROFILE_INACTIVATE'),
      is_enabled: flag(true),
      alternative_phone: phone(),
      alternative_email: text({ max: 120, format: 'email' }),
      alternative_user_image_path: image('userProfileImage', 'alternative_user_image_name', { public: true }),
      ...preferenceSpecs,
      sports: list(),
      height: number({ min: 30, max: 300, decimals: true }),
      weight: number({ min: 1, max: 500, decimals: true }),
      address: addressList(),
      'activity_goals.steps': number({ min: GOALS.steps.min, max: GOALS.steps.max }),
      'activity_goals.sleep': number({ min: GOALS.sleep.min, max: GOALS.sleep.max, decimals: true }),
    },
    keptIn: { path: userAccount.path, by: 'user_id', fields: ACCOUNT_FIELDS },
    indexed: ['user_id', 'user_account', 'user_role.lookup_name', 'status.lookup_name', 'l_name', 'f_name'],
    tiles: {
      TOTAL_USERS: {},
      TOTAL_USERS_ACTIVE: { 'status.lookup_name': 'ACTIVE' },
      TOTAL_USERS_INACTIVE: { 'status.lookup_name': ['INACTIVE', 'DEACTIVATE'] },
      TOTAL_USERS_ADMIN: { 'user_role.lookup_name': ADMINISTRATOR_ROLES },
    },
    rules: [notInFuture('date_of_birth')],
  }),
);
