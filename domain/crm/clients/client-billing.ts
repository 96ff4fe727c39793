import { type Bill, billCore } from '../../admin/tenants/billing/bill.ts';
import { type Contract, contractCore } from '../../admin/tenants/billing/contract.ts';
import { reference } from '../../records/fields.ts';

export interface ClientContract extends Contract {
  client: { client_id: number; client_name: string };
}

export const clientContract = contractCore<ClientContract>(
  {
    path: 'clientcontracts',
    page: 'CLIENT_CONTRACTS',
    key: 'client.client_id',
    fields: { client: reference('clients', { id: 'client_id', copy: ['client_name'], required: true, fixed: 'kept' }) },
  },
  { prefix: 'CC-' },
);

export interface ClientBill extends Bill {
  client_id: number;
  client_name: string;
}

export const clientBill = billCore<ClientBill>({
  path: 'clientbillsandpayments',
  page: 'WORK_CLIENT_BILLS_AND_PAYMENTS',
  key: 'client_id',
  fields: { client_id: reference('clients', { flat: true, copy: ['client_name'], required: true, fixed: 'kept' }) },
});
