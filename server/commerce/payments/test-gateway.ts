import { randomBytes } from 'node:crypto';
import { configOption } from '../../../domain/admin/config/config-option.ts';
import { KEY_LENGTH, TEST_GATEWAY, type PaymentModeSettings } from '../../../domain/commerce/payment-mode-settings.ts';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { notFound } from '../../engine/http/refusal.ts';
import { PageReply, route } from '../../engine/http/route.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { newToken, seal } from '../../engine/session/secrets.ts';
import { checksumOf, formText, isChecksumOf } from './checksum.ts';
import { TOKEN_MS, type InitiateRequest, type Transport } from './gateway.ts';
import { gatewayOption } from './merchant.ts';

const DEMO_MERCHANTS = [1, 3, 4];

interface Transaction {
  readonly request: InitiateRequest['body'];
  readonly key: string;
}
const transactions = new Map<string, Transaction>();

/** The gateway's side of `initiateTransaction`, for the merchant with this key. It moves no money. */
export const toTestGateway =
  (key: string): Transport =>
  async (_url, { head, body }) => {
    if (!isChecksumOf(JSON.stringify(body), key, head.signature))
      return { body: { resultInfo: { resultStatus: 'F', resultMsg: 'Checksum provided is invalid' } } };
    const txnToken = newToken();
    transactions.set(txnToken, { request: body, key });
    setTimeout(() => transactions.delete(txnToken), TOKEN_MS).unref();
    return { body: { resultInfo: { resultStatus: 'S' }, txnToken } };
  };

function answerForm({ request, key }: Transaction, succeeds: boolean, now: Date): string {
  const answer = {
    MID: request.mid,
    ORDERID: request.orderId,
    TXNID: `TEST${now.getTime()}`,
    TXNAMOUNT: request.txnAmount.value,
    CURRENCY: request.txnAmount.currency,
    TXNDATE: now.toISOString(),
    STATUS: succeeds ? 'TXN_SUCCESS' : 'TXN_FAILURE',
    RESPMSG: succeeds ? 'Txn Success' : 'Declined on the test page',
  };
  const inputs = Object.entries({ ...answer, CHECKSUMHASH: checksumOf(formText(answer), key) })
    .map(([name, value]) => `<input type="hidden" name="${name}" value="${escapeMarkup(value)}">`)
    .join('');
  const button = succeeds ? '<button class="pay">Pay</button>' : '<button>Fail the payment</button>';
  return `<form method="post" action="${escapeMarkup(request.callbackUrl)}">${inputs}${button}</form>`;
}

function paymentPage(transaction: Transaction, now: Date): string {
  const { value, currency } = transaction.request.txnAmount;
  return `<!doctype html><html lang="en"><meta charset="utf-8"><title>Test gateway</title>
<meta name="viewport" content="width=device-width, initial-scale=1"><meta name="color-scheme" content="light dark">
<style>
  main { max-width: 22rem; margin: 15vh auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; text-align: center }
  strong { font-size: 2rem }
  button { width: 100%; height: 3rem; margin-top: 0.75rem; border: 1px solid; border-radius: 0.5rem; background: none; font: inherit; cursor: pointer }
  .pay { border: 0; background: #1558b0; color: #fff }
</style>
<main><h1>Test gateway</h1><p>This page belongs to the demo content. No money is moved.</p>
<p><strong>${escapeMarkup(`${value} ${currency}`)}</strong></p>
${answerForm(transaction, true, now)}${answerForm(transaction, false, now)}</main></html>`;
}

export default [
  route('POST', `${TEST_GATEWAY.slice(1)}/theia/api/v1/showPaymentPage`, {
    anonymous: true,
    ownTransactions: true,
    async handle({ now }, { body }) {
      const transaction = transactions.get(String(body['txnToken']));
      if (!transaction) throw notFound('The payment has expired');
      return new PageReply(paymentPage(transaction, now));
    },
  }),

  seed('test gateway merchants', 22, async ({ work, lookup }) => {
    for (const id of DEMO_MERCHANTS) {
      const entry: PaymentModeSettings = {
        payment_mode: lookup('PAYGATE_SETTINGS', 'PAYTM'),
        status: lookup('USER_PROFILE_STATUSES', 'ACTIVE'),
        entry_id: 'demo',
        created: 'Dana Whitlock',
        merchant_identifier: `DEMO${id}`,
        secret_key: seal(randomBytes(KEY_LENGTH / 2).toString('hex'), work.server.signingKey),
        gateway_url: TEST_GATEWAY,
        web_site: 'WEBSTAGING',
        industry_type: 'Retail',
        channel_id: 'WEB',
        description: 'Test gateway: no money is moved',
      };
      await work.records.update(configOption, (await gatewayOption(work, id))!._id, { configoption_json: [entry] });
    }
  }),
];
