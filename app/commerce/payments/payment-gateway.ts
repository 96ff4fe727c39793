import { Location } from '@angular/common';
import { DOCUMENT, inject, Injectable } from '@angular/core';
import { gatewayEntryIn } from '../../../domain/commerce/payment-mode-settings.ts';
import {
  PAYMENT_CALLBACK,
  PAYMENT_PARAMETER,
  paymentOrder,
  type GatewayForm,
  type GatewayOrder,
  type GatewayWindow,
  type PaymentStatus,
} from '../../../domain/commerce/payment-order.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { API_END_POINT } from '../../core/environment.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { PageWindow } from '../../core/platform/page-window.ts';
import { Platform } from '../../core/platform/platform.ts';
import { Collections } from '../../core/rest/collections.ts';

/** Takes the payer to the gateway's own page, and tells them the outcome when they come back. */
@Injectable({ providedIn: 'root' })
export class PaymentGateway {
  readonly #orders = inject(Collections).of(paymentOrder);
  readonly #settings = inject(EnterpriseLook);
  readonly #toasts = inject(UiUtilsService);
  readonly #logger = inject(LoggerService);
  readonly #location = inject(Location);
  readonly #document = inject(DOCUMENT);
  readonly #platform = inject(Platform);
  readonly #window = inject(PageWindow);
  readonly #server = inject(API_END_POINT);

  async available(enterpriseId: number | string): Promise<boolean> {
    try {
      const { rows } = await this.#settings.getconfigPaygatedata(enterpriseId);
      return gatewayEntryIn(rows[0]?.configoption_json) !== undefined;
    } catch (error) {
      this.#logger.setLoggerError('PaymentGateway', 'configoptionpaytmdata', error);
      return false;
    }
  }

  /** Leaves the app. Rejects with the server's error when the gateway does not take the order. */
  async pay({ orderId }: GatewayOrder): Promise<void> {
    if (!this.#platform.isBrowserApp()) return this.#payInWindow(orderId);
    const { url, fields } = await this.#orders.run<GatewayForm>('start', { orderId });
    const form = Object.assign(this.#document.createElement('form'), { method: 'post', action: url, hidden: true });
    for (const [name, value] of Object.entries(fields))
      form.append(Object.assign(this.#document.createElement('input'), { type: 'hidden', name, value }));
    this.#document.body.append(form);
    form.submit();
  }

  /** A window that is closed before the gateway has answered changes nothing. */
  async #payInWindow(orderId: string): Promise<void> {
    const { page, outcome } = await this.#orders.run<GatewayWindow>('start', { orderId, in_window: true });
    const isAnswer = (url: string) => url.split('?')[0]!.endsWith(`/${PAYMENT_CALLBACK}`);
    const hasAnswer = await this.#window.visit(this.#server + page, isAnswer);
    if (hasAnswer || (await this.#statusOf(orderId)) !== 'PENDING') this.#document.location.replace(outcome);
  }

  /** The outcome of the payment that the payer has just come back from, if they have. */
  async result(): Promise<PaymentStatus | undefined> {
    const [path = '', query] = this.#location.path().split('?');
    const parameters = new URLSearchParams(query);
    const orderId = parameters.get(PAYMENT_PARAMETER);
    if (!orderId) return undefined;
    parameters.delete(PAYMENT_PARAMETER);
    this.#location.replaceState(path, parameters.toString());
    const status = await this.#statusOf(orderId);
    if (status === 'PAID') this.#toasts.displaytoastMessage('PAYMENTS.PAID');
    else if (status) this.#toasts.displayWarningMessage(`PAYMENTS.${status}`);
    return status;
  }

  #statusOf(orderId: string): Promise<PaymentStatus | undefined> {
    return this.#orders.list([['order_id', orderId]], true).then(
      ({ rows }) => rows[0]?.payment_status,
      () => 'PENDING' as const,
    );
  }
}
