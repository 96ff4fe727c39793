import type { LookupRef } from '../records/references.ts';

/** One entry of an enterprise's payment gateway settings. */
export interface PaymentModeSettings {
  payment_mode?: LookupRef;
  status?: LookupRef;
  merchant_identifier?: string;
  secret_key?: string;
  gateway_url?: string;
  callback_url?: string;
  web_site?: string;
  industry_type?: string;
  channel_id?: string;
  description?: string;
}

/** The entry through which people pay online: the last one of its mode, unless that is switched off. */
export function gatewayEntryIn(settings: unknown): PaymentModeSettings | undefined {
  const entries = (Array.isArray(settings) ? settings : []) as (PaymentModeSettings | null)[];
  const entry = entries.findLast((one) => one?.payment_mode?.lookup_name === 'PAYTM');
  const isOn = (entry?.status?.lookup_name ?? 'ACTIVE') === 'ACTIVE';
  return entry?.merchant_identifier && isOn ? entry : undefined;
}
