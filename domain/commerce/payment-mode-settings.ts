import type { LookupRef } from '../records/references.ts';

/** One entry of an enterprise's payment gateway settings. */
export interface PaymentModeSettings {
  /** Given by the server, which keeps the entry's secrets by it. */
  entry_id?: string;
  payment_mode?: LookupRef;
  status?: LookupRef;
  description?: string;
  /** What the list showed when the entry was last changed. */
  ENTERPRISE?: string;
  paymentmode?: string;
  STATUS?: string;
  created?: string;

  merchant_identifier?: string;
  secret_key?: string;
  gateway_url?: string;
  callback_url?: string;
  transaction_status_url?: string;
  web_site?: string;
  industry_type?: string;
  channel_id?: string;
  return_page?: { ID: number; page_name: string; page_display_name: string };
  log_status?: LookupRef;

  paypal_sandbox?: boolean;
  debug_log?: boolean;
  email_notifications?: boolean;
  address_override?: boolean;
  shipping_details?: boolean;
  paypal_email?: string;
  receiver_email?: string;
  identity_token?: string;
  invoice_prefix?: string;
  payment_action?: LookupRef;
  page_style?: string;
  image_url?: string;
  live_api_username?: string;
  live_api_password?: string;

  account_name?: string;
  account_number?: string;
  bank_name?: string;
  routing_number?: string;
  iban?: string;
  bic_swift?: string;
}

/** The gateway's merchant keys have this many characters. */
export const KEY_LENGTH = 16;
/** As the gateway URL of a demo enterprise: the test gateway inside this server. */
export const TEST_GATEWAY = '/testgateway';

/** The account at the gateway: the last entry of its mode. */
export function merchantEntryIn(settings: unknown): PaymentModeSettings | undefined {
  const entries = (Array.isArray(settings) ? settings : []) as (PaymentModeSettings | null)[];
  const entry = entries.findLast((one) => one?.payment_mode?.lookup_name === 'PAYTM');
  return entry?.merchant_identifier ? entry : undefined;
}

/** The entry through which people pay online, unless it is switched off. */
export function gatewayEntryIn(settings: unknown): PaymentModeSettings | undefined {
  const entry = merchantEntryIn(settings);
  return (entry?.status?.lookup_name ?? 'ACTIVE') === 'ACTIVE' ? entry : undefined;
}
