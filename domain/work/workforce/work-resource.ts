import { byOthers } from '../../records/action-rules.ts';
import { addressSpecs, specsIn } from '../../records/contact-specs.ts';
import {
  date,
  digits,
  type ReferenceSpec,
  type SpecsOf,
  flag,
  lines,
  lookup,
  number,
  object,
  phone,
  reference,
  text,
} from '../../records/fields.ts';
import { valueAt } from '../../records/paths.ts';
import { endsAfter, notInFuture } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { type DatedLine, LINE_STAMPS } from './dated-lines.ts';

export interface WorkResourceRef {
  work_resource_id: number;
  work_resource_name: string;
}

/** Where somebody stands in the organisation: what colleagues may know, and what other records keep a copy of. */
export interface Employment {
  business_entity_name?: LookupRef;
  resource_number?: string;
  employment_role?: LookupRef;
  designation?: LookupRef;
  department?: LookupRef;
  department_head?: WorkResourceRef;
  team?: LookupRef;
  team_lead?: WorkResourceRef;
  supervisor?: WorkResourceRef;
  work_location?: LookupRef;
}

export interface EmploymentProfile extends Employment, DatedLine {
  probationary_period_in_days?: number;
  notice_period_in_days?: number;
  availbility_percentage?: number;
  current_year_vacation_in_days?: number;
  voluntary_termination?: string;
  voluntary_termination_reason?: LookupRef;
  is_enabled: boolean;
  reason_activate?: LookupRef | '';
  activated_on?: string;
  reason_inactivate?: LookupRef | '';
}

export interface WorkResourceAddress extends DatedLine {
  address_type?: LookupRef;
  address_line1: string;
  address_line2?: string;
  city: string;
  state?: { state_id: number; state_name: string };
  ZIP: string;
  country: LookupRef;
  mobile_country_code?: LookupRef;
  mobile_number?: string;
  email?: string;
  phone_number?: string;
}

export interface RelationshipProfile {
  relation_type?: LookupRef;
  relation_name?: string;
  date_of_birth?: string;
}

/** A person's identity numbers. */
export interface PublicProfile extends DatedLine {
  ssn_tin_pan_number?: string;
  driver_license_number?: string;
  pf_uan_number?: string;
  aadhar_number?: string;
}

/** A device that the inventory has the person hold. */
export interface DeviceAssignment {
  device_id: number;
  device_name: string;
  device_number: string;
  business_entity_name?: LookupRef;
}

export interface WorkResource extends TenantRecord {
  user_profile: { user_profile_id: number; display_name?: string };
  f_name: string;
  l_name: string;
  short_name?: string;
  /** The first and the last name. */
  work_resource_name: string;
  marital_status?: LookupRef;
  marriage_date?: string;
  joining_date?: string;
  mobile_country_code?: LookupRef;
  mobile_number?: string;
  prior_total_experience?: number;
  prior_relevant_experience?: number;
  total_experience?: number;
  relevant_experience?: number;
  employment_profile: EmploymentProfile[];
  /** Of the current profile. */
  employment_profiles: Employment;
  addresses?: WorkResourceAddress[];
  relationship_profile?: RelationshipProfile[];
  public_profile?: PublicProfile[];
  devices?: DeviceAssignment[];
  is_enabled: boolean;
}

/** An entry of the pick list. */
export interface WorkResourceOption extends Pick<WorkResource, 'f_name' | 'l_name' | 'user_profile'> {
  ID: number;
  NAME: string;
  work_resource_id: number;
  employment_profiles: Employment;
  /** The current one alone. */
  employment_profile: Employment[];
}

export const workResourceRef = <Flat extends boolean = false>(
  spec: { required?: boolean; frozen?: boolean; flat?: Flat; owned?: true; fixed?: 'kept' } = {},
): ReferenceSpec<NoInfer<Flat>, false> =>
  reference('workresources', {
    id: 'work_resource_id',
    copy: ['work_resource_name'],
    by: 'work_resource_name',
    ...spec,
  });

const EMPLOYMENT_SPECS = {
  business_entity_name: lookup('BUSINESS_ENTITY_NAMES'),
  resource_number: text({ max: 30 }),
  employment_role: lookup('WORK_EMPLOYMENT_ROLES'),
  designation: lookup('WORK_DESIGNATIONS'),
  department: lookup('WORK_DEPARTMENTS'),
  department_head: workResourceRef(),
  team: lookup('WORK_TEAMS'),
  team_lead: workResourceRef(),
  supervisor: workResourceRef(),
  work_location: lookup('WORK_LOCATIONS'),
} satisfies SpecsOf<Employment>;

/** The fields of an `Employment` in the object `at`; an empty `at` is the record itself. */
const employmentSpecs = <At extends string>(at: At) => specsIn(at, EMPLOYMENT_SPECS);

export const refOf = ({ _id, work_resource_name }: Pick<WorkResource, '_id' | 'work_resource_name'>) =>
  ({ work_resource_id: _id, work_resource_name }) satisfies WorkResourceRef;

type Employed = Partial<Pick<WorkResource, 'employment_profile'>>;

export const currentProfile = ({ employment_profile }: Employed): EmploymentProfile | undefined =>
  employment_profile?.find((line) => line.is_enabled);

/** Empty for somebody without a current profile. */
export const employmentOf = (resource: Employed): Employment =>
  Object.fromEntries(
    Object.entries(currentProfile(resource) ?? {}).filter(([name, value]) => name in EMPLOYMENT_SPECS && value),
  );

const MOST_DAYS = 36_500;
const days = (max = MOST_DAYS) => number({ min: 0, max });
const period = { effective_start_date: date(), effective_end_date: date() };
const dated = {
  max: 100,
  owned: LINE_STAMPS,
  rules: [endsAfter<DatedLine>('effective_start_date', 'effective_end_date', { or: 'sameDay' })],
};

/** It says who approves somebody's work and absences, and on which days they are paid. */
const byColleagues = byOthers<Pick<WorkResource, 'user_profile'>>(({ user_profile }) => user_profile?.user_profile_id);

/** For what an employee gets, such as pay. A new record may know only the employee whom it is for. */
export const byEmployeesColleagues = byOthers<object>(
  (record, employee) =>
    (employee as WorkResource | undefined)?.user_profile.user_profile_id ??
    (valueAt(record, 'user_profile_id') as number | undefined),
);

export const workResource = core<WorkResource>({
  path: 'workresources',
  display: 'work_resource_name',
  search: ['work_resource_name', 'l_name', 'f_name', 'short_name'],
  page: 'WORK_RESOURCES',
  fields: {
    // Pay, absences and logs belong to the person, so the record can't pass to another.
    user_profile: reference('userprofiles', {
      id: 'user_profile_id',
      copy: ['display_name'],
      by: 'display_name',
      required: true,
      fixed: true,
    }),
    f_name: text({ required: true, max: 80 }),
    l_name: text({ required: true, max: 80 }),
    short_name: text({ max: 40 }),
    marital_status: lookup('MARITAL_STATUSES'),
    marriage_date: date(),
    joining_date: date({ required: true }),
    mobile_country_code: lookup('COUNTRY_CODES'),
    mobile_number: phone({ local: true }),
    prior_total_experience: days(),
    prior_relevant_experience: days(),
    employment_profile: lines<EmploymentProfile>({
      ...dated,
      fields: {
        ...EMPLOYMENT_SPECS,
        business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true }),
        resource_number: text({ required: true, max: 30 }),
        employment_role: lookup('WORK_EMPLOYMENT_ROLES', { required: true }),
        probationary_period_in_days: days(999),
        notice_period_in_days: days(999),
        availbility_percentage: number({ min: 0, max: 100, decimals: true }),
        current_year_vacation_in_days: number({ min: 0, max: 366, decimals: true }),
        voluntary_termination: text({ max: 200 }),
        voluntary_termination_reason: lookup('REASONS_WORK_TERMINATION'),
        ...period,
        is_enabled: flag(true),
        reason_activate: lookup('REASONS_EMPLOYMENT_ACTIVATE'),
        activated_on: date(),
        reason_inactivate: lookup('REASONS_EMPLOYMENT_INACTIVATE'),
      },
    }),
    employment_profiles: object({ owned: true }),
    ...employmentSpecs('employment_profiles'),
    addresses: lines<WorkResourceAddress>({
      ...dated,
      fields: {
        address_type: lookup('ADDRESS_TYPES'),
        ...addressSpecs('', { required: true }),
        'state.state_id': number(),
        'state.state_name': text({ max: 120 }),
        mobile_country_code: lookup('COUNTRY_CODES'),
        mobile_number: phone({
          local: true,
          required: ({ mobile_country_code }: Partial<WorkResourceAddress>) => !!mobile_country_code,
        }),
        email: text({ max: 200, format: 'email' }),
        phone_number: phone(),
        ...period,
      },
    }),
    relationship_profile: lines<RelationshipProfile>({
      max: 50,
      fields: { relation_type: lookup('RELATIONSHIP_TYPES'), relation_name: text({ max: 120 }), date_of_birth: date() },
      rules: [
        notInFuture('date_of_birth'),
        ({ relation_name, date_of_birth }) =>
          relation_name?.trim() || date_of_birth
            ? undefined
            : 'COMMON_VALIDATION_MESSAGES.VALID_SELECT_ATLEAST_ONE_FIELD',
      ],
    }),
    public_profile: lines<PublicProfile>({
      ...dated,
      fields: {
        ssn_tin_pan_number: text({ max: 30 }),
        driver_license_number: text({ max: 30 }),
        pf_uan_number: text({ max: 30 }),
        aadhar_number: digits({ min: 12, max: 12 }),
        ...period,
      },
    }),
    devices: lines<DeviceAssignment>({
      max: 100,
      unique: ['device_id'],
      fields: {
        device_id: reference('workinfraelements', {
          flat: true,
          copy: ['device_name', 'device_number', 'business_entity_name'],
          required: true,
        }),
      },
    }),
    is_enabled: flag(true),
    work_resource_name: text({ owned: true }),
    total_experience: number({ owned: true }),
    relevant_experience: number({ owned: true }),
  },
  actions: { CREATE: byColleagues, EDIT: byColleagues, ACTIVATE: byColleagues, INACTIVATE: byColleagues },
  unique: [['user_profile.user_profile_id']],
  indexed: ['work_resource_name', 'l_name', 'f_name', 'employment_profiles.business_entity_name.lookup_id'],
});
