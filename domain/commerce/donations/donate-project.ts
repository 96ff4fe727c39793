import type { AddressEntry, StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { isPlatformRole } from '../../admin/users/roles.ts';
import type { Actor } from '../../records/actor.ts';
import { addressSpecs, phoneSpecs } from '../../records/contact-specs.ts';
import { lastDays, mine } from '../../records/criteria.ts';
import { amount, date, list, lookup, object, person, reference, text } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, NamedPerson, PersonRef, StoredRecord, TenantRecord } from '../../records/references.ts';

/** The organizer or a coordinator; `_id` is their profile's. */
export interface ProjectMember extends StoredRecord {
  user_profile: PersonRef;
  member_name: string;
  is_coordinator: boolean;
  /** In the project's currency. */
  donation_amount: number;
}

/** A collection of money for one purpose. */
export interface DonateProject extends TenantRecord {
  donate_project_name: string;
  purpose: string;
  description?: string;
  donate_project_type: LookupRef;
  donate_project_status: LookupRef;
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;
  /** The organizer and the coordinators are chosen from their members. */
  groups: { group_id: number; group_name: string }[];
  organizer: NamedPerson;
  coordinators?: NamedPerson[];
  target_amount: number;
  currency: LookupRef;
  start_date: string;
  target_date: string;
  bank_details?: { account_number?: string; bank_name?: string; ifsc_code?: string };
  address?: Partial<Omit<AddressEntry, 'primary' | 'address_label'>>;
  attributes?: StoredAttribute[];
  /** False until the people of its groups have been told. */
  is_announced?: boolean;
  /** The sum of the donations in the project's currency. */
  amount_donated?: number;
  count_donations?: number;
  /** In replies about one project. */
  projectmembers?: ProjectMember[];
  /** In replies about one project: what was given in other currencies, which does not count towards the target. */
  other_amounts?: { currency: string; amount: number }[];
}

/** Somebody who may become the organizer or a coordinator. */
export interface Candidate {
  ID: number;
  NAME: string;
  _id: number;
  f_name: string;
  l_name: string;
  address: AddressEntry[];
}

export const PROJECTS_BASE = '/donateprojects/donateprojects';
/** Has a text in `VALIDATION_MESSAGES`. */
export const TOO_MANY_COORDINATORS = 7110;

type Person = Pick<Actor, 'me' | 'role'>;

export const isActiveProject = ({ donate_project_status }: DonateProject) =>
  donate_project_status.lookup_name === 'ACTIVE';
export const membersOf = ({ organizer, coordinators }: DonateProject) => [organizer, ...(coordinators ?? [])];

export const overseesDonations = (role: string) => role === 'ENTERPRISE_ADMIN' || isPlatformRole(role);
const runs = ({ organizer }: DonateProject, { me, role }: Person) =>
  organizer.user_profile_id === me || overseesDonations(role);
/** Checks and cash count at once, so only those who answer for the project record them. Whoever is a fan now has left. */
export const mayChooseTransaction = (project: DonateProject, { me, role }: Person) =>
  (role !== 'ENTERPRISE_EXTERNAL_USER' && membersOf(project).some(({ user_profile_id }) => user_profile_id === me)) ||
  overseesDonations(role);
/** End users organize only their own projects. */
export const mayAppoint = (organizerId: number, { me, role }: Person) =>
  role !== 'ENTERPRISE_END_USER' || organizerId === me;

export const donateProject = core<DonateProject>({
  path: 'donateprojects',
  page: 'DONATE_PROJECTS',
  display: 'donate_project_name',
  search: ['donate_project_name', 'purpose'],
  statusField: 'donate_project_status',
  fields: {
    donate_project_name: text({ required: true, max: 120 }),
    purpose: text({ required: true, max: 200 }),
    description: text({ max: 2000 }),
    donate_project_type: lookup('DONATE_PROJECT_TYPES', { required: true }),
    donate_project_status: lookup('DONATE_PROJECT_STATUSES', { required: true }),
    reason_activate: lookup('REASONS_DONATE_PROJECT_ACTIVATE'),
    reason_inactivate: lookup('REASONS_DONATE_PROJECT_INACTIVATE'),
    // Those that are kept are the terms on which people have given.
    groups: reference('groups', { id: 'group_id', copy: ['group_name'], many: true, required: true, fixed: 'kept' }),
    organizer: person({ required: true, fixed: 'kept' }),
    coordinators: person({ many: true }),
    target_amount: amount({ required: true, fixed: 'kept' }),
    currency: lookup('CURRENCIES', { required: true, fixed: 'kept' }),
    start_date: date({ required: true, fixed: 'kept' }),
    target_date: date({ required: true, fixed: 'kept' }),
    bank_details: object(),
    'bank_details.account_number': text({ max: 40 }),
    'bank_details.bank_name': text({ max: 200 }),
    'bank_details.ifsc_code': text({ max: 20 }),
    ...addressSpecs('address'),
    'address.email': text({ format: 'email', max: 200 }),
    ...phoneSpecs('address'),
    attributes: list(),
    projectmembers: list({ owned: true }),
    other_amounts: list({ owned: true }),
  },
  rules: [
    ({ target_amount }) =>
      Number(target_amount) > 0
        ? undefined
        : { text: 'COMMON_VALIDATION_MESSAGES.VALID_AMOUNT_CANNOT_BE_ZERO', field: 'target_amount' },
    endsAfter('start_date', 'target_date', { or: 'sameDay' }),
  ],
  unique: [['donate_project_name']],
  indexed: [
    'donate_project_status.lookup_name',
    'organizer.user_profile_id',
    'coordinators.user_profile_id',
    'start_date',
    'target_date',
  ],
  actions: {
    EDIT: { when: runs },
    DELETE: { when: (project, actor) => runs(project, actor) && !project.count_donations },
    ACTIVATE: { right: 'ACTIVATE', when: (project, actor) => runs(project, actor) && !isActiveProject(project) },
    INACTIVATE: { right: 'INACTIVATE', when: (project, actor) => runs(project, actor) && isActiveProject(project) },
    DONATE: { right: 'DONATE', when: isActiveProject },
  },
  tiles: {
    TOTAL_DONATE_PROJECTS: {},
    TOTAL_DONATE_PROJECTS_CLOSED: { 'donate_project_status.lookup_name': { not: 'ACTIVE' } },
    TOTAL_DONATE_PROJECTS_ACTIVE: { 'donate_project_status.lookup_name': 'ACTIVE' },
    TOTAL_DONATE_PROJECTS_IN_LAST_60_DAYS: { createdAt: lastDays(60) },
    TOTAL_DONATE_PROJECTS_IN_LAST_120_DAYS: { createdAt: lastDays(120) },
    TOTAL_DONATE_PROJECTS_IN_LAST_365_DAYS: { createdAt: lastDays(365) },
  },
  tabs: {
    MINE: [{ 'organizer.user_profile_id': mine }, { 'coordinators.user_profile_id': mine }],
    OTHERS: { 'organizer.user_profile_id': { not: mine }, 'coordinators.user_profile_id': { not: mine } },
  },
});
