import type { Bill } from '../../../../domain/admin/tenants/billing/bill.ts';
import type { Contract } from '../../../../domain/admin/tenants/billing/contract.ts';
import type { RecordCore } from '../../../../domain/records/record-core.ts';
import { badRequest } from '../../../engine/http/refusal.ts';
import { job } from '../../../engine/jobs/job.ts';
import { collection } from '../../../engine/records/collection.ts';
import { type Billing, raiseAllBills, raiseBills } from './raise-bills.ts';

function keepOnly(draft: object, fields: readonly string[]): void {
  for (const field of Object.keys(draft)) if (!fields.includes(field)) delete draft[field as never];
}

function checkPeriod(start = '', end = ''): void {
  if (end.slice(0, 10) < start.slice(0, 10)) throw badRequest('The period ends before it starts');
}

const contractCollection = <C extends Contract, B extends Bill>(party: Billing<C, B>) =>
  collection(party.contracts, {
    beforeWrite({ draft, work: { now }, before }) {
      if (before) keepOnly(draft, ['end_date', 'is_enabled']);
      checkPeriod(draft.start_date ?? before?.start_date, draft.end_date ?? before?.end_date);
      if (draft.is_enabled && before?.is_enabled === false) draft.resumed_on = now.toISOString();
    },
    afterWrite: ({ record: { _id }, work }) => raiseBills(party, _id, work),
  });

const PAYMENT: readonly (keyof Bill)[] = [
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
];

/** Forms send the whole bill back, but what was invoiced stays as it was issued. */
const billCollection = <T extends Bill>(core: RecordCore<T>) =>
  collection(core, {
    sort: 'invoice_date$-1',
    beforeWrite({ draft, before }) {
      if (before) keepOnly(draft, PAYMENT);
      else checkPeriod(draft.invoice_period_start_date, draft.invoice_period_end_date);
    },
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
