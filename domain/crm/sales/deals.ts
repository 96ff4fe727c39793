import { moneyOf } from '../../records/amounts.ts';
import { phoneSpecs } from '../../records/contact-specs.ts';
import { amount, date, digits, lines, lookup, number, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { isEmpty } from '../../records/rules.ts';
import { type CrmSalesRepEntry, salesRepLines } from './crm-sales-rep.ts';

export interface CrmContactEntry {
  _id?: number;
  fname: string;
  lname: string;
  email: string;
  phone_country_code: LookupRef;
  phone: string;
  phone_extn?: string;
}

export interface OpportunityLine {
  _id?: number;
  product_service: string;
  quantity?: number;
  price?: number;
  line_total?: number;
  line_description: string;
}

/** What the quantity costs; a discount can make the line's total another one. */
export const lineTotal = (
  { quantity, price }: { readonly [name in 'quantity' | 'price']?: number | null },
  currency?: LookupRef | null,
): number | undefined =>
  isEmpty(quantity) || isEmpty(price) ? undefined : moneyOf(quantity! * price!, currency?.lookup_name);

/** What opportunities and quotes have in common. */
export interface Deal extends TenantRecord {
  business_entity_name: LookupRef;
  account_details: { account_id: number; account_name: string; account_short_name: string };
  contact_details: CrmContactEntry[];
  currency?: LookupRef;
  estimated_closure?: LookupRef;
  probability_closure?: LookupRef;
  sales_rep: CrmSalesRepEntry[];
  description: string;
  status?: LookupRef;
}

/** A prospective sale to an account. */
export interface CrmOpportunity extends Deal {
  opportunity_num: string;
  opportunity_name: string;
  opportunity_type: LookupRef;
  expected_close_date?: string;
  opportunity_total?: number;
  opportunity_focus?: LookupRef;
  sales_stage?: LookupRef;
  opportunity_lines: OpportunityLine[];
}

/** A priced offer to an account. */
export interface CrmQuote extends Deal {
  quote_num: string;
  quote_name: string;
  quote_type: LookupRef;
  quote_expiry_date?: string;
  quote_total?: number;
  quote_focus?: LookupRef;
  reference_opportunity?: { opportunity_id: number; opportunity_name: string; opportunity_num: string };
  quote_lines: OpportunityLine[];
}

/** Starts the names of a deal's own fields, and in capitals those of its lookup types. */
export type DealWord = 'opportunity' | 'quote';

const atLeastOne = { required: true, min: 1, max: 200 };

function dealSpecs(word: DealWord) {
  const type = word.toUpperCase();
  return {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: true }),
    account_details: reference('crmaccounts', {
      id: 'account_id',
      copy: ['account_name', 'account_short_name'],
      by: 'account_name',
      required: true,
      fixed: true,
    }),
    [`${word}_num`]: text({ required: true, fixed: true, max: 30 }),
    [`${word}_name`]: text({ required: true, max: 120 }),
    [`${word}_type`]: lookup(`${type}_TYPES`, { required: true }),
    currency: lookup('CURRENCIES'),
    [`${word}_total`]: amount({ sums: `${word}_lines.line_total` }),
    [`${word}_focus`]: lookup(`${type}_FOCUS`),
    estimated_closure: lookup(`${type}_ESTIMATED_CLOSURE`),
    probability_closure: lookup(`${type}_PROBABILITY_CLOSURE`),
    status: lookup(`${type}_STATUSES`),
    description: text({ required: true, max: 2000 }),
    contact_details: lines<CrmContactEntry>({
      ...atLeastOne,
      fields: {
        fname: text({ required: true, max: 80 }),
        lname: text({ required: true, max: 80 }),
        email: text({ required: true, format: 'email', max: 200 }),
        ...phoneSpecs('', { required: true }),
        phone_extn: digits({ max: 10 }),
      },
    }),
    sales_rep: salesRepLines(date, 1),
    [`${word}_lines`]: lines<OpportunityLine>({
      ...atLeastOne,
      fields: {
        product_service: text({ required: true, max: 200 }),
        quantity: number({ min: 0, max: 1e9, decimals: true }),
        price: amount(),
        line_total: amount(),
        line_description: text({ required: true, max: 1000 }),
      },
    }),
  };
}

export const crmOpportunity = core<CrmOpportunity>({
  path: 'crmopportunities',
  page: 'CRM_OPPORTUNITIES',
  display: 'opportunity_name',
  search: ['opportunity_name', 'opportunity_num', 'account_details.account_name'],
  fields: {
    ...dealSpecs('opportunity'),
    expected_close_date: date(),
    sales_stage: lookup('OPPORTUNITY_SALES_STAGES'),
  },
  indexed: ['opportunity_name', 'opportunity_num', 'account_details.account_id', 'status.lookup_name'],
});

export const crmQuote = core<CrmQuote>({
  path: 'crmquotes',
  page: 'CRM_QUOTES',
  display: 'quote_name',
  search: ['quote_name', 'quote_num', 'account_details.account_name'],
  fields: {
    ...dealSpecs('quote'),
    quote_expiry_date: date(),
    reference_opportunity: reference('crmopportunities', {
      id: 'opportunity_id',
      copy: ['opportunity_name', 'opportunity_num'],
      by: 'opportunity_num',
      within: { 'account_details.account_id': 'account_details.account_id' },
    }),
  },
  decided: {
    made: ({ status }) => status?.lookup_name === 'ACCEPTED',
    about: ['quote_lines', 'quote_total', 'currency', 'quote_expiry_date'],
  },
  indexed: ['quote_name', 'quote_num', 'account_details.account_id', 'status.lookup_name'],
});
