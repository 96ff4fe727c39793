import { inject } from '@angular/core';
import { type PaymentModeSettings as Entry, paymentModesCore } from '../../../domain/commerce/payment-mode-settings.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { fullName } from '../../../domain/records/person.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { session } from '../../core/session/session.ts';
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
type Field = KindField<Entry>;

const label = (name: string) => `PAYMENT_SETTINGS.${name}`;
const line = (key: string, more: Partial<Field> = {}): Field => ({ label: key, ...more });
const choice = (key: string, more: Partial<Field> = {}): Field => line(key, { store: 'whole', ...more });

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
    secret_key: line(label('SECRET_KEY')),
    callback_url: line(label('SET_CALLBACK_URL')),
    gateway_url: line(label('GATEWAY_URL')),
    transaction_status_url: line(label('TRANSACTION_STATUS_URL')),
    industry_type: line('COMMON_FIELDS.CRM_INDUSTRY_TYPE'),
    channel_id: line(label('CHANNEL')),
    web_site: line(label('WEB_SITE')),
    return_page: { label: label('RETURN_PAGE'), control: 'select', options: getPageNames, store: 'whole', pick: 0 },
    log_status: choice(label('LOG_STATUS')),
  },
  PAYPAL: {
    paypal_sandbox: line('Paypal sandbox'),
    debug_log: line('Debug log'),
    email_notifications: line('Email notifications'),
    address_override: line('Address override'),
    shipping_details: line('Shipping details'),
    paypal_email: line(label('PAYPAL_EMAIL')),
    receiver_email: line(label('RECEIVER_EMAIL')),
    identity_token: line(label('PAYPAL_IDENTITY_TOKEN')),
    invoice_prefix: line(label('INVOICE_PREFIX')),
    payment_action: choice(label('PAYMENT_ACTION'), { pick: 0 }),
    page_style: line(label('PAGE_STYLE')),
    image_url: line(label('IMAGE_URL')),
    live_api_username: line(label('LIVE_API_USERNAME')),
    live_api_password: line(label('LIVE_API_USERPASSWORD')),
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
  payment_mode: choice(label('PAYMENT_NAME'), {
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
  status: choice('COMMON_FIELDS.STATUS', { pick: 0, when: hasMode }),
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
  core: paymentModesCore,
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
        start: () => ({ created: fullName(session.user) }),
        sameOnEdit: false,
      }),
      send: asStored,
    },
  },
});
