import type { AddressEntry, ContactLine, StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { statusRules } from '../../records/action-rules.ts';
import { addressSpecs, contactList, phoneSpecs } from '../../records/contact-specs.ts';
import { datetime, lines, list, lookup, object, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { type CrmSalesRepEntry, salesRepLines } from './crm-sales-rep.ts';
import { type StampedLine, STAMPS } from './periods.ts';

export interface CrmAccountRelationship extends StampedLine {
  related_account_id: number;
  related_account_name: string;
  relation_type?: LookupRef;
}

/** An organisation that the enterprise sells to. */
export interface CrmAccount extends TenantRecord {
  business_entity_name: LookupRef;
  account_name: string;
  account_short_name: string;
  account_type: LookupRef;
  account_sub_type?: LookupRef;
  industry_type?: LookupRef;
  industry_sub_type?: LookupRef;
  annual_revenue?: LookupRef;
  employee_count?: LookupRef;
  description?: string;
  address?: Partial<Omit<AddressEntry, 'primary'>>;
  contact_details?: ContactLine[];
  attributes?: StoredAttribute[];
  sales_rep?: CrmSalesRepEntry[];
  relationships?: CrmAccountRelationship[];
  status: LookupRef;
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;
}

export const crmAccount = core<CrmAccount>({
  path: 'crmaccounts',
  page: 'CRM_ACCOUNTS',
  display: 'account_name',
  search: ['account_name', 'account_short_name', 'address.city'],
  actions: statusRules,
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true }),
    account_name: text({ required: true, max: 120 }),
    account_short_name: text({ required: true, max: 40 }),
    account_type: lookup('CRM_ACCOUNT_TYPES', { required: true }),
    account_sub_type: lookup('CRM_ACCOUNT_SUBTYPES'),
    industry_type: lookup('CRM_ACCOUNT_INDUSTRY_TYPES'),
    industry_sub_type: lookup('CRM_ACCOUNT_INDUSTRY_SUBTYPES'),
    annual_revenue: lookup('CRM_ACCOUNT_ANNUAL_REVENUE'),
    employee_count: lookup('CRM_ACCOUNT_EMPLOYEE_COUNT'),
    description: text({ max: 2000 }),
    address: object(),
    'address.address_label': text({ max: 120 }),
    ...addressSpecs('address'),
    'address.email': text({ format: 'email', max: 200 }),
    ...phoneSpecs('address'),
    contact_details: contactList(),
    attributes: list(),
    sales_rep: salesRepLines(datetime),
    relationships: lines<CrmAccountRelationship>({
      max: 100,
      fields: {
        related_account_id: reference('crmaccounts', {
          flat: true,
          copy: { related_account_name: 'account_name' },
          required: true,
        }),
        relation_type: lookup('CRM_ACCOUNT_RELATION_TYPES'),
      },
      unique: ['related_account_id'],
      owned: STAMPS,
      canRemove: () => false,
    }),
    status: lookup('CRM_ACCOUNT_STATUSES', { required: true }),
    reason_activate: lookup('REASONS_CRM_ACCOUNT_ACTIVATE'),
    reason_inactivate: lookup('REASONS_CRM_ACCOUNT_INACTIVATE'),
  },
  rules: [
    ({ _id, relationships = [] }) => {
      const place = _id === undefined ? -1 : relationships.findIndex((one) => one.related_account_id === _id);
      return place < 0
        ? undefined
        : { text: 'CRM_ACCOUNTS.RELATED_TO_ITSELF', field: `relationships.${place}.related_account_id` };
    },
  ],
  indexed: ['account_name', 'account_short_name', 'status.lookup_name', 'account_type.lookup_name'],
});
