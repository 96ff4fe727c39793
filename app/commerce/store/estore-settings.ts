import {
  chosenVariant,
  DEMO_STORE,
  STORE_OPTION,
  STORE_VARIANTS,
  storeFields,
  webAddress,
  type StoreSettings,
  type StoreVariant,
} from '../../../domain/commerce/store/store-settings.ts';
import { isEmpty } from '../../../domain/records/rules.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { settings } from '../../framework/settings/settings.ts';

type Field = KindField<StoreSettings>;

/** The addresses that can't be changed once they are there, by the variant that is on when editing begins. */
const LOCKED: Readonly<Record<StoreVariant, readonly StoreVariant[]>> = {
  vorlan_estore: ['vorlan_estore'],
  enterprise_estore: ['enterprise_estore', 'vorlan_framework_estore'],
  vorlan_framework_estore: [],
};

/** One variant is on at a time. */
const switchOf = (variant: StoreVariant, label: string): Field => ({
  label,
  control: 'check',
  view: { format: 'flag' },
  changed: ({ values }) =>
    values.estoreConfigOptions?.[variant]
      ? Object.fromEntries(STORE_VARIANTS.map((one) => [`estoreConfigOptions.${one}`, one === variant]))
      : undefined,
});

const addressOf = (variant: StoreVariant, label: string): Field => ({
  label,
  when: ({ mode, values }) => mode === 'edit' || !!values.estoreConfigOptions?.[variant],
  locked({ record }) {
    const options = record?.estoreConfigOptions;
    const chosen = chosenVariant(options);
    return !!chosen && LOCKED[chosen].includes(variant) && !isEmpty(options?.[`${variant}_url`]);
  },
  check({ values }) {
    const address = values.estoreConfigOptions?.[`${variant}_url`];
    return !address || address === DEMO_STORE || webAddress(address) ? undefined : 'ESTORE.NO_WEB_ADDRESS';
  },
});

export const estoreSettings = settings<StoreSettings>({
  page: 'ESTORE_SETTINGS',
  title: 'COMMON_PAGE_TITLES.ESTORE_SETTINGS',
  base: '/configoptions/estoresettings',
  module: 'estoresettings',
  option: STORE_OPTION,
  track: 'ESTORE_SETTINGS',
  specs: storeFields,
  sections: { '': { note: 'ESTORE.NOTE' } },
  body: () => ({ configoption_description: STORE_OPTION }),
  fields: {
    'estoreConfigOptions.vorlan_estore': switchOf('vorlan_estore', 'ESTORE.VORLAN_ESTORE'),
    'estoreConfigOptions.enterprise_estore': switchOf('enterprise_estore', 'ESTORE.ENTERPRISE_ESTORE'),
    'estoreConfigOptions.vorlan_framework_estore': switchOf(
      'vorlan_framework_estore',
      'ESTORE.ENTERPRISE_STORE_ON_VORLAN',
    ),
    'estoreConfigOptions.volran_store_vendor_name': {
      label: 'ESTORE.VENDOR',
      max: 150,
      when: ({ mode, values }) => mode === 'edit' || values.estoreConfigOptions?.vorlan_estore === false,
    },
    'estoreConfigOptions.vorlan_estore_url': addressOf('vorlan_estore', 'ESTORE.ESTORE_URL'),
    'estoreConfigOptions.enterprise_estore_url': addressOf('enterprise_estore', 'ESTORE.ENTERPRISE_ESTORE_URL'),
    'estoreConfigOptions.vorlan_framework_estore_url': addressOf(
      'vorlan_framework_estore',
      'ESTORE.ENTERPRISE_STORE_ON_VORLAN_URL',
    ),
  },
});
