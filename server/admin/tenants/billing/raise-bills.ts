import type { Bill } from '../../../../domain/admin/tenants/billing/bill.ts';
import { type BillingPeriod, periodsDue } from '../../../../domain/admin/tenants/billing/billing-periods.ts';
import type { Contract } from '../../../../domain/admin/tenants/billing/contract.ts';
import type { CoreOf } from '../../../../domain/records/record-core.ts';
import type { Server } from '../../../engine/server.ts';
import type { Work } from '../../../engine/work.ts';
import { lookupRef } from '../../config/lookup-ref.ts';

/** One party's contracts, and the bills that follow from them. */
export interface Billing<C extends Contract, B extends Bill> {
  readonly contracts: CoreOf<C>;
  readonly bills: CoreOf<B>;
  /** The platform goes on to settle with an enterprise that has become inactive. */
  readonly whileInactive?: true;
  /** The fields by which a bill names the contract's party. */
  party?(contract: C): Partial<B>;
}

/** A contract that began long ago catches up over several runs. */
const MOST_AT_ONCE = 60;

/** What a contract invoices for one period; `series` begins the number. */
export const invoiceFor = (contract: Contract, period: BillingPeriod, series = contract.contract_number) => ({
  invoice_number: `${series}-${String(period.number).padStart(3, '0')}`,
  invoice_period_type: contract.payment_terms,
  invoice_period_start_date: period.start,
  invoice_period_end_date: period.end,
  amount_due: contract.amount_per_period,
  invoice_currency_code: contract.currency_code,
});

/** The contract counts its billed periods in the same transaction, so none is billed twice, not even a deleted bill's. */
export async function raiseBills<C extends Contract, B extends Bill>(billing: Billing<C, B>, id: number, work: Work) {
  const contract = await work.records.hold(billing.contracts, id);
  if (!contract?.is_enabled || (await work.server.isInactive(contract.enterprise.enterprise_id))) return;
  const due = periodsDue(contract, work.now, MOST_AT_ONCE);
  if (!due.length) return;
  const invoice_payment_status = await lookupRef(work, 'INVOICE_PAYMENT_STATUSES', 'DUE');
  for (const period of due)
    await work.records.insert(billing.bills, {
      ...invoiceFor(contract, period),
      ...billing.party?.(contract),
      enterprise: contract.enterprise,
      invoice_date: `${work.now.toISOString().slice(0, 10)}T00:00:00.000Z`,
      invoice_payment_status,
    } as Partial<B>);
  await work.records.updateQuietly(billing.contracts, id, { periods_billed: due.at(-1)!.number } as Partial<C>);
}

/** Each contract has a transaction of its own: one that fails keeps no other from being billed. */
export async function raiseAllBills<C extends Contract, B extends Bill>(billing: Billing<C, B>, server: Server) {
  const { contracts } = billing;
  const enabled = await server.read(server.itself, ({ records }) =>
    records.find(contracts, { path: 'is_enabled', is: true }),
  );
  for (const contract of enabled)
    try {
      if (!periodsDue(contract, new Date(), 1).length) continue;
      await server.write(server.itself, (work) => raiseBills(billing, contract._id, work));
    } catch (error) {
      server.log(`billing ${contracts.path} ${contract._id}`, error);
    }
}
