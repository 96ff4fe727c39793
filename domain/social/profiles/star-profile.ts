/*
 * Defines the record of a star's profile, along with the status and contact fields that the star's
 * own record reuses. A profile points to its star by id and takes over the star's full name. Two
 * rules guard what single fields can't: a phone number needs its country code, and a first profile
 * can't move to another star.
 */
import type { StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { preferenceSpecs, type UserPreferences } from '../../admin/users/preferences.ts';
import { statusRules } from '../../records/action-rules.ts';
import { image, list, lookup, phone, reference, text, flag, unstored } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';

/**
 * Both the star and its profiles carry these, each with its own lists of reasons beside the
 * status.
 */
export interface StarStatus {
  status: LookupRef;
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;
}

/** How a star is presented and reached. */
export interface StarProfile extends TenantRecord, StarStatus {
  star_id: number;
  /** The star's. */
  full_name: string;
  /** Made with the star, which shows it as its own and shares its status. */
  is_first?: boolean;
  /**
   * Unique within one star only, so two stars can have profiles of the same name.
   */
  display_name: string;
  mobile_country_code?: LookupRef;
  mobile_number?: string;
  email?: string;
  preferences?: UserPreferences;
  star_image_path?: string;
  star_image_name?: string;
  starAttributes?: StoredAttribute[];
  /** In requests: the star's own picture is not to be copied. */
  without_image?: boolean;
}

export const starStatusFields = {
  status: lookup('STAR_PROFILE_STATUSES'),
  reason_activate: lookup('REASONS_STAR_PROFILE_ACTIVATE'),
  reason_inactivate: lookup('REASONS_STAR_PROFILE_INACTIVATE'),
};

/**
 * The star's form uses these under a prefix. The phone number isn't required here, since that
 * depends on a sibling field.
 */
export const starContactFields = {
  mobile_country_code: lookup('COUNTRY_CODES'),
  mobile_number: phone({ local: true }),
  email: text({ max: 120, format: 'email' }),
  ...preferenceSpecs,
  starAttributes: list(),
};

/**
 * The order of the fields matters: `mobile_number` has to follow the spread contact fields to
 * replace the plain version. In the second rule `before` is undefined for a new record, so the
 * check applies to changes alone.
 */
export const starProfile = core<StarProfile>({
  path: 'starprofiles',
  display: 'display_name',
  search: ['display_name', 'email', 'mobile_number'],
  page: 'STAR_PROFILES',
  json: 'starProfilesData',
  fields: {
    star_id: reference('stars', { flat: true, copy: ['full_name'], required: true }),
    display_name: text({ required: true, max: 125 }),
    ...starContactFields,
    mobile_number: phone({
      local: true,
      // Together with the first rule this means both or neither: a code without a number fails
      // here, a number without a code fails there.
      required: ({ mobile_country_code }: Partial<StarProfile>) => !!mobile_country_code,
    }),
    ...starStatusFields,
    star_image_path: image('starProfileImage', 'star_image_name', { public: true }),
    is_first: flag(false, { owned: true }),
    without_image: unstored(),
  },
  rules: [
    ({ mobile_number, mobile_country_code }) =>
      mobile_number && !mobile_country_code
        ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_COUNTRY_CODE_NOTBLANK', field: 'mobile_country_code' }
        : undefined,
    // The first profile stays with its star.
    ({ star_id }, { before }) =>
      before?.is_first && star_id !== before.star_id ? { text: NOT_VALID, field: 'star_id' } : undefined,
  ],
  indexed: ['star_id', 'display_name', 'status.lookup_name'],
  // A new form proposes the star's name, which the first profile has.
  unique: [['star_id', 'display_name']],
  actions: statusRules,
});
