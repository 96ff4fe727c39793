import type { Bill } from '../../../../domain/admin/tenants/billing/bill.ts';
import type { Contract } from '../../../../domain/admin/tenants/billing/contract.ts';
import type { RecordCore } from '../../../../domain/records/record-core.ts';
import { badRequest } from '../../../engine/http/refusal.ts';
import { collection } from '../../../engine/records/collection.ts';

function keepOnly(draft: object, fields: readonly string[]): void {
  for (const field of Object.keys(draft)) if (!fields.includes(field)) delete draft[field as never];
}

function checkPeriod(start = '', end = ''): void {
  if (end.slice(0, 10) < start.slice(0, 10)) throw badRequest('The period ends before it starts');
}

export const contractCollection = <T extends Contract>(core: RecordCore<T>) =>
  collection(core, {
    beforeWrite(draft, _work, before) {
      if (before) keepOnly(draft, ['end_date', 'is_enabled']);
      checkPeriod(draft.start_date ?? before?.start_date, draft.end_date ?? before?.end_date);
    },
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
export const billCollection = <T extends Bill>(core: RecordCore<T>) =>
  collection(core, {
    sort: 'invoice_date$-1',
    beforeWrite(draft, _work, before) {
      if (before) keepOnly(draft, PAYMENT);
      else checkPeriod(draft.invoice_period_start_date, draft.invoice_period_end_date);
    },
  });

export const CONTRACT_RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'STATS', 'FILTERS'] as const;
/** No page makes a bill: CREATE is for the invoicing system that posts them. */
export const BILL_RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'STATS', 'FILTERS'] as const;
