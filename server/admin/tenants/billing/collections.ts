import { type Bill, isSettledForLess, statusByPayment } from '../../../../domain/admin/tenants/billing/bill.ts';
import type { Contract } from '../../../../domain/admin/tenants/billing/contract.ts';
import { enterprise, type Enterprise, isInactive } from '../../../../domain/admin/tenants/enterprise.ts';
import { coreFor } from '../../../../domain/records/record-core.ts';
import { job } from '../../../engine/jobs/job.ts';
import { collection } from '../../../engine/records/collection.ts';
import type { BeforeWrite } from '../../../engine/records/hooks.ts';
import { lookupRef } from '../../config/lookup-ref.ts';
import { type Billing, raiseAllBills, raiseBills } from './raise-bills.ts';

const contractCollection = <C extends Contract, B extends Bill>(party: Billing<C, B>) =>
  collection(party.contracts, {
    whileInactive: party.whileInactive,
    beforeWrite({ draft, work: { now }, before }) {
      if (draft.is_enabled && before?.is_enabled === false) draft.resumed_on = now.toISOString();
    },
    afterWrite: ({ record: { _id }, work }) => raiseBills(party, _id, work),
    /** No bills are made for the time in which the enterprise was inactive. */
    async otherWritten({ record, before, core, work: { records, now } }) {
      if (core.path !== enterprise.path || !before) return;
      if (!isInactive(before as Enterprise) || isInactive(record as Enterprise)) return;
      const running = [
        { path: 'enterprise.enterprise_id', is: record._id },
        { path: 'is_enabled', is: true },
      ];
      await records.changeAll<Contract>(party.contracts, { all: running }, () => ({ resumed_on: now.toISOString() }));
    },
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

const billCollection = <C extends Contract, B extends Bill>({ bills, whileInactive }: Billing<C, B>) =>
  collection(coreFor<Bill>(bills), { whileInactive, sort: 'invoice_date$-1', beforeWrite: setStatus });

/** A party's two collections, and the job that bills each period of an enabled contract when it begins. */
export const billing = <C extends Contract, B extends Bill>(party: Billing<C, B>) => [
  contractCollection(party),
  billCollection(party),
  job(`raise ${party.bills.path}`, 300, (server) => raiseAllBills(party, server)),
];

export const CONTRACT_RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'STATS', 'FILTERS'] as const;
/** No page makes a bill: CREATE is for an invoicing system that posts further ones. */
export const BILL_RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'STATS', 'FILTERS'] as const;
