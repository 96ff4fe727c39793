/*
 * Declares the settings page for the store, with a switch and an address for each store variant.
 * The switches exclude one another, and each address field looks at the switch of its own variant.
 * The edit form shows all addresses, so one can be prepared before its variant is switched on,
 * while the view shows only the one in use.
 */
import {
  keepsAddress,
  STORE_OPTION,
  STORE_VARIANTS,
  storeCore,
  type StoreSettings,
  type StoreVariant,
} from '../../../domain/commerce/store/store-settings.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { settings } from '../../framework/settings/settings.ts';

type Field = KindField<StoreSettings>;

/** One variant is on at a time. */
const switchOf = (variant: StoreVariant, label: string): Field => ({
  label,
  // Switching a variant on rewrites all switches: enterprise_estore becomes true and the others
  // false. Switching it off returns undefined and touches nothing else, so it is possible that no
  // variant is on.
  changed: ({ values }) =>
    values.estoreConfigOptions?.[variant]
      ? Object.fromEntries(STORE_VARIANTS.map((one) => [`estoreConfigOptions.${one}`, one === variant]))
      : undefined,
});

/**
 * The address that belongs to a variant's switch; both take the same variant name, which must
 * match for the view to show the right one.
 */
const addressOf = (variant: StoreVariant, label: string): Field => ({
  label,
  when: ({ mode, values }) => mode === 'edit' || !!values.estoreConfigOptions?.[variant],
  // Judged by the saved record, so what is typed or switched in the open form doesn't lock or
  // unlock the field.
  locked: ({ record }) => keepsAddress(record, variant),
});

export const estoreSettings = settings<StoreSettings>({
  page: 'ESTORE_SETTINGS',
  title: 'COMMON_PAGE_TITLES.ESTORE_SETTINGS',
  base: '/configoptions/estoresettings',
  module: 'estoresettings',
  option: STORE_OPTION,
  track: 'ESTORE_SETTINGS',
  core: storeCore,
  sections: { '': { note: 'ESTORE.NOTE' } },
  // The option's name is sent along as its description with each save.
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
      // Compares with false on purpose: in the view, a switch that was never stored is undefined
      // and keeps the vendor hidden, just as true does.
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
