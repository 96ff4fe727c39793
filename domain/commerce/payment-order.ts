import { core } from '../records/record-core.ts';
import type { TenantRecord } from '../records/references.ts';

export type PaymentStatus = 'PENDING' | 'PAID' | 'FAILED';

/** An amount that somebody is to pay through the gateway. Only the gateway's signed answer changes its status. */
export interface PaymentOrder extends TenantRecord {
  /** Random; what the gateway knows the order by. */
  order_id: string;
  purpose: string;
  /** What is paid for, such as a registration. */
  record_id: number;
  title: string;
  amount: number;
  currency: string;
  payer: { user_profile_id: number; f_name: string; l_name: string };
  merchant_identifier: string;
  /** The page of the app that the payer comes back to. */
  return_route: string;
  payment_status: PaymentStatus;
  /** The gateway's answer. */
  payment_gateway_details?: { TXNID: string; TXNAMOUNT: string; TXNDATE: string; STATUS: string; RESPMSG: string };
}

export const paymentOrder = core<PaymentOrder>({
  path: 'paymentorders',
  display: 'title',
  owners: ['payer.user_profile_id'],
  indexed: ['order_id', 'record_id', 'payer.user_profile_id'],
});

/** What the app is told of a new order. */
export interface GatewayOrder {
  orderId: string;
  user_id: number;
  price: number;
}

/** The form post that opens the gateway's page. */
export interface GatewayForm {
  url: string;
  fields: Record<string, string>;
}

/** What opens that page from the installed app, whose window takes no more than an address. */
export interface GatewayWindow {
  /** Below the server's address. It can be used for this payment only. */
  page: string;
  /** The page of the app that tells the outcome. */
  outcome: string;
}

/** Where the gateway's answer arrives. */
export const PAYMENT_CALLBACK = 'api/v1/payments';

/** Each has a text in `VALIDATION_MESSAGES`. */
export const PAYMENT_REFUSALS = { NO_GATEWAY: 7101, GATEWAY_FAILED: 7102 } as const;

/** The query parameter with which the payer comes back. */
export const PAYMENT_PARAMETER = 'payment';
