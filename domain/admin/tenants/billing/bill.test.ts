import { expect, test } from 'vitest';
import { sponsorBill, type SponsorBill } from '../../../commerce/sponsor.ts';
import { faultsIn } from '../../../records/rules.ts';
import { type Bill, enterpriseBill } from './bill.ts';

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
  ['CANCELLED', 'CARD', []],
])('a %s bill by %s asks besides its amount and date for %j', (status, mode, fields) => {
  const change = { invoice_payment_status: code(status), payment_mode: code(mode) };
  const always = status === 'CANCELLED' ? [] : ['txn_amount', 'txn_date'];
  expect(asked(change, paid).toSorted()).toEqual([...always, ...fields].toSorted());
  expect(asked(change)).toEqual([]);
});

test.each([
  ['PAID', 0, false],
  ['PAID', 0.01, true],
  ['CANCELLED', 0, true],
  ['CANCELLED', undefined, true],
])('a sponsor’s %s bill with a payment of %s is taken: %s', (status, txn_amount, isTaken) => {
  const bill = { ...paid, invoice_payment_status: code(status), txn_amount } as SponsorBill;
  for (const before of [undefined, paid]) expect(!faultsIn(sponsorBill, bill, new Date(), before).length).toBe(isTaken);
});
