import { type Bill, isSettledForLess, statusByPayment } from '../../../../domain/admin/tenants/billing/bill.ts';
import type { Contract } from '../../../../domain/admin/tenants/billing/contract.ts';
import { coreFor, type CoreOf } from '../../../../domain/records/record-core.ts';
import { job } from '../../../engine/jobs/job.ts';
import { collection } from '../../../engine/records/collection.ts';
import type { BeforeWrite } from '../../../engine/records/hooks.ts';
import { lookupRef } from '../../config/lookup-ref.ts';
import { type Billing, raiseAllBills, raiseBills } from './raise-bills.ts';

const contractCollection = <C extends Contract, B extends Bill>(party: Billing<C, B>) =>
  collection(party.contracts, {
    beforeWrite({ draft, work: { now }, before }) {
      if (draft.is_enabled && before?.is_enabled === false) draft.resumed_on = now.toISOString();
    },
    afterWrite: ({ record: { _id }, work }) => raiseBills(party, _id, work),
  });

/** An amount sets the status with it, unless the sender has chosen another one, or lets the rest off. */
async function setStatus({ draft, before, work }: BeforeWrite<Bill>): Promise<void> {
  const bill = { ...before, ...draft } as Bill;
  if (!before || bill.txn_amount === before.txn_amount) return;
  const known = before.invoice_payment_status.lookup_id;
  const isChosen =
    draft.invoice_payment_status && (isSettledForLess(bill) || bill.invoice_payment_status.lookup_id !== known);
  const status = isChosen ? undefined : statusByPayment(bill);
  if (status) draft.invoice_payment_status = await lookupRef(work, 'INVOICE_PAYMENT_STATUSES', status);
}

const billCollection = <T extends Bill>(core: CoreOf<T>) =>
  collection(coreFor<Bill>(core), { sort: 'invoice_date$-1', beforeWrite: setStatus });

/** A party's two collections, and the job that bills each period of an enabled contract when it begins. */
export const billing = <C extends Contract, B extends Bill>(party: Billing<C, B>) => [
  contractCollection(party),
  billCollection(party.bills),
  job(`raise ${party.bills.path}`, 300, (server) => raiseAllBills(party, server)),
];

export const CONTRACT_RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'STATS', 'FILTERS'] as const;
/** No page makes a bill: CREATE is for an invoicing system that posts further ones. */
export const BILL_RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'STATS', 'FILTERS'] as const;
