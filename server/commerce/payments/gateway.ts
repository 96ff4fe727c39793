import type { GatewayForm, PaymentOrder } from '../../../domain/commerce/payment-order.ts';
import { postOutside } from '../../engine/outside/post-outside.ts';
import { checksumOf } from './checksum.ts';
import type { Merchant } from './merchant.ts';

const TIMEOUT_MS = 15_000;
/** How long the gateway's page for an order can be paid. */
export const TOKEN_MS = 15 * 60_000;

export interface InitiateRequest {
  head: { signature: string };
  body: {
    requestType: 'Payment';
    mid: string;
    websiteName?: string;
    orderId: string;
    callbackUrl: string;
    txnAmount: { value: string; currency: string };
    userInfo: { custId: string };
  };
}
export interface InitiateReply {
  body?: { resultInfo?: { resultStatus?: string; resultMsg?: string }; txnToken?: string };
}

/** Carries a request to a gateway. */
export type Transport = (url: string, request: InitiateRequest) => Promise<InitiateReply>;

async function post<Reply>(url: string, request: object, trusted: readonly string[]): Promise<Reply> {
  const { status, body } = await postOutside(url, trusted, {
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(request),
    timeout: TIMEOUT_MS,
  });
  if (status >= 300 && status < 400) throw new Error('The gateway has moved');
  return JSON.parse(body.toString('utf8')) as Reply;
}

/** To a gateway elsewhere: a public one, or one that the server's settings name. */
export const overHttp =
  (trusted: readonly string[]): Transport =>
  (url, request) =>
    post(url, request, trusted);

export const gatewayAmount = (amount: number) => amount.toFixed(2);

/** Announces an order to the gateway, and gives the form that opens its payment page. */
export async function initiateTransaction(
  merchant: Merchant,
  order: PaymentOrder,
  callbackUrl: string,
  send: Transport,
): Promise<GatewayForm> {
  const { mid, key, gatewayUrl } = merchant;
  const orderId = order.order_id;
  const address = (operation: string) =>
    `${gatewayUrl}/theia/api/v1/${operation}?${new URLSearchParams({ mid, orderId })}`;
  const body: InitiateRequest['body'] = {
    requestType: 'Payment',
    mid,
    websiteName: merchant.website,
    orderId,
    callbackUrl,
    txnAmount: { value: gatewayAmount(order.amount), currency: order.currency },
    userInfo: { custId: String(order.payer.user_profile_id) },
  };
  const reply = await send(address('initiateTransaction'), {
    head: { signature: checksumOf(JSON.stringify(body), key) },
    body,
  });
  const { txnToken, resultInfo } = reply.body ?? {};
  if (resultInfo?.resultStatus !== 'S' || typeof txnToken !== 'string')
    throw new Error(`The gateway refused an order: ${resultInfo?.resultMsg}`);
  return { url: address('showPaymentPage'), fields: { mid, orderId, txnToken } };
}

interface StatusReply {
  body?: {
    resultInfo?: { resultStatus?: string; resultMsg?: string };
    mid?: string;
    orderId?: string;
    txnId?: string;
    txnAmount?: string;
    txnDate?: string;
  };
}

/** Asks the gateway about an order. The result has the fields of its callback. */
export async function transactionStatus(
  { mid, key }: Merchant,
  url: string,
  orderId: string,
  trusted: readonly string[],
) {
  const body = { mid, orderId };
  const head = { signature: checksumOf(JSON.stringify(body), key) };
  const reply = await post<StatusReply>(url, { head, body }, trusted);
  const found = reply.body ?? {};
  return {
    MID: found.mid,
    ORDERID: found.orderId,
    TXNID: found.txnId,
    TXNAMOUNT: found.txnAmount,
    TXNDATE: found.txnDate,
    STATUS: found.resultInfo?.resultStatus,
    RESPMSG: found.resultInfo?.resultMsg,
  };
}
