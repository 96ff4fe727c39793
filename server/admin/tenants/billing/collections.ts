import type { Bill } from '../../../../domain/admin/tenants/billing/bill.ts';
import type { Contract } from '../../../../domain/admin/tenants/billing/contract.ts';
import type { CoreOf } from '../../../../domain/records/record-core.ts';
import { job } from '../../../engine/jobs/job.ts';
import { collection } from '../../../engine/records/collection.ts';
import type { Adapt } from '../../../engine/records/hooks.ts';
import { type Billing, raiseAllBills, raiseBills } from './raise-bills.ts';

/** Forms send the whole record back, but what was agreed or invoiced stays as it is. */
const changing =
  <T>(...fields: (keyof T & string)[]) =>
  ({ body, before }: Adapt<T>) =>
    before ? Object.fromEntries(fields.filter((name) => name in body).map((name) => [name, body[name]])) : body;

const contractCollection = <C extends Contract, B extends Bill>(party: Billing<C, B>) =>
  collection(party.contracts, {
    adapt: changing<C>('end_date', 'is_enabled'),
    beforeWrite({ draft, work: { now }, before }) {
      if (draft.is_enabled && before?.is_enabled === false) draft.resumed_on = now.toISOString();
    },
    afterWrite: ({ record: { _id }, work }) => raiseBills(party, _id, work),
  });

const billCollection = <T extends Bill>(core: CoreOf<T>) =>
  collection(core, {
    sort: 'invoice_date$-1',
    adapt: changing<T>(
      'invoice_payment_status',
      'invoice_currency_code',
      'order_id',
      'mid',
      'trx_id',
      'txn_amount',
      'payment_mode',
      'txn_date',
      'respcode',
      'respmsg',
      'gatewayname',
      'banktrx_id',
    ),
  });

/** A party's two collections, and the job that bills each period of an enabled contract when it begins. */
export const billing = <C extends Contract, B extends Bill>(party: Billing<C, B>) => [
  contractCollection(party),
  billCollection(party.bills),
  job(`raise ${party.bills.path}`, 300, (server) => raiseAllBills(party, server)),
];

export const CONTRACT_RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'STATS', 'FILTERS'] as const;
/** No page makes a bill: CREATE is for an invoicing system that posts further ones. */
export const BILL_RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'STATS', 'FILTERS'] as const;
