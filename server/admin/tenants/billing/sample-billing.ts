/*
 * Turns a short description of a contract into the records that seeds store. `sampleContract`
 * makes the contract and counts the periods that are due by now as billed; `sampleBills` builds
 * the same contract again and makes the bills for those periods. Both use the seed's own `now`, so
 * that count and bills agree.
 */
import type { Bill } from '../../../../domain/admin/tenants/billing/bill.ts';
import { periodsDue } from '../../../../domain/admin/tenants/billing/billing-periods.ts';
import type { Contract } from '../../../../domain/admin/tenants/billing/contract.ts';
import { moneyOf } from '../../../../domain/records/amounts.ts';
import type { SeedWork } from '../../../engine/seeds/seed.ts';
import { invoiceFor } from './raise-bills.ts';

export interface SampleContract {
  readonly name: string;
  readonly about: string;
  readonly type: string;
  readonly terms: 'MONTHLY' | 'QUARTERLY' | 'YEARLY';
  readonly amount: number;
  readonly currency: string;
  /** Its first and last day, counted from today. */
  readonly days: readonly [number, number];
  readonly isOff?: true;
  /** The state of its newest bill; the earlier ones are paid. */
  readonly lastBill?: 'DUE' | 'OVERDUE' | 'PARTLY_PAID';
}

const BILLS_KEPT = 4;

/**
 * Cuts the time off, so that contracts begin and end at midnight UTC.
 */
const dayOf = ({ daysFromNow }: SeedWork, days: number) => `${daysFromNow(days).slice(0, 10)}T00:00:00.000Z`;

export function sampleContract(sample: SampleContract, seed: SeedWork): Partial<Contract> {
  const contract = {
    contract_name: sample.name,
    description: sample.about,
    contract_type: seed.lookup('CONTRACT_TYPES', sample.type),
    payment_terms: seed.lookup('BILLING_CYCLES', sample.terms),
    amount_per_period: sample.amount,
    currency_code: seed.lookup('CURRENCIES', sample.currency),
    start_date: dayOf(seed, sample.days[0]),
    end_date: dayOf(seed, sample.days[1]),
    is_enabled: !sample.isOff,
  };
  // With this count the job goes on after the sample periods and does not bill them again.
  return { ...contract, periods_billed: periodsDue(contract, seed.work.now).length };
}

/** The bills of a contract's last periods; `series` begins their numbers. */
export function sampleBills(sample: SampleContract, series: string, seed: SeedWork): Partial<Bill>[] {
  const contract = sampleContract(sample, seed) as Contract;
  const [first] = sample.days;
  // The count is set back to 0, as the contract would otherwise have no period left to bill.
  const periods = periodsDue({ ...contract, periods_billed: 0 }, seed.work.now);
  const bills = periods.map((period): Partial<Bill> => {
    // A sample without `lastBill` has its newest bill paid too.
    const status = (period === periods.at(-1) && sample.lastBill) || 'PAID';
    const invoice = invoiceFor(contract, period, series);
    // Days from now to the period's start, zero or negative for a period that has begun. Payment
    // follows nine days later but not after today: a start 40 days ago gives -31, one 4 days ago
    // gives 0.
    const day = Math.ceil((Date.parse(period.start) - seed.work.now.getTime()) / 86_400_000);
    // PAID and PARTLY_PAID both end in PAID and get payment fields; for DUE and OVERDUE the spread
    // adds nothing. A part payment is half the amount, 21000 of 42000. Subtracting `first` gives
    // contracts with different first days different transaction numbers for the same period.
    return {
      ...invoice,
      invoice_date: period.start,
      invoice_payment_status: seed.lookup('INVOICE_PAYMENT_STATUSES', status),
      ...(status.endsWith('PAID') && {
        order_id: `ORD-${invoice.invoice_number}`,
        mid: 'M-204817',
        trx_id: `T${7_310_000 + period.number * 137 - first}`,
        txn_amount: status === 'PAID' ? sample.amount : moneyOf(sample.amount / 2, sample.currency),
        payment_mode: seed.lookup('PAYMENT_MODES', 'BANK_TRANSFER'),
        txn_date: dayOf(seed, Math.min(day + 9, 0)),
        respcode: '01',
        respmsg: 'Payment received',
        gatewayname: 'House bank',
        banktrx_id: `B${5_520_000 + period.number * 211 - first}`,
      }),
    };
  });
  // Cut after numbering, so the bills keep their period's number: of seven periods, 004 to 007
  // remain.
  return bills.slice(-BILLS_KEPT);
}
