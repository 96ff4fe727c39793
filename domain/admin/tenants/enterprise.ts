/*
 * Defines the tenant record that the other records point to, with its addresses, contacts and
 * status. Status decides which actions are offered and is read by its lookup name, both in
 * isInactive and in the tiles that count enterprises. Two other fields steer who gets in:
 * is_predefined and parent_enterprise_id decide who may be invited, and is_predefined together
 * with the guest setting decides whether people need a referral code.
 */
import { statusRules } from '../../records/action-rules.ts';
import { addressList, phoneSpecs } from '../../records/contact-specs.ts';
import { date, digits, flag, image, list, lookup, number, object, text, json } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { EnterpriseRef, LookupRef, StoredRecord } from '../../records/references.ts';
import { preferenceSpecs, type UserPreferences } from '../users/preferences.ts';

export interface AddressEntry {
  address_label: string;
  address_line1: string;
  address_line2?: string;
  city: string;
  country?: LookupRef;
  state?: { state_id: number; state_name: string };
  ZIP: string;
  email?: string;
  phone_country_code?: LookupRef;
  phone?: string;
  /**
   * mainAddress takes the first entry with this mark. If none has it, the first address counts,
   * and an empty or missing list gives undefined.
   */
  primary: boolean;
}

/** Whom to ask about an enterprise. */
export interface EnterpriseContact {
  contact_type?: LookupRef;
  fname?: string;
  lname?: string;
  email?: string;
  phone_country_code?: LookupRef;
  phone?: string;
  phone_extn?: string;
}
/** A line of a table of contacts. */
export interface ContactLine extends EnterpriseContact {
  _id?: number;
  primary?: boolean;
  is_enabled?: boolean;
}

/** The value that a record has for an attribute which its enterprise has defined. */
export interface StoredAttribute {
  _id?: number;
  attribute_name: string;
  attribute_values: (string | number)[];
}

/** One tenant: an organisation, possibly the child of another. Enterprise 0 is the platform itself. */
export interface Enterprise extends StoredRecord {
  /** Itself: it belongs to no other enterprise. */
  enterprise: EnterpriseRef;
  enterprise_name: string;
  short_name: string;
  /** How the app calls it, when that is another name. */
  display_name?: string;
  website_URL?: string;
  description?: string;
  email?: string;
  address: AddressEntry[];
  contact_details?: EnterpriseContact;
  preferences?: UserPreferences;
  /** In replies: the pattern in which its people see dates. */
  date_format?: string;
  /**
   * Compared by lookup_name, so renaming 'ACTIVE' or 'INACTIVE' would break isInactive and the
   * tiles.
   */
  status: LookupRef;
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;
  /**
   * An object and not a bare id, in spite of its name; the index is on its _id. mayInvite treats a
   * parent with _id 0 like no parent, so such an enterprise isn't limited to its siblings.
   */
  parent_enterprise_id?: { _id: number; short_name: string };
  /** In the request that makes it of a registration. */
  registration_id?: number;
  allow_child_enterprises: boolean;
  /**
   * Marks a private enterprise: the tiles count it as such, mayInvite never lets it be a guest,
   * and isByInvitation is true for it once guests are turned off.
   */
  is_predefined: boolean;
  enterprise_type: LookupRef;
  enterprise_category?: LookupRef;
  enterprise_sub_type?: LookupRef;
  apk_types: LookupRef[];
  expiry_date?: string;
  attributes?: StoredAttribute[];
  /** In requests: those that it hasn't had before. */
  newEnterpriseAttributes?: StoredAttribute[];
  enterprise_icon?: string;
  enterprise_icon_file_path?: string;
  enterprise_background_image?: string;
  enterprise_background_image_path?: string;
  referral_codes?: { user_type_id: number; referral_code: string; plain_code?: string }[];
}

/**
 * True only for the name 'INACTIVE'. A record without a status isn't inactive, so false doesn't
 * prove that it is active.
 */
export const isInactive = ({ status }: Pick<Partial<Enterprise>, 'status'>) => status?.lookup_name === 'INACTIVE';

/** Where the enterprise is. */
export const mainAddress = ({ address }: Pick<Enterprise, 'address'>): AddressEntry | undefined =>
  address?.find(({ primary }) => primary) ?? address?.[0];

/**
 * INACTIVATE has to come after the spread of statusRules, or the shared rule would replace it. It
 * keeps that rule's own condition and adds that the _id isn't 0. Short name and full name are
 * unique separately, not as a pair: two enterprises may not share a short name even when their
 * full names differ. The tiles overlap, since status and is_predefined are independent: an active
 * private enterprise counts in the total, among the active and among the private.
 */
export const enterprise = core<Enterprise>({
  path: 'enterprises',
  display: 'short_name',
  search: ['enterprise_name', 'short_name'],
  page: 'ENTERPRISES',
  actions: {
    ...statusRules,
    // The platform is always active.
    INACTIVATE: { ...statusRules.INACTIVATE, when: (one) => one._id !== 0 && statusRules.INACTIVATE.when(one) },
  },
  json: 'EnterprisesData',
  fields: {
    enterprise_name: text({ required: true, max: 120 }),
    short_name: text({ required: true, max: 40 }),
    display_name: text({ max: 120 }),
    website_URL: text({ format: 'url', max: 400 }),
    description: text({ max: 2000 }),
    email: text({ format: 'email', max: 120 }),
    address: addressList(),
    contact_details: object(),
    'contact_details.contact_type': lookup('CONTACT_TYPES'),
    'contact_details.fname': text({ max: 40 }),
    'contact_details.lname': text({ max: 40 }),
    'contact_details.email': text({ format: 'email', max: 120 }),
    ...phoneSpecs('contact_details'),
    'contact_details.phone_extn': digits({ max: 6 }),
    ...preferenceSpecs,
    status: lookup('ENTERPRISE_STATUSES'),
    reason_activate: lookup('REASONS_ENTERPRISE_ACTIVATE'),
    reason_inactivate: lookup('REASONS_ENTERPRISE_INACTIVATE'),
    allow_child_enterprises: flag(false),
    is_predefined: flag(false),
    enterprise_type: lookup('ENTERPRISE_TYPES'),
    enterprise_sub_type: json(),
    enterprise_category: lookup('ENTERPRISE_CATEGORIES'),
    parent_enterprise_id: object({ fixed: 'kept' }),
    expiry_date: date(),
    attributes: list(),
    apk_types: lookup('APK_TYPES', { many: true }),
    enterprise_icon_file_path: image('enterpriseImage', 'enterprise_icon', { public: true }),
    registration_id: number(),
    enterprise_background_image_path: image('backgroundImage', 'enterprise_background_image', { public: true }),
    referral_codes: list({ owned: true }),
  },
  indexed: [
    'short_name',
    'enterprise_name',
    'status.lookup_name',
    'enterprise_type.lookup_name',
    'parent_enterprise_id._id',
    'is_predefined',
  ],
  unique: [['short_name'], ['enterprise_name']],
  tiles: {
    TOTAL_ENTERPRISES: {},
    TOTAL_ENTERPRISES_ACTIVE: { 'status.lookup_name': 'ACTIVE' },
    TOTAL_ENTERPRISES_INACTIVE: { 'status.lookup_name': 'INACTIVE' },
    TOTAL_ENTERPRISES_FREE: { is_predefined: false },
    TOTAL_ENTERPRISES_PRIVATE: { is_predefined: true },
  },
});
