import { crmAccount, type CrmAccount, type CrmAccountRelationship } from '../../../domain/crm/sales/crm-account.ts';
import type { CrmSalesRepEntry } from '../../../domain/crm/sales/crm-sales-rep.ts';
import { storedAttributes } from '../../framework/blocks/attributes-part.ts';
import { contactPart } from '../../framework/blocks/record-parts.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import { attachments } from '../../framework/files/attachments.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { fromEnterprise } from '../../framework/forms/from-enterprise.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import { servedBy, underSalesRep } from './crm-sales-reps.ts';
import { endsNoEarlierDay, now, SALES_REP_TABLE, stampFields } from './sales-lines.ts';

const atPrimaryAddress = fromEnterprise<CrmAccount>(({ address = [] }) => {
  const { primary: _, _id, ...found } = { _id: undefined, primary: true, ...address.find(({ primary }) => primary) };
  return { address: found };
});

const storedReason = (name: 'reason_activate' | 'reason_inactivate'): KindField<CrmAccount> => ({
  label: `COMMON_FIELDS.${name.toUpperCase()}`,
  in: ['edit', 'view'],
  fixed: ['edit'],
  when: ({ values }) => !!values[name],
});

export const crmAccounts = kind(crmAccount, {
  title: 'COMMON_PAGE_TITLES.CRM_ACCOUNTS',
  recordTitle: 'COMMON_PAGE_TITLES.CRM_ACCOUNT',
  base: '/crmaccounts/crmaccounts',
  fields: {
    account_name: { label: 'CRM_ACCOUNTS.ACCOUNT_NAME' },
    account_short_name: { label: 'ENTERPRISES.SHORT_NAME' },
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    account_type: { label: 'COMMON_FIELDS.TYPE', pick: 0 },
    account_sub_type: { label: 'COMMON_FIELDS.SUB_TYPE' },
    status: { label: 'COMMON_FIELDS.STATUS', pick: 0, fixed: ['edit'] },
    reason_activate: storedReason('reason_activate'),
    reason_inactivate: storedReason('reason_inactivate'),
    industry_type: { label: 'COMMON_FIELDS.CRM_INDUSTRY_TYPE' },
    industry_sub_type: { label: 'CRM_ACCOUNTS.INDUSTRY_SUB_TYPE' },
    annual_revenue: { label: 'CRM_ACCOUNTS.ANNUAL_REVENUE' },
    employee_count: { label: 'CRM_ACCOUNTS.EMPLOYEE_COUNT' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...inSection<CrmAccount>('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', {
      'address.address_label': { label: 'ENTERPRISES.LABEL' },
      ...addressFields<CrmAccount>('address'),
      'address.email': { label: 'COMMON_FIELDS.EMAIL' },
      ...phoneFields<CrmAccount>('address'),
    }),
    contact_details: contactPart('crmaccounts'),
    sales_rep: lineTable<CrmSalesRepEntry, CrmAccount>({
      ...SALES_REP_TABLE,
      start: () => ({ from_date: now() }),
      rules: [endsNoEarlierDay('from_date', 'to_date')],
    }),
    relationships: lineTable<CrmAccountRelationship, CrmAccount>({
      label: 'CRM_ACCOUNTS.RELATIONSHIPS',
      name: 'CRM_ACCOUNTS.RELATIONSHIP',
      fields: {
        related_account_id: { label: 'CRM_ACCOUNTS.CRM_RELATED_ACCOUNT' },
        relation_type: { label: 'CRM_ACCOUNTS.CRM_RELATION_TYPE', pick: 0 },
        ...stampFields<CrmAccountRelationship>(),
      },
      columns: ['related_account_id', 'relation_type'],
      ids: { VIEW: { dialog: 'relationshipDetailsModal' } },
    }),
    attributes: storedAttributes('CRM_ACCOUNTS'),
    $attachments: attachments({ objectType: 'CRM_ACCOUNTS' }),
  },
  actions: { ACTIVATE: {}, EDIT: {}, INACTIVATE: {}, VIEW: {} },
  list: {
    columns: 'getCrmAccountsColumnHeaders',
    lines: ['account_name', ['account_type', 'industry_type'], 'address.city'],
    links: ['account_short_name'],
    header: { IMPORT: importing('crmAccounts', { hint: 'CRM_ACCOUNTS.IMPORT_ACCOUNTS' }) },
  },
  create: {
    start: atPrimaryAddress,
    fields: {
      industry_type: { pick: 0 },
      industry_sub_type: { pick: 0 },
      annual_revenue: { pick: 0 },
      employee_count: { pick: 0 },
    },
  },
  edit: { title: ({ account_name }) => account_name },
  view: {},
  status: { statuses: 'CRM_ACCOUNT_STATUSES', reasons: 'REASONS_CRM_ACCOUNT' },
});

export const accountsOfSalesRep = mount(crmAccounts, {
  page: 'CRM_SALES_REP_ACCOUNTS',
  rightsPage: 'CRM_ACCOUNTS',
  base: '/crmsalesreps/:parentId/crmaccounts',
  paths: {
    create: '/crmsalesreps/:parentId/crmaccounts/crmsalesrepaccounts-create',
    edit: `${crmAccounts.base}/:id/edit`,
    status: `${crmAccounts.base}/:id/status`,
    view: `${crmAccounts.base}/:id/view`,
  },
  parent: underSalesRep,
  list: { title: () => crmAccounts.title },
  create: {
    ...crmAccounts.create,
    start: async (context) => ({ ...(await atPrimaryAddress(context)), ...servedBy(context.parent, now()) }),
  },
});

export const underAccount = under(crmAccount, {
  key: 'account_details.account_id',
  values: ({ _id, account_name, account_short_name }) => ({
    account_details: { account_id: _id, account_name, account_short_name },
  }),
});
