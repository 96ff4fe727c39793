import { clientBill, clientContract } from '../../../domain/crm/clients/client-billing.ts';
import { workClient } from '../../../domain/crm/clients/work-client.ts';
import { billPages, contractPages, switchContract } from '../../admin/index.ts';
import { defaultCurrency } from '../../framework/field-groups/currency-options.ts';
import { under } from '../../framework/kinds/mount.ts';

const CLIENT = 'COMMON_PAGE_TITLES.WORK_CLIENT';

export const clientContracts = contractPages(clientContract, {
  title: 'COMMON_PAGE_TITLES.WORK_CLIENT_CONTRACT',
  base: '/workclients/:parentId/contracts',
  paths: {
    create: '/workclients/:parentId/workclientcontracts/:enterpriseId/create',
    edit: '/workclients/:id/contracts/edit',
    view: '/workclients/:id/contracts/view',
  },
  track: 'CLIENT_CONTRACT',
  columns: 'getClientContractColumnHeaders',
  links: ['contract_name'],
  parent: under(workClient, {
    key: 'client.client_id',
    values: ({ _id, client_name }) => ({ client: { client_id: _id, client_name } }),
  }),
  party: { name: 'client.client_name', label: CLIENT },
  start: () => ({ currency_code: defaultCurrency() }),
  actions: { EDIT: {}, CHECKBOX: switchContract(), VIEW: { only: 'sheet' } },
});

export const clientBills = billPages(clientBill, {
  page: 'CLIENT_BILLS_AND_PAYMENTS',
  rightsPage: 'WORK_CLIENT_BILLS_AND_PAYMENTS',
  title: 'WORK_CLIENTS.BILLS_AND_PAYMENTS',
  base: '/workclients/:parentId/billsandpayments',
  paths: { edit: '/workclients/:id/billsandpayments/edit', view: '/workclients/:id/billsandpayments/view' },
  track: 'CLIENT_BILLSANDPAYMENTS',
  columns: 'getClientBillsAndPayments',
  parent: under(workClient, { key: 'client_id' }),
  party: { name: 'client_name', label: CLIENT },
});
