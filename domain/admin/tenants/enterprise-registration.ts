/*
 * Takes in an organisation's request to become an enterprise and leads it to approval or
 * rejection. The field definitions are put together from small helpers, so that the address, the
 * registrant and the contact person follow the same rules for phone and mail. The state isn't
 * stored under a name of its own: the workflow reads it from two flags, which its transitions set.
 */
import { addressSpecs, phoneSpecs } from '../../records/contact-specs.ts';
import { digits, flag, image, lookup, object, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { EnterpriseRef, LookupRef, TenantRecord } from '../../records/references.ts';
import { workflow } from '../../records/workflow.ts';
import type { AddressEntry } from './enterprise.ts';

/** Someone to talk to about a registration. */
export interface RegistrationContact {
  fname: string;
  lname: string;
  phone_country_code?: LookupRef;
  phone: string;
  /**
   * Optional and digits only, six at most, unlike the phone number itself, which is required.
   */
  phone_extn: string;
  email: string;
}

/** An organisation asks to become an enterprise of its own. It is pending until it has been approved or rejected. */
export interface EnterpriseRegistration extends TenantRecord {
  enterprise_name: string;
  short_name: string;
  /** How the app calls it, when that is to be another name. */
  display_name?: string;
  website_URL?: string;
  description?: string;
  /**
   * A registration has a single address, so the label and the primary mark that tell an
   * enterprise's several addresses apart are left out.
   */
  address: Omit<AddressEntry, 'address_label' | 'primary'>;
  /**
   * Only the registrant has a relationship, so its field is declared next to personSpecs and not
   * within it.
   */
  registrant: RegistrationContact & { relationship?: LookupRef };
  contact_details: RegistrationContact;
  enterprise_type?: LookupRef;
  enterprise_category?: LookupRef;
  apk_types: LookupRef[];
  enterprise_icon?: string;
  enterprise_icon_file_path?: string;
  /**
   * False together with is_rejected means pending; approving sets this one, rejecting the other.
   */
  is_active: boolean;
  is_rejected: boolean;
  /** What was made of it. */
  made_enterprise?: EnterpriseRef;
  /** In replies about one registration: its enterprise has nobody yet who could administer it. */
  awaits_administrator?: boolean;
}

/** How to reach somebody. Approved registrations are answered by mail. */
const reachedAt = <At extends 'address' | 'registrant' | 'contact_details'>(at: At) => ({
  ...phoneSpecs(at, { required: true }),
  [`${at}.email`]: text({ required: true, format: 'email', max: 120 }),
});
/**
 * Builds dotted field names from the group's name: 'registrant' gives "registrant.fname",
 * "registrant.email" and so on. The extension is added here and not in reachedAt, because the
 * address uses reachedAt too and has no extension.
 */
const personSpecs = (at: 'registrant' | 'contact_details') => ({
  [at]: object({ required: true }),
  [`${at}.fname`]: text({ required: true, max: 60 }),
  [`${at}.lname`]: text({ required: true, max: 60 }),
  ...reachedAt(at),
  [`${at}.phone_extn`]: digits({ max: 6 }),
});

/**
 * Both transitions start from PENDING only, so the workflow has no step out of APPROVED or
 * REJECTED, and both ask for the APPROVE right. The short name may have 15 characters here, fewer
 * than the 40 an enterprise may have, so one that is accepted here also fits there.
 */
export const enterpriseRegistration = core<EnterpriseRegistration>({
  path: 'enterpriseregistrations',
  display: 'enterprise_name',
  search: ['enterprise_name', 'short_name', 'address.email'],
  page: 'ENTERPRISE_REGISTRATION_APPROVALS',
  json: 'EnterpriseRegistrationsData',
  fields: {
    enterprise_name: text({ required: true, max: 120 }),
    short_name: text({ required: true, max: 15 }),
    display_name: text({ max: 120 }),
    website_URL: text({ format: 'url', max: 400 }),
    description: text({ max: 2000 }),
    address: object({ required: true }),
    ...addressSpecs('address', { required: true }),
    ...reachedAt('address'),
    ...personSpecs('registrant'),
    'registrant.relationship': lookup('RELATIONSHIP_TYPES', { required: true }),
    ...personSpecs('contact_details'),
    enterprise_type: lookup('ENTERPRISE_TYPES'),
    enterprise_category: lookup('ENTERPRISE_CATEGORIES'),
    apk_types: lookup('APK_TYPES', { many: true }),
    enterprise_icon_file_path: image('enterpriseImage', 'enterprise_icon'),
    is_active: flag(false, { owned: true }),
    is_rejected: flag(false, { owned: true }),
    made_enterprise: object({ owned: true }),
  },
  workflow: workflow<EnterpriseRegistration, 'PENDING' | 'APPROVED' | 'REJECTED'>({
    flags: { APPROVED: 'is_active', REJECTED: 'is_rejected' },
    start: 'PENDING',
    transitions: {
      approve: { from: ['PENDING'], to: 'APPROVED', who: ['APPROVE'], body: { is_active: true } },
      reject: { from: ['PENDING'], to: 'REJECTED', who: ['APPROVE'], body: { is_rejected: true } },
    },
  }),
  indexed: ['enterprise_name', 'short_name', 'address.email', 'address.phone', 'is_active', 'is_rejected'],
});
