import { flag, lines, lookup, object, secret, SECRET_IS_SET, text } from '../records/fields.ts';
import type { SettingsCore } from '../records/record-core.ts';
import type { LookupRef } from '../records/references.ts';
import type { Rule } from '../records/rules.ts';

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

const line = text({ max: 150 });
const email = text({ max: 150, format: 'email' });
const hidden = secret({ max: 150 });

/** What is left of a mode that was looked at before is dropped when an entry is saved. */
const isOnline = ({ payment_mode }: Partial<PaymentModeSettings>) => payment_mode?.lookup_name === 'PAYTM';
const needsHttps =
  (field: 'gateway_url' | 'transaction_status_url'): Rule<PaymentModeSettings> =>
  ({ [field]: address, payment_mode }) =>
    !isOnline({ payment_mode }) || !address || address === TEST_GATEWAY || address.startsWith('https://')
      ? undefined
      : { text: 'PAYMENT_SETTINGS.NEEDS_HTTPS', field };

/** People are offered to pay through it. */
const takesPayments = ({ payment_mode, status }: Partial<PaymentModeSettings>) =>
  isOnline({ payment_mode }) && status?.lookup_name === 'ACTIVE';

/** Of the list, which forms hold under this name. */
export const paymentModesCore: SettingsCore<{ entries: PaymentModeSettings[] }> = {
  fields: {
    entries: lines<PaymentModeSettings>({
      withoutIds: true,
      unique: ['payment_mode.lookup_name'],
      fields: {
        payment_mode: lookup('PAYGATE_SETTINGS', { required: true }),
        status: lookup('USER_PROFILE_STATUSES', { required: true }),
        description: line,

        merchant_identifier: text({ max: 150, required: takesPayments }),
        secret_key: secret({ max: 150, required: takesPayments }),
        callback_url: line,
        gateway_url: text({ max: 150, required: takesPayments }),
        transaction_status_url: line,
        industry_type: line,
        channel_id: line,
        web_site: line,
        return_page: object(),
        log_status: lookup('PAYGATE_LOG_STATUSES'),

        paypal_sandbox: flag(false),
        debug_log: flag(false),
        email_notifications: flag(false),
        address_override: flag(false),
        shipping_details: flag(false),
        paypal_email: email,
        receiver_email: email,
        identity_token: hidden,
        invoice_prefix: line,
        payment_action: lookup('PAYMENT_ACTIONS'),
        page_style: line,
        image_url: line,
        live_api_username: line,
        live_api_password: hidden,

        account_name: line,
        account_number: line,
        bank_name: line,
        routing_number: line,
        iban: line,
        bic_swift: line,
      },
      rules: [
        needsHttps('gateway_url'),
        needsHttps('transaction_status_url'),
        ({ secret_key: key, payment_mode }) =>
          !isOnline({ payment_mode }) || !key || key === SECRET_IS_SET || key.length === KEY_LENGTH
            ? undefined
            : { text: 'PAYMENT_SETTINGS.KEY_LENGTH', field: 'secret_key' },
      ],
    }),
  },
};

/** The account at the gateway: the last entry of its mode, unless it is incomplete. */
export function merchantEntryIn(settings: unknown): PaymentModeSettings | undefined {
  const entries = (Array.isArray(settings) ? settings : []) as (PaymentModeSettings | null)[];
  const entry = entries.findLast((one) => one?.payment_mode?.lookup_name === 'PAYTM');
  return entry?.merchant_identifier && entry.secret_key && entry.gateway_url ? entry : undefined;
}

/** The entry through which people pay online, unless it is switched off. */
export function gatewayEntryIn(settings: unknown): PaymentModeSettings | undefined {
  const entry = merchantEntryIn(settings);
  return (entry?.status?.lookup_name ?? 'ACTIVE') === 'ACTIVE' ? entry : undefined;
}
