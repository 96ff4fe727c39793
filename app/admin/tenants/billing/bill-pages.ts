import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { type Bill, isSettledForLess, statusByPayment } from '../../../../domain/admin/tenants/billing/bill.ts';
import { coreFor, type CoreOf } from '../../../../domain/records/record-core.ts';
import { amountText } from '../../../core/amounts.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { currencies } from '../../../framework/field-groups/currency-options.ts';
import { attachments } from '../../../framework/files/attachments.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { type Kind, kind } from '../../../framework/kinds/kind.ts';
import type { PartyPages } from './party-pages.ts';

interface BillPages<T> extends PartyPages<T> {
  readonly track: 'BILLSANDPAYMENTS' | 'CLIENT_BILLSANDPAYMENTS' | 'SPONSOR_BILLSANDPAYMENTS';
}

/** Shown, and sent back as it was read. */
const invoiced = (name: string) => ({ label: `BILLS_AND_PAYMENTS.${name}`, control: 'shown', send: true }) as const;
const paid = (name: string) => ({ label: `BILLS_AND_PAYMENTS.${name}` });

/** "Paid" or "Partly paid", as the amount says. */
async function statusAfterPayment({ values, enterprise }: FormContext<Bill>) {
  const status = statusByPayment(values);
  if (!status || status === values.invoice_payment_status?.lookup_name) return undefined;
  const statuses = inject(ConfigurationService).lookupOptions(
    'INVOICE_PAYMENT_STATUSES',
    '',
    values.enterprise?.enterprise_id ?? enterprise.enterprise_id,
  );
  const option = (await statuses).find(({ lookup_name }) => lookup_name === status);
  return option && { invoice_payment_status: { lookup_id: option.lookup_id, lookup_name: option.lookup_name } };
}

function askToSettle({ values, record }: FormContext<Bill>): string | undefined {
  const isKnown = record && isSettledForLess(record) && record.txn_amount === values.txn_amount;
  if (isKnown || !isSettledForLess(values)) return undefined;
  const [paidAmount, due] = [amountText(values.txn_amount), amountText(values.amount_due)];
  return inject(TranslateService).instant('BILLS_AND_PAYMENTS.SETTLE_FOR_LESS', { paid: paidAmount, due }) as string;
}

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
        txn_amount: { ...paid('AMOUNT_PAID'), changed: statusAfterPayment },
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
      empty: 'BILLS_AND_PAYMENTS.EMPTY',
      tiles: true,
      lines: ['invoice_number', ['amount_due', 'invoice_currency_code'], ['invoice_date', 'invoice_payment_status']],
    },
    edit: {
      track: `${track}_EDIT`,
      order: amountRule && [amountRule],
      title: ({ invoice_number }) => invoice_number,
      confirm: askToSettle,
      body: ({ record }) => ({ enterprise: record?.enterprise }),
    },
    view: { track: `${track}_VIEW` },
    ...own,
  });
}
