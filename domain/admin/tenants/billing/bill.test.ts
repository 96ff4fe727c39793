import { expect, test } from 'vitest';
import { sponsorBill, type SponsorBill } from '../../../commerce/sponsor.ts';
import { isPossible } from '../../../records/action-rules.ts';
import type { Actor } from '../../../records/actor.ts';
import { faultsIn } from '../../../records/rules.ts';
import { type Bill, enterpriseBill, statusByPayment } from './bill.ts';

const code = (lookup_name: string) => ({ lookup_id: 1, lookup_name });
const paid: Partial<Bill> = {
  invoice_payment_status: code('PAID'),
  order_id: 'O-1',
  mid: 'M-1',
  trx_id: 'T-1',
  txn_amount: 70,
  payment_mode: code('CARD'),
  txn_date: '2031-01-02T00:00:00.000Z',
  respcode: '01',
  respmsg: 'Received',
  gatewayname: 'Gateway',
  banktrx_id: 'B-1',
};
const GATEWAY = ['order_id', 'mid', 'trx_id', 'respcode', 'respmsg', 'gatewayname'];
const asked = (change: Partial<Bill>, before?: Partial<Bill>) =>
  faultsIn(enterpriseBill, change, new Date(), before).flatMap(({ field }) => field ?? []);

test.each([
  ['PAID', 'CARD', [...GATEWAY, 'banktrx_id']],
  ['PARTLY_PAID', 'ONLINE_PAYMENT', [...GATEWAY, 'banktrx_id']],
  ['PAID', 'BANK_TRANSFER', ['banktrx_id']],
  ['PAID', 'CHECK', ['banktrx_id']],
  ['PAID', 'CASH', []],
  ['DUE', undefined, ['payment_mode']],
  ['CANCELLED', 'CARD', []],
])('a %s bill by %s asks besides its amount and date for %j', (status, mode, fields) => {
  const change = { invoice_payment_status: code(status), payment_mode: mode ? code(mode) : undefined };
  const always = status === 'CANCELLED' ? [] : ['txn_amount', 'txn_date'];
  expect(asked(change, paid).toSorted()).toEqual([...always, ...fields].toSorted());
  expect(asked(change)).toEqual([]);
});

test.each([
  ['DUE', 100, 'PARTLY_PAID'],
  ['OVERDUE', 84_000, 'PAID'],
  ['PARTLY_PAID', 84_000, 'PAID'],
  ['PAID', 100, 'PARTLY_PAID'],
  ['PAID', 0, 'DUE'],
  ['OVERDUE', 0, undefined],
  ['CANCELLED', 100, undefined],
  ['REFUNDED', 84_000, undefined],
  ['DUE', undefined, undefined],
])('a %s bill of 84,000 of which %s are paid becomes %s', (status, txn_amount, expected) => {
  expect(statusByPayment({ invoice_payment_status: code(status), amount_due: 84_000, txn_amount })).toBe(expected);
});

test('a status that contradicts the payment is refused, unless the rest is let off', () => {
  const bill = { ...paid, amount_due: 70, invoice_payment_status: code('OVERDUE'), txn_amount: 30 } as Bill;
  const taken = (status: string, txn_amount = 30) =>
    !asked({ ...bill, invoice_payment_status: { lookup_id: 2, lookup_name: status }, txn_amount }, bill).length;
  expect([taken('PAID'), taken('PARTLY_PAID'), taken('PARTLY_PAID', 70), taken('DUE', 70)]).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

test.each([
  ['PAID', 70, false],
  ['CANCELLED', 70, false],
  ['OVERDUE', 30, false],
  ['CANCELLED', 0, true],
  ['DUE', undefined, true],
])(
  'the currency of a %s bill with a payment of %s can be changed, and the bill deleted: %s',
  (status, txn_amount, is) => {
    const bill = { ...paid, amount_due: 70, invoice_payment_status: code(status), txn_amount };
    const change = { ...bill, invoice_currency_code: { lookup_id: 2, lookup_name: 'USD' } };
    expect(!asked(change, { ...bill, invoice_currency_code: code('EUR') }).includes('invoice_currency_code')).toBe(is);
    expect(isPossible(enterpriseBill, 'DELETE', bill, {} as Actor)).toBe(is);
  },
);

test.each([
  ['PAID', 0, false],
  ['PAID', 0.01, true],
  ['CANCELLED', 0, true],
  ['CANCELLED', undefined, true],
])('a sponsor’s %s bill with a payment of %s is taken: %s', (status, txn_amount, isTaken) => {
  const bill = { ...paid, invoice_payment_status: code(status), txn_amount } as SponsorBill;
  for (const before of [undefined, paid]) expect(!faultsIn(sponsorBill, bill, new Date(), before).length).toBe(isTaken);
});
