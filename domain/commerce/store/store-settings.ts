import { flag, text } from '../../records/fields.ts';
import type { SettingsCore } from '../../records/record-core.ts';

export const STORE_OPTION = 'estoreSettings';
/** As a store's address: the sample store inside a server with demo content. */
export const DEMO_STORE = '/demostore';

export const STORE_VARIANTS = ['vorlan_estore', 'enterprise_estore', 'vorlan_framework_estore'] as const;
export type StoreVariant = (typeof STORE_VARIANTS)[number];

export type StoreOptions = { [variant in StoreVariant]?: boolean } & {
  [address in `${StoreVariant}_url`]?: string;
} & { volran_store_vendor_name?: string };

export interface StoreSettings {
  estoreConfigOptions: StoreOptions;
}

export const chosenVariant = (options: StoreOptions | undefined): StoreVariant | undefined =>
  STORE_VARIANTS.find((variant) => options?.[variant]);

/** The addresses that can't be changed once they are there, by the variant that is on. */
const LOCKED: Readonly<Record<StoreVariant, readonly StoreVariant[]>> = {
  vorlan_estore: ['vorlan_estore'],
  enterprise_estore: ['enterprise_estore', 'vorlan_framework_estore'],
  vorlan_framework_estore: [],
};

/** The app's own pages show no site without https. */
const canBeShown = (address: string | undefined): boolean =>
  address === DEMO_STORE || !!webAddress(address)?.startsWith('https:');

/** Whether the stored settings hold that variant's address for good. One that shows nothing can be corrected. */
export function keepsAddress(stored: Partial<StoreSettings> | undefined, variant: StoreVariant): boolean {
  const options = stored?.estoreConfigOptions;
  const chosen = chosenVariant(options);
  return !!chosen && LOCKED[chosen].includes(variant) && canBeShown(options?.[`${variant}_url`]);
}

export interface StorePage {
  readonly path: string;
  readonly title: string;
  /** Its address carries the theme and a sign-in token. */
  readonly signsIn?: true;
}

const titled = (name: string) => `COMMON_PAGE_TITLES.ESTORE_${name}`;

/** By the key in the app's route. */
export const STORE_PAGES: ReadonlyMap<string, StorePage> = new Map([
  ['CATALOG', { path: '/', title: titled('CATALOG'), signsIn: true }],
  ['yourorders', { path: '/my-account/orders', title: titled('ORDERS'), signsIn: true }],
  ['shippingpolicy', { path: '/shipping-policy/', title: titled('SHIPPINGPOLICY') }],
  ['privacypolicy', { path: '/privacy-policy/', title: titled('PRIVACYPOLICY') }],
  ['returnpolicy', { path: '/return-policy/', title: titled('RETURNPOLICY') }],
  ['termsandconditions', { path: '/terms-conditions/', title: titled('TERMSANDCONDITIONS') }],
  ['registerasvendor', { path: '/vendor-registration/', title: titled('REGISTERASVENDOR') }],
  ['vendorlist', { path: '/vendors/', title: titled('VENDORLIST') }],
]);

export const storePage = (key: string): StorePage =>
  STORE_PAGES.get(key) ?? { path: '/', title: 'COMMON_PAGE_TITLES.ESTORE' };

/** A stored address as one that is safe to open: http or https only, and https where it names no scheme. */
export function webAddress(stored: unknown): string | undefined {
  const text = typeof stored === 'string' ? stored.trim() : '';
  if (!text || /^[/\\]/.test(text)) return undefined;
  // A colon before digits is a port.
  const address = /^[a-z][a-z\d+.-]*:(?!\d+(\/|$))/i.test(text) ? text : `https://${text}`;
  return /^https?:\/\//i.test(address) && URL.canParse(address) ? new URL(address).href : undefined;
}

export function storePageAddress(store: string, { path }: StorePage, query: Readonly<Record<string, string>> = {}) {
  const address = new URL(store);
  address.pathname = address.pathname.replace(/(?<!\/)\/+$/, '') + path;
  address.search = String(new URLSearchParams(query));
  return address.href;
}

const isOn = (variant: StoreVariant) => (settings: Partial<StoreSettings>) => !!settings.estoreConfigOptions?.[variant];

export const storeCore: SettingsCore<StoreSettings> = {
  fields: {
    'estoreConfigOptions.volran_store_vendor_name': text({ max: 150 }),
    ...Object.fromEntries(
      STORE_VARIANTS.flatMap((variant) => [
        [`estoreConfigOptions.${variant}`, flag()],
        [`estoreConfigOptions.${variant}_url`, text({ max: 300, required: isOn(variant) })],
      ]),
    ),
  },
  rules: STORE_VARIANTS.map((variant) => ({ estoreConfigOptions: options }, { before, changes }) => {
    const field = `estoreConfigOptions.${variant}_url` as const;
    const address = options?.[`${variant}_url`];
    if (keepsAddress(before, variant) && changes(field)) return { text: 'FORMS.FIXED', field };
    return !address || canBeShown(address) ? undefined : { text: 'ESTORE.NO_WEB_ADDRESS', field };
  }),
};
