import { configOption } from '../../../domain/admin/config/config-option.ts';
import {
  gatewayEntryIn,
  KEY_LENGTH,
  merchantEntryIn,
  TEST_GATEWAY,
} from '../../../domain/commerce/payment-mode-settings.ts';
import type { PaymentOrder } from '../../../domain/commerce/payment-order.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { mayCall } from '../../engine/outside/post-outside.ts';
import { unseal } from '../../engine/session/secrets.ts';
import type { Work } from '../../engine/work.ts';

/** An enterprise's account at the gateway. */
export interface Merchant {
  readonly mid: string;
  readonly key: string;
  /** Without a trailing slash. */
  readonly gatewayUrl: string;
  readonly callbackUrl?: string;
  /** Where the gateway tells what has become of an order. */
  readonly statusUrl?: string;
  readonly website?: string;
}

export const gatewayOption = (work: Work, enterpriseId: number) =>
  work.records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'configoption_name', is: configOptionNamesEnum.paygatesettings },
    ],
  });

async function merchantFrom(
  work: Work,
  enterpriseId: number,
  entryIn: typeof gatewayEntryIn,
): Promise<Merchant | undefined> {
  const entry = entryIn((await gatewayOption(work, enterpriseId))?.configoption_json);
  if (!entry) return undefined;
  const { signingKey, settings } = work.server;
  const key = unseal(String(entry.secret_key ?? ''), signingKey);
  const gatewayUrl = String(entry.gateway_url ?? '')
    .trim()
    .replace(/(?<!\/)\/+$/, '');
  const isUsable =
    mayCall(gatewayUrl, settings.paymentOrigins) || (gatewayUrl === TEST_GATEWAY && settings.demoContent);
  if (!isUsable || Buffer.byteLength(key) !== KEY_LENGTH) return undefined;
  return {
    mid: entry.merchant_identifier!,
    key,
    gatewayUrl,
    callbackUrl: entry.callback_url || undefined,
    statusUrl: entry.transaction_status_url || undefined,
    website: entry.web_site,
  };
}

/** Who takes new payments. Nothing when the settings are missing, switched off or unusable. */
export const merchantOf = (work: Work, enterpriseId: number) => merchantFrom(work, enterpriseId, gatewayEntryIn);

/** Who hears the gateway's answer: a payment under way arrives even if the gateway has been switched off since. */
export const payeeOf = (work: Work, { enterprise }: PaymentOrder) =>
  merchantFrom(work, enterprise.enterprise_id, merchantEntryIn);

export const hasGateway = async (work: Work, enterpriseId: number): Promise<boolean> =>
  (await merchantOf(work, enterpriseId)) !== undefined;
