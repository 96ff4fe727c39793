import { enterpriseBill } from '../../../../domain/admin/tenants/billing/bill.ts';
import { enterpriseContract } from '../../../../domain/admin/tenants/billing/contract.ts';
import { enterprise, type Enterprise } from '../../../../domain/admin/tenants/enterprise.ts';
import { currencies } from '../../../framework/field-groups/currency-options.ts';
import { under } from '../../../framework/kinds/mount.ts';
import { billPages } from './bill-pages.ts';
import { contractPages, switchContract } from './contract-pages.ts';

const parent = under(enterprise, {
  key: 'enterprise.enterprise_id',
  values: (one) => ({ enterprise: one.enterprise }),
});
const party = { name: 'enterprise.short_name', label: 'COMMON_PAGE_TITLES.ENTERPRISE' } as const;

export const enterpriseContracts = contractPages(enterpriseContract, {
  title: 'COMMON_PAGE_TITLES.CONTRACTS',
  base: '/enterprises/:parentId/contracts',
  paths: { edit: '/enterprises/:id/contracts/edit', view: '/enterprises/:id/contracts/view' },
  track: 'CONTRACT',
  columns: 'getContractColumnHeaders',
  parent,
  party,
  terms: { licensing_mode: { label: 'CONTRACTS.LICENSING_MODE' } },
  start: async (context) => {
    const preferred = (context.parent as Enterprise).preferences?.default_currency;
    return (await currencies(context)).some(({ ID }) => ID === preferred?.lookup_id)
      ? { currency_code: preferred }
      : {};
  },
  actions: {
    ACTIVATE: { only: 'sheet', ...switchContract() },
    EDIT: { sheet: { when: ({ is_enabled }) => is_enabled } },
    INACTIVATE: { only: 'sheet', ...switchContract() },
    VIEW: {},
    CHECKBOX: { only: 'table', ...switchContract() },
  },
});

export const enterpriseBills = billPages(enterpriseBill, {
  title: 'COMMON_PAGE_TITLES.BILLS_AND_PAYMENTS',
  base: '/enterprises/billsandpayments',
  paths: { list: '/enterprises/billsandpayments/:parentId' },
  track: 'BILLSANDPAYMENTS',
  columns: 'getBillsAndPayments',
  parent,
  party,
});
