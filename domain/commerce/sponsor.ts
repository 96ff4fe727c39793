import { type Bill, billCore, isCancelledBill } from '../admin/tenants/billing/bill.ts';
import { type Contract, contractCore } from '../admin/tenants/billing/contract.ts';
import { statusRules } from '../records/action-rules.ts';
import { addressSpecs, contactList } from '../records/contact-specs.ts';
import { image, list, lookup, object, reference, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';
import type { Rule } from '../records/rules.ts';
import type { AddressEntry, ContactLine, StoredAttribute } from '../admin/tenants/enterprise.ts';
import { preferenceSpecs, type UserPreferences } from '../admin/users/preferences.ts';

export interface SponsorRef {
  _id: number;
  sponsor_name: string;
}

/** Who pays for banners, and holds contracts with the enterprise. */
export interface Sponsor extends TenantRecord {
  sponsor_name: string;
  sponsor_short_name: string;
  sponsor_type: LookupRef;
  sponsor_sub_type?: LookupRef;
  status: LookupRef;
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;
  description?: string;
  address: Omit<AddressEntry, 'primary'>;
  contact_details: ContactLine[];
  preferences?: UserPreferences;
  attributes?: StoredAttribute[];
  sponsor_icon?: string;
  sponsor_icon_file_path?: string;
}

export const sponsor = core<Sponsor>({
  path: 'sponsors',
  page: 'SPONSORS',
  json: 'SponsorsData',
  display: 'sponsor_name',
  search: ['sponsor_name', 'sponsor_short_name', 'address.city'],
  actions: statusRules,
  fields: {
    sponsor_name: text({ required: true, max: 120 }),
    sponsor_short_name: text({ required: true, max: 40 }),
    sponsor_type: lookup('SPONSOR_TYPES', { required: true }),
    sponsor_sub_type: lookup('SPONSOR_SUBTYPES'),
    status: lookup('SPONSOR_STATUSES', { required: true }),
    reason_activate: lookup('REASONS_ENTERPRISE_ACTIVATE'),
    reason_inactivate: lookup('REASONS_ENTERPRISE_INACTIVATE'),
    description: text({ max: 2000 }),
    address: object({ required: true }),
    'address.address_label': text({ max: 120 }),
    ...addressSpecs('address', { required: true }),
    contact_details: contactList({ min: 1 }),
    ...preferenceSpecs,
    attributes: list(),
    sponsor_icon_file_path: image('sponsorIcon', 'sponsor_icon', { public: true }),
  },
  unique: [['sponsor_name']],
  indexed: ['status.lookup_name', 'sponsor_type.lookup_name'],
});

export const sponsorReference = reference('sponsors', { copy: ['sponsor_name'], required: true });

interface OfSponsor {
  sponsor_id: number;
  sponsor_name: string;
}
export interface SponsorContract extends Contract, OfSponsor {}
export interface SponsorBill extends Bill, OfSponsor {}

const sponsor_id = reference('sponsors', { flat: true, copy: ['sponsor_name'], required: true, fixed: 'kept' });

export const NO_AMOUNT = 'COMMON_VALIDATION_MESSAGES.VALID_AMOUNT_CANNOT_BE_ZERO';
const isNothing = (amount: number | null | undefined) => !(Number(amount) > 0);
/** A sponsor pays for whatever is agreed. */
export const agreesOnNothing = ({ amount_per_period }: { amount_per_period?: number | null }) =>
  isNothing(amount_per_period);
export const paysNothing = (bill: { txn_amount?: number | null; invoice_payment_status?: LookupRef | null }) =>
  !isCancelledBill(bill) && isNothing(bill.txn_amount);
const amountRule: Rule<SponsorContract> = (contract) =>
  agreesOnNothing(contract) ? { text: NO_AMOUNT, field: 'amount_per_period' } : undefined;
/** A new bill may wait for its payment. */
const paymentRule: Rule<SponsorBill> = (bill, { before }) =>
  (before || bill.txn_amount !== undefined) && paysNothing(bill) ? { text: NO_AMOUNT, field: 'txn_amount' } : undefined;

export const sponsorContract = contractCore<SponsorContract>(
  {
    path: 'sponsorcontracts',
    page: 'SPONSOR_CONTRACTS',
    key: 'sponsor_id',
    fields: { sponsor_id },
    rules: [amountRule],
  },
  { prefix: 'SC-' },
);
export const sponsorBill = billCore<SponsorBill>({
  path: 'sponsorbillsandpayments',
  page: 'SPONSOR_BILLS_AND_PAYMENTS',
  key: 'sponsor_id',
  fields: { sponsor_id },
  rules: [paymentRule],
});
