import { lastDays } from '../../../records/criteria.ts';
import { amount, date, lookup, text } from '../../../records/fields.ts';
import { endsAfter } from '../../../records/period-rules.ts';
import { core, coreFor, type CoreOf } from '../../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../../records/references.ts';
import { type Condition, isEmpty, type Rule } from '../../../records/rules.ts';
import type { BillingParty } from './contract.ts';

/** One invoice, with the payment gateway's answer once it is paid. */
export interface Bill extends TenantRecord {
  invoice_number: string;
  invoice_period_type: LookupRef;
  invoice_period_start_date: string;
  invoice_period_end_date: string;
  invoice_date: string;
  amount_due: number;
  invoice_currency_code: LookupRef;
  invoice_payment_status: LookupRef;
  order_id?: string;
  /** The merchant's id at the gateway. */
  mid?: string;
  trx_id?: string;
  txn_amount?: number;
  payment_mode?: LookupRef;
  txn_date?: string;
  respcode?: string;
  respmsg?: string;
  gatewayname?: string;
  banktrx_id?: string;
}

const OPEN = ['DUE', 'PARTLY_PAID', 'OVERDUE'];

export const isCancelledBill = (bill: { readonly invoice_payment_status?: LookupRef | null }): boolean =>
  bill.invoice_payment_status?.lookup_name === 'CANCELLED';
/** What has come in stays so when the bill is cancelled or overdue. */
const hasPayment = ({ invoice_payment_status: status, txn_amount }: Partial<Bill>): boolean =>
  Number(txn_amount ?? 0) > 0 || ['PAID', 'PARTLY_PAID', 'REFUNDED'].includes(status?.lookup_name ?? '');
/** Bills are made before they are paid, so their payment is asked for when they are changed. */
const isPaid: Condition<Bill> = (bill, { before }) => !!before && !isCancelledBill(bill);
const isPaidOtherThan =
  (...modes: string[]): Condition<Bill> =>
  (bill, write) =>
    isPaid(bill, write) && !!bill.payment_mode && !modes.includes(bill.payment_mode.lookup_name ?? '');
const isPaidByGateway = isPaidOtherThan('CASH', 'CHECK', 'BANK_TRANSFER');
const isPaidThroughBank = isPaidOtherThan('CASH');

type Payment = { readonly [name in 'txn_amount' | 'amount_due' | 'invoice_payment_status']?: Bill[name] | null };

/** What the amount paid makes of a bill; nothing where it says nothing, or the bill was cancelled or refunded. */
export function statusByPayment(bill: Payment): 'PAID' | 'PARTLY_PAID' | 'DUE' | undefined {
  const status = bill.invoice_payment_status?.lookup_name ?? '';
  if (isEmpty(bill.txn_amount) || ['CANCELLED', 'REFUNDED'].includes(status)) return undefined;
  const [paid, due] = [Number(bill.txn_amount), Number(bill.amount_due ?? 0)];
  if (paid >= due) return 'PAID';
  return paid > 0 ? 'PARTLY_PAID' : status.endsWith('PAID') ? 'DUE' : undefined;
}
/** The rest is let off. */
export const isSettledForLess = (bill: Payment): boolean =>
  bill.invoice_payment_status?.lookup_name === 'PAID' && (statusByPayment(bill) ?? 'PAID') !== 'PAID';

/** A bill that was paid in part can become overdue again, and the rest of one can be let off. */
const statusFitsPayment: Rule<Bill> = (bill, { before, changes }) => {
  const [status = '', expected] = [bill.invoice_payment_status?.lookup_name, statusByPayment(bill)];
  const isChosen = !!before && changes('invoice_payment_status') && OPEN.includes(status);
  const counts = changes('txn_amount') || expected === 'PAID' || status === 'PARTLY_PAID';
  return isChosen && counts && expected && expected !== status
    ? { text: 'BILLS_AND_PAYMENTS.OTHER_STATUS', field: 'invoice_payment_status' }
    : undefined;
};

export const billCore = <T extends Bill>({ path, page, fields, rules = [], key }: BillingParty): CoreOf<T> =>
  coreFor(
    core<Bill>({
      path,
      page,
      display: 'invoice_number',
      search: ['invoice_number', 'order_id', 'trx_id'],
      fields: {
        invoice_number: text({ required: true, fixed: 'kept', max: 40 }),
        invoice_period_type: lookup('BILLING_CYCLES', { required: true, fixed: 'kept' }),
        invoice_period_start_date: date({ required: true, fixed: 'kept' }),
        invoice_period_end_date: date({ required: true, fixed: 'kept' }),
        invoice_date: date({ required: true, fixed: 'kept' }),
        amount_due: amount({ required: true, fixed: 'kept' }),
        invoice_currency_code: lookup('CURRENCIES', { required: true }),
        invoice_payment_status: lookup('INVOICE_PAYMENT_STATUSES', { required: true }),
        order_id: text({ max: 80, required: isPaidByGateway }),
        mid: text({ max: 80, required: isPaidByGateway }),
        trx_id: text({ max: 80, required: isPaidByGateway }),
        txn_amount: amount({ required: isPaid }),
        payment_mode: lookup('PAYMENT_MODES', { required: isPaid }),
        txn_date: date({ required: isPaid }),
        respcode: text({ max: 20, required: isPaidByGateway }),
        respmsg: text({ max: 400, required: isPaidByGateway }),
        gatewayname: text({ max: 80, required: isPaidByGateway }),
        banktrx_id: text({ max: 80, required: isPaidThroughBank }),
        ...fields,
      },
      rules: [
        endsAfter('invoice_period_start_date', 'invoice_period_end_date', { or: 'sameDay' }),
        statusFitsPayment,
        ...(rules as readonly Rule<Bill>[]),
      ],
      decided: { made: hasPayment, about: ['invoice_currency_code'], reason: 'BILLS_AND_PAYMENTS.CURRENCY_PAID' },
      unique: [['invoice_number']],
      indexed: ['invoice_date', 'invoice_payment_status.lookup_name', ...(key ? [key as never] : [])],
      tiles: {
        TOTAL_BILLS_AND_PAYMENTS: {},
        TOTAL_BILLS_AND_PAYMENTS_ACTIVE: { 'invoice_payment_status.lookup_name': OPEN },
        TOTAL_BILLS_AND_PAYMENTS_CLOSED: { 'invoice_payment_status.lookup_name': { not: OPEN } },
        TOTAL_BILLS_AND_PAYMENTS_60_DAYS: { invoice_date: lastDays(60) },
        TOTAL_BILLS_AND_PAYMENTS_120_DAYS: { invoice_date: lastDays(120) },
        TOTAL_BILLS_AND_PAYMENTS_365_DAYS: { invoice_date: lastDays(365) },
      },
    }),
  );

export const enterpriseBill = billCore<Bill>({ path: 'billsandpayments', page: 'BILLS_AND_PAYMENTS' });
