import { randomBytes } from 'node:crypto';
import {
  PAYMENT_REFUSALS,
  paymentOrder,
  type GatewayOrder,
  type PaymentOrder,
} from '../../../domain/commerce/payment-order.ts';
import { badRequest, ruleBroken } from '../../engine/http/refusal.ts';
import type { Work } from '../../engine/work.ts';
import { gatewayAmount, TOKEN_MS } from './gateway.ts';
import { merchantOf } from './merchant.ts';

/** Both run in the transaction of the gateway's answer, as the server itself. */
export interface Outcomes {
  /** Once per order. The money has been taken by then, so it must not refuse. */
  paid(work: Work, order: PaymentOrder): void | Promise<void>;
  failed?(work: Work, order: PaymentOrder): void | Promise<void>;
}

type NewOrder = Pick<PaymentOrder, 'enterprise' | 'record_id' | 'title' | 'amount' | 'currency' | 'return_route'>;

/** How long after an order the gateway may still report its payment. */
export const AWAITED_MS = 3 * 24 * 60 * 60_000;

export const purposes = new Map<string, Outcomes>();

export const noGateway = () => ruleBroken(PAYMENT_REFUSALS.NO_GATEWAY, 'The enterprise takes no online payments');

/** Declares something that people pay for through the gateway, and what follows from a payment. */
export function paymentPurpose(purpose: string, outcomes: Outcomes) {
  purposes.set(purpose, outcomes);
  return {
    /** Whether money for the record may still arrive. */
    async isAwaited({ records, now }: Work, recordId: number): Promise<boolean> {
      return !!(await records.first(paymentOrder, {
        all: [
          { path: 'record_id', is: recordId },
          { path: 'purpose', is: purpose },
          { path: 'payment_status', is: ['PENDING', 'FAILED'] },
          { path: 'createdAt', from: new Date(now.getTime() - AWAITED_MS).toISOString() },
        ],
      }));
    },
    /**
     * Stores an order for the caller, who has locked the record that is paid for. The amount must come from the store,
     * never from the request.
     */
    async order(work: Work, order: NewOrder): Promise<GatewayOrder> {
      const amount = Number(gatewayAmount(order.amount));
      if (!(amount > 0)) throw badRequest('Nothing to pay');
      const merchant = await merchantOf(work, order.enterprise.enterprise_id);
      if (!merchant) throw noGateway();
      const { profileId, person } = work.caller;
      // The gateway takes one payment for an order, so a second window gets the order of the first.
      const waiting = await work.records.find(paymentOrder, {
        all: [
          { path: 'record_id', is: order.record_id },
          { path: 'payer.user_profile_id', is: profileId },
          { path: 'purpose', is: purpose },
          { path: 'payment_status', is: 'PENDING' },
        ],
      });
      const open = waiting.find(
        (one) =>
          one.amount === amount &&
          one.currency === order.currency &&
          one.merchant_identifier === merchant.mid &&
          Date.parse(one.createdAt) > work.now.getTime() - TOKEN_MS,
      );
      const { order_id } =
        open ??
        (await work.records.insert(paymentOrder, {
          ...order,
          amount,
          purpose,
          order_id: randomBytes(16).toString('hex'),
          payer: { user_profile_id: profileId, f_name: person.f_name, l_name: person.l_name },
          merchant_identifier: merchant.mid,
          payment_status: 'PENDING',
        }));
      return { orderId: order_id, user_id: profileId, price: amount };
    },
  };
}
