import type { Bill } from '../../../../domain/admin/tenants/billing/bill.ts';
import type { Contract } from '../../../../domain/admin/tenants/billing/contract.ts';
import type { SeedWork } from '../../../engine/seeds/seed.ts';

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

const DAYS = { MONTHLY: 30, QUARTERLY: 91, YEARLY: 365 };
const BILLS_KEPT = 4;

const dayOf = ({ daysFromNow }: SeedWork, days: number) => `${daysFromNow(days).slice(0, 10)}T00:00:00.000Z`;

export const sampleContract = (sample: SampleContract, seed: SeedWork): Partial<Contract> => ({
  contract_name: sample.name,
  description: sample.about,
  contract_type: seed.lookup('CONTRACT_TYPES', sample.type),
  payment_terms: seed.lookup('BILLING_CYCLES', sample.terms),
  amount_per_period: sample.amount,
  currency_code: seed.lookup('CURRENCIES', sample.currency),
  start_date: dayOf(seed, sample.days[0]),
  end_date: dayOf(seed, sample.days[1]),
  is_enabled: !sample.isOff,
});

/** The bills of a contract's last periods; `series` begins their numbers. */
export function sampleBills(sample: SampleContract, series: string, seed: SeedWork): Partial<Bill>[] {
  const length = DAYS[sample.terms];
  const [first, last] = sample.days;
  const starts: number[] = [];
  for (let day = first; day < Math.min(last, 0); day += length) starts.push(day);
  const bills = starts.map((day, period): Partial<Bill> => {
    const status = (day === starts.at(-1) && sample.lastBill) || 'PAID';
    const number = `${series}-${String(period + 1).padStart(3, '0')}`;
    return {
      invoice_number: number,
      invoice_period_type: seed.lookup('BILLING_CYCLES', sample.terms),
      invoice_period_start_date: dayOf(seed, day),
      invoice_period_end_date: dayOf(seed, Math.min(day + length - 1, last)),
      invoice_date: dayOf(seed, day),
      amount_due: sample.amount,
      invoice_currency_code: seed.lookup('CURRENCIES', sample.currency),
      invoice_payment_status: seed.lookup('INVOICE_PAYMENT_STATUSES', status),
      ...(status.endsWith('PAID') && {
        order_id: `ORD-${number}`,
        mid: 'M-204817',
        trx_id: `T${7_310_000 + period * 137 - first}`,
        txn_amount: status === 'PAID' ? sample.amount : sample.amount / 2,
        payment_mode: seed.lookup('PAYMENT_MODES', 'BANK_TRANSFER'),
        txn_date: dayOf(seed, Math.min(day + 9, 0)),
        respcode: '01',
        respmsg: 'Payment received',
        gatewayname: 'House bank',
        banktrx_id: `B${5_520_000 + period * 211 - first}`,
      }),
    };
  });
  return bills.slice(-BILLS_KEPT);
}
