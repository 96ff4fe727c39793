import { actions, enterprise, figure, fixedPair, lookup, pair, status, text } from './column.ts';

/** Something with a name, a type and an address. */
export const organisation = (nameField: string, nameHeader: string, typePath: string) =>
  pair(
    enterprise,
    text(nameField, nameHeader),
    lookup(typePath, 'COMMON_FIELDS.TYPE'),
    lookup('address.country', 'COMMON_ADDRESS_BLOCK.COUNTRY'),
    text('address.state.state_name', 'COMMON_ADDRESS_BLOCK.STATE', 'address.state'),
    text('address.city', 'COMMON_ADDRESS_BLOCK.CITY'),
    status,
    actions('enterprises'),
  );

/** The addresses of one record. */
export const postalAddress = (phoneField: string, primaryField: string) =>
  fixedPair(
    text('address_label', 'ENTERPRISES.LABEL'),
    text('address_line1', 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE1'),
    text('address_line2', 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE2'),
    text('city', 'COMMON_ADDRESS_BLOCK.CITY'),
    lookup('country', 'COMMON_ADDRESS_BLOCK.COUNTRY'),
    text('state.state_name', 'COMMON_ADDRESS_BLOCK.STATE'),
    text('ZIP', 'COMMON_ADDRESS_BLOCK.ZIP_CODE'),
    text('email', 'COMMON_FIELDS.EMAIL'),
    text(phoneField, 'COMMON_FIELDS.PHONE_NUMBER'),
    text(primaryField, 'COMMON_FIELDS.PRIMARY'),
  );

export const billsAndPayments = pair(
  enterprise,
  lookup('invoice_period_type', 'BILLS_AND_PAYMENTS.PERIOD_TYPE'),
  figure('invoice_period_start_date', 'BILLS_AND_PAYMENTS.PERIOD_START_DATE'),
  figure('invoice_period_end_date', 'BILLS_AND_PAYMENTS.PERIOD_END_DATE'),
  figure('amount_due', 'BILLS_AND_PAYMENTS.AMOUNT_DUE'),
  figure('invoice_date', 'BILLS_AND_PAYMENTS.INVOICE_DATE'),
  figure('txn_amount', 'BILLS_AND_PAYMENTS.AMOUNT_PAID'),
  figure('txn_date', 'BILLS_AND_PAYMENTS.PAID_DATE'),
  lookup('invoice_payment_status', 'COMMON_FIELDS.STATUS'),
  actions('COMMON_FIELDS.ACTIONS'),
);
