import { PAGE_WINDOW } from '../../../domain/constants/channels.ts';
import { flag, text } from '../../../domain/records/fields.ts';
import {
  type GatewayForm,
  type GatewayWindow,
  PAYMENT_CALLBACK,
  PAYMENT_PARAMETER,
  PAYMENT_REFUSALS,
  paymentOrder,
  type PaymentOrder,
} from '../../../domain/commerce/payment-order.ts';
import { TEST_GATEWAY } from '../../../domain/commerce/payment-mode-settings.ts';
import { badRequest, duplicate, notFound, ruleBroken } from '../../engine/http/refusal.ts';
import { PageReply, Redirect, route } from '../../engine/http/route.ts';
import { job } from '../../engine/jobs/job.ts';
import { collection, action } from '../../engine/records/collection.ts';
import type { Server } from '../../engine/server.ts';
import type { Work } from '../../engine/work.ts';
import { formText, isChecksumOf } from './checksum.ts';
import { gatewayAmount, initiateTransaction, overHttp, TOKEN_MS, transactionStatus } from './gateway.ts';
import { EMPTY_PAGE, pageThatPosts } from './gateway-window.ts';
import { merchantOf, payeeOf } from './merchant.ts';
import { AWAITED_MS, noGateway, purposes } from './payment-purposes.ts';
import { toTestGateway } from './test-gateway.ts';

type Answer = Readonly<Record<string, unknown>>;

const orderNamed = (work: Work, orderId: unknown) =>
  work.records.first(paymentOrder, { path: 'order_id', is: String(orderId) });

const outcomeOf = ({ return_route, order_id }: PaymentOrder) =>
  `${return_route}${return_route.includes('?') ? '&' : '?'}${PAYMENT_PARAMETER}=${order_id}`;

const isAbout = (order: PaymentOrder, answer: Answer) =>
  answer['MID'] === order.merchant_identifier &&
  (answer['STATUS'] !== 'TXN_SUCCESS' ||
    (gatewayAmount(Number(answer['TXNAMOUNT'])) === gatewayAmount(order.amount) &&
      (answer['CURRENCY'] ?? order.currency) === order.currency));

/** A paid order is final. A failed one may still be paid: the gateway's page lets the payer try again. */
async function settle(work: Work, id: number, answer: Answer): Promise<void> {
  const before = (await work.records.hold(paymentOrder, id))!;
  const payment_status = answer['STATUS'] === 'TXN_SUCCESS' ? 'PAID' : answer['STATUS'] === 'TXN_FAILURE' && 'FAILED';
  if (!payment_status || before.payment_status === 'PAID' || before.payment_status === payment_status) return;
  const text = (name: string) => String(answer[name] ?? '');
  const order = await work.records.update(paymentOrder, id, {
    payment_status,
    payment_gateway_details: {
      TXNID: text('TXNID'),
      TXNAMOUNT: text('TXNAMOUNT'),
      TXNDATE: text('TXNDATE'),
      STATUS: text('STATUS'),
      RESPMSG: text('RESPMSG'),
    },
  });
  const outcomes = purposes.get(order.purpose)!;
  await (payment_status === 'PAID' ? outcomes.paid(work, order) : outcomes.failed?.(work, order));
}

/** A payer may close the window before the callback, or the server may be down for it. The gateway still knows. */
export async function askForLostAnswers(server: Server, now = Date.now()): Promise<void> {
  const [from, to] = [AWAITED_MS, TOKEN_MS].map((age) => new Date(now - age).toISOString());
  const waiting = await server.read(server.itself, ({ records }) =>
    records.find(paymentOrder, {
      all: [
        { path: 'createdAt', from, to },
        { path: 'payment_status', is: ['PENDING', 'FAILED'] },
      ],
    }),
  );
  for (const order of waiting) {
    try {
      const merchant = await server.read(server.itself, (work) => payeeOf(work, order));
      if (!merchant?.statusUrl) continue;
      const answer = await transactionStatus(
        merchant,
        merchant.statusUrl,
        order.order_id,
        server.settings.paymentOrigins,
      );
      if (answer.ORDERID === order.order_id && isAbout(order, answer))
        await server.write(server.itself, (work) => settle(work, order._id, answer));
    } catch (error) {
      server.log('payment gateway', error);
    }
  }
}

export default [
  job('lost payment answers', 15 * 60, (server) => askForLostAnswers(server)),

  collection(paymentOrder, {
    access: { read: 'own', write: 'nobody' },
    actions: {
      start: action({
        openTo: 'external',
        // No transaction stays open while the gateway answers.
        ownTransactions: true,
        takes: { orderId: text({ required: true }), in_window: flag() },
        async run({ work, values, origin }): Promise<GatewayForm | GatewayWindow> {
          const order = await orderNamed(work, values.orderId);
          if (order?.payer.user_profile_id !== work.caller.profileId) throw notFound();
          if (order.payment_status !== 'PENDING')
            throw duplicate('The order is settled', { text: 'REFUSALS.ORDER_SETTLED' });
          const merchant = await merchantOf(work, order.enterprise.enterprise_id);
          if (merchant?.mid !== order.merchant_identifier) throw noGateway();
          const transport =
            merchant.gatewayUrl === TEST_GATEWAY
              ? toTestGateway(merchant.key)
              : overHttp(work.server.settings.paymentOrigins);
          const callback = merchant.callbackUrl ?? origin + PAYMENT_CALLBACK;
          try {
            const form = await initiateTransaction(merchant, order, callback, transport);
            return values.in_window ? { page: pageThatPosts(form), outcome: outcomeOf(order) } : form;
          } catch (error) {
            work.server.log('payment gateway', error);
            throw ruleBroken(PAYMENT_REFUSALS.GATEWAY_FAILED, 'The payment gateway does not answer');
          }
        },
      }),
    },
  }),

  /** The gateway's answer, posted by the payer's browser or by the gateway itself. */
  route('POST', PAYMENT_CALLBACK, {
    anonymous: true,
    ownTransactions: true,
    async handle(work, { body: answer, agent }) {
      const order = await orderNamed(work, answer['ORDERID']);
      const merchant = order && (await payeeOf(work, order));
      if (!merchant || !isChecksumOf(formText(answer), merchant.key, answer['CHECKSUMHASH']) || !isAbout(order, answer))
        throw badRequest('Not an answer of the payment gateway');
      await work.server.write(work.server.itself, (writing) => settle(writing, order._id, answer));
      // Some gateways know the callback's address exactly, so it can't tell where the answer is shown.
      return agent?.includes(PAGE_WINDOW) ? new PageReply(EMPTY_PAGE) : new Redirect(outcomeOf(order));
    },
  }),
];
