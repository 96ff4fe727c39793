import { inject } from '@angular/core';
import {
  KEY_LENGTH,
  TEST_GATEWAY,
  type PaymentModeSettings as Entry,
} from '../../../domain/commerce/payment-mode-settings.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { flag, lines, lookup, secret, SECRET_IS_SET, text, type FieldSpec } from '../../../domain/records/fields.ts';
import { fullName } from '../../../domain/records/person.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { storedObject } from '../../core/local-storage.ts';
import { publishedPages } from '../../framework/field-groups/page-cascade.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { settings } from '../../framework/settings/settings.ts';

interface Modes {
  entries: Entry[];
}
type Context = FormContext<Entry>;
type Field = KindField<Entry> & { readonly spec?: FieldSpec };

const MOST = 150;
const label = (name: string) => `PAYMENT_SETTINGS.${name}`;
const line = (key: string, more: Partial<Field> = {}): Field => ({ label: key, spec: text({ max: MOST }), ...more });
const hidden = (key: string, more: Partial<Field> = {}) => line(key, { spec: secret(), max: MOST, ...more });
const email = (key: string) => line(key, { spec: text({ max: MOST, format: 'email' }) });
const box = (words: string): Field => ({ label: words, spec: flag(false) });
const choice = (key: string, type: string, more: Partial<Field> = {}): Field => ({
  label: key,
  spec: lookup(type),
  store: 'whole',
  ...more,
});
const secureAddress = (key: string, name: 'gateway_url' | 'transaction_status_url') =>
  line(key, {
    check({ values: { [name]: address } }) {
      return !address || address === TEST_GATEWAY || address.startsWith('https://') ? undefined : label('NEEDS_HTTPS');
    },
  });

async function getPageNames(context: Context) {
  return (await publishedPages(context as FormContext))
    .filter(({ module_settings }) => module_settings?.['is_config_highlights_enabled'] === true)
    .map(({ module: { page_id, page_name }, page_display_name }) => ({
      ID: page_id,
      NAME: page_display_name,
      page_name,
      page_display_name,
    }));
}

/** The fields of each payment mode, by its lookup name. */
const MODES: Readonly<Record<string, { readonly [name in keyof Entry]?: Field }>> = {
  PAYTM: {
    merchant_identifier: line('BANK_DETAILS.MERCHANT_IDENTIFIER'),
    secret_key: hidden(label('SECRET_KEY'), {
      check: ({ values: { secret_key: key } }) =>
        !key || key === SECRET_IS_SET || key.length === KEY_LENGTH ? undefined : label('KEY_LENGTH'),
    }),
    callback_url: line(label('SET_CALLBACK_URL')),
    gateway_url: secureAddress(label('GATEWAY_URL'), 'gateway_url'),
    transaction_status_url: secureAddress(label('TRANSACTION_STATUS_URL'), 'transaction_status_url'),
    industry_type: line('COMMON_FIELDS.CRM_INDUSTRY_TYPE'),
    channel_id: line(label('CHANNEL')),
    web_site: line(label('WEB_SITE')),
    return_page: { label: label('RETURN_PAGE'), control: 'select', options: getPageNames, store: 'whole', pick: 0 },
    log_status: choice(label('LOG_STATUS'), 'PAYGATE_LOG_STATUSES'),
  },
  PAYPAL: {
    paypal_sandbox: box('Paypal sandbox'),
    debug_log: box('Debug log'),
    email_notifications: box('Email notifications'),
    address_override: box('Address override'),
    shipping_details: box('Shipping details'),
    paypal_email: email(label('PAYPAL_EMAIL')),
    receiver_email: email(label('RECEIVER_EMAIL')),
    identity_token: hidden(label('PAYPAL_IDENTITY_TOKEN')),
    invoice_prefix: line(label('INVOICE_PREFIX')),
    payment_action: choice(label('PAYMENT_ACTION'), 'PAYMENT_ACTIONS', { pick: 0 }),
    page_style: line(label('PAGE_STYLE')),
    image_url: line(label('IMAGE_URL')),
    live_api_username: line(label('LIVE_API_USERNAME')),
    live_api_password: hidden(label('LIVE_API_USERPASSWORD')),
  },
  WIRE_TRANSFER: {
    account_name: line(label('ACCOUNT_NAME')),
    account_number: line(label('ACCOUNT_NUMBER')),
    bank_name: line('BANK_DETAILS.BANK_NAME'),
    routing_number: line(label('ROUTING_NUMBER')),
    iban: line(label('IBAN')),
    bic_swift: line(label('BIC_SWIFT')),
  },
};

const hasMode = ({ values }: Context) => !!values.payment_mode;
const FIELDS: Readonly<Record<string, Field>> = {
  payment_mode: choice(label('PAYMENT_NAME'), 'PAYGATE_SETTINGS', {
    required: true,
    pick: 0,
    fixed: ['edit'],
    wide: true,
  }),
  ...Object.fromEntries(
    Object.entries(MODES).flatMap(([mode, fields]) =>
      Object.entries(fields).map(([name, field]) => [
        name,
        { ...field, when: ({ values }: Context) => values.payment_mode?.lookup_name === mode },
      ]),
    ),
  ),
  description: line('COMMON_FIELDS.DESCRIPTION', { when: hasMode }),
  status: choice('COMMON_FIELDS.STATUS', 'USER_PROFILE_STATUSES', { required: true, pick: 0, when: hasMode }),
};

/** An entry keeps nothing of the modes that were looked at before its own was chosen. */
function asStored({ values, record, enterprise }: FormContext<Modes>): Modes {
  const names = inject(LookupNames);
  const unchanged = new Set(record?.entries?.map((entry) => JSON.stringify(entry)));
  function complete(entry: Entry): Entry {
    const foreign = Object.entries(MODES).flatMap(([mode, fields]) =>
      mode === entry.payment_mode?.lookup_name ? [] : Object.keys(fields),
    );
    return {
      ...Object.fromEntries(Object.entries(entry).filter(([name]) => !foreign.includes(name))),
      ENTERPRISE: enterprise.short_name,
      paymentmode: names.lookupLanguageTranslations(entry.payment_mode?.lookup_id),
      STATUS: names.lookupLanguageTranslations(entry.status?.lookup_id),
    };
  }
  return {
    entries: (values.entries ?? []).map((entry) => (unchanged.has(JSON.stringify(entry)) ? entry : complete(entry))),
  };
}

/** The ways in which money reaches the enterprise. */
export const paymentGatewaySettings = settings<Modes>({
  page: 'PAYMENT_GATEWAY_SETTINGS',
  title: 'COMMON_PAGE_TITLES.PAYMENT_SETTINGS',
  base: '/configoptions/paygatesettings',
  module: 'paygatesettings',
  option: configOptionNamesEnum.paygatesettings,
  listAs: 'entries',
  sections: { '': { note: label('NOTE') } },
  specs: {
    entries: lines<Entry>({
      withoutIds: true,
      fields: Object.fromEntries(Object.entries(FIELDS).map(([name, { spec }]) => [name, spec])),
      unique: ['payment_mode.lookup_name'],
    }),
  },
  fields: {
    entries: {
      ...lineTable<Entry, Modes>({
        label: 'COMMON_PAGE_TITLES.PAYMENT_SETTINGS',
        name: label('PAYMENT_NAME'),
        fields: {
          ENTERPRISE: {
            ...shown<Entry>('COMMON_PAGE_TITLES.ENTERPRISE', ({ enterprise }) => enterprise.short_name),
            in: ['view'],
          },
          ...FIELDS,
          created: { label: 'COMMON_RECORD_HISTORY.CREATED_BY', in: ['view'] },
        },
        columns: ['ENTERPRISE', 'payment_mode', 'status', 'created'],
        start: () => ({ created: fullName(storedObject<NamedPerson>(storageKeysEnum.USER) ?? undefined) }),
        sameOnEdit: false,
      }),
      send: asStored,
    },
  },
});
