import type { Bill } from '../../../../domain/admin/tenants/billing/bill.ts';
import { coreFor, type CoreOf } from '../../../../domain/records/record-core.ts';
import { currencies } from '../../../framework/field-groups/currency-options.ts';
import { attachments } from '../../../framework/files/attachments.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { type Kind, kind } from '../../../framework/kinds/kind.ts';
import type { PartyPages } from './party-pages.ts';

interface BillPages<T> extends PartyPages<T> {
  readonly track: 'BILLSANDPAYMENTS' | 'CLIENT_BILLSANDPAYMENTS' | 'SPONSOR_BILLSANDPAYMENTS';
}

/** Shown, and sent back as it was read. */
const invoiced = (name: string) => ({ label: `BILLS_AND_PAYMENTS.${name}`, control: 'shown', send: true }) as const;
const paid = (name: string) => ({ label: `BILLS_AND_PAYMENTS.${name}` });

/** The list, edit form and view of one party's bills. No page makes a bill. */
export function billPages<T extends Bill>(core: CoreOf<T>, pages: BillPages<T>): Kind<Bill> {
  const { track, columns, links, party, amountRule, ...own } = pages as unknown as BillPages<Bill>;
  return kind(coreFor<Bill>(core), {
    fields: {
      [party.name]: { label: party.label, control: 'shown' },
      invoice_number: invoiced('INVOICE_NUMBER'),
      invoice_date: invoiced('INVOICE_DATE'),
      amount_due: invoiced('AMOUNT_DUE'),
      invoice_period_type: invoiced('PERIOD_TYPE'),
      invoice_period_start_date: invoiced('PERIOD_START_DATE'),
      invoice_period_end_date: invoiced('PERIOD_END_DATE'),
      ...inSection<Bill>('BILLS_AND_PAYMENTS.PAYMENT', {
        order_id: paid('ORDER_ID'),
        mid: paid('MERCHANT_ID'),
        trx_id: paid('TRANSACTION_ID'),
        txn_amount: paid('AMOUNT_PAID'),
        payment_mode: paid('PAYMENT_MODE'),
        invoice_currency_code: { label: 'COMMON_FIELDS.CURRENCY', options: currencies },
        txn_date: paid('PAID_DATE'),
        respcode: paid('RESPONSE_CODE'),
        respmsg: paid('RESPONSE_MESSAGE'),
        gatewayname: paid('GATEWAY_NAME'),
        banktrx_id: paid('BANK_TRANSACTION_ID'),
        invoice_payment_status: { label: 'COMMON_FIELDS.STATUS' },
      }),
      $attachments: attachments({ objectType: core.page! }),
    },
    actions: { DELETE: { declined: 'reload' }, EDIT: {}, VIEW: { sheet: false } },
    list: {
      columns,
      links,
      track: `${track}_LIST`,
      tiles: true,
      lines: ['invoice_number', ['amount_due', 'invoice_currency_code'], ['invoice_date', 'invoice_payment_status']],
    },
    edit: {
      track: `${track}_EDIT`,
      order: amountRule && [amountRule],
      title: ({ invoice_number }) => invoice_number,
      body: ({ record }) => ({ enterprise: record?.enterprise }),
    },
    view: { track: `${track}_VIEW` },
    ...own,
  });
}
