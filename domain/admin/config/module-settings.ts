import { flag, lines, lookup, number, text, translations, object } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';
import { type Fault, NOT_VALID } from '../../records/rules.ts';
import { locksEditors } from './editor-pages.ts';

/** A page of the app as records refer to it. */
export interface ApplicationPage {
  page_id: number;
  page_name: string;
  page_display_name: string;
  /** The collections that hold the page's records. */
  underlying_tables?: { name: string }[];
}

export interface SettingSwitch {
  field: string;
  is_enabled: boolean;
}

export interface AdvancedSearchConfig {
  table_name: string;
  field: string;
  label: string;
  field_type: LookupRef;
  field_type_value?: string;
  enable_field_search?: boolean;
  is_time?: boolean;
  url?: string;
  is_reference_field?: boolean;
  is_dependency?: boolean;
  dependency_value?: string;
  parent_field?: string;
  display_sequence: number;
  is_enabled: boolean;
}

/** What a page offers in an enterprise: its name, actions, filters, caching, sync and search fields. */
export interface ModuleSettings extends TenantRecord {
  module: ApplicationPage;
  application: LookupRef;
  /** The address that the page's menu entries open. */
  page_routing?: string;
  page_display_name: string;
  actions: SettingSwitch[];
  cache_settings: SettingSwitch[];
  display_setttings: SettingSwitch[];
  module_settings: SettingSwitch[];
  filters: SettingSwitch[];
  sync_settings: SettingSwitch[];
  page_configurations: {
    /** The page shows sponsors' banners. */
    display_advertisements?: boolean;
    sync_config: { last_synced_date?: string; last_upadted_date?: string; last_published_version?: string };
    cache_config: { cache_frequency?: number };
  };
  advanced_search_configurations: AdvancedSearchConfig[];
  language_translations: LanguageTranslationEntry[];
  is_enabled: boolean;
}

/** In the order in which the editors show them. */
export const SETTINGS_GROUPS = [
  'actions',
  'filters',
  'display_setttings',
  'module_settings',
  'cache_settings',
  'sync_settings',
] as const;
export type SettingsGroup = (typeof SETTINGS_GROUPS)[number];

/** The filters that every list answers. */
export const READY_FILTERS = [
  'MINE',
  'ENABLED',
  'DISABLED',
  'LAST_7',
  'LAST_30',
  'LAST_60',
  'LAST_120',
  'LAST_365',
] as const;

export const switchesAsFlags = (switches: readonly SettingSwitch[] = []): Record<string, boolean> =>
  Object.fromEntries(switches.map(({ field, is_enabled }) => [field, is_enabled]));

const TYPES_WITH_OPTIONS = ['LIST_FIELD', 'MULTI_SELECT_FIELD'];
export const hasOptions = (type: LookupRef | null | undefined): boolean =>
  TYPES_WITH_OPTIONS.includes(type?.lookup_name ?? '');

/** A search field's options when its column holds a lookup code. */
export const lookupSource = (type: string): Partial<AdvancedSearchConfig> => ({
  url: 'assets/enterprises/${enterpriseId}/lookup_codes/list/en.json',
  is_reference_field: true,
  is_dependency: true,
  dependency_value: type,
});

/** The same when it names a record of another collection. */
export const pickListSource = (table: string): Partial<AdvancedSearchConfig> => ({
  url: `api/v1/${table}?type=drop&limit=200&enterprise.enterprise_id=\${enterpriseId}`,
});

/** Options are requested with the person's token, so they come from this server only. */
const OPTIONS_URL = /^\/?(assets\/\S+\.json|api\/\S+)$/;

const optionsUrlFault = ({ url }: Partial<AdvancedSearchConfig>): Fault<'url'> | undefined =>
  url && !OPTIONS_URL.test(url) ? { text: 'MODULES.NOT_AN_OPTIONS_URL', field: 'url' } : undefined;

const switches = () =>
  lines<SettingSwitch>({
    fields: { field: text({ required: true, max: 80 }), is_enabled: flag() },
    unique: ['field'],
    withoutIds: true,
  });

export const moduleSettings = core<ModuleSettings>({
  path: 'modulesettings',
  display: 'page_display_name',
  search: [
    'page_display_name',
    'module.page_name',
    'application.lookup_name',
    'language_translations.page_display_name',
  ],
  page: 'MODULE_MANAGER',
  fields: {
    application: lookup('APPLICATION_NAMES', { owned: true }),
    page_display_name: text({ required: true, max: 80 }),
    actions: switches(),
    cache_settings: switches(),
    display_setttings: switches(),
    module_settings: switches(),
    filters: switches(),
    sync_settings: switches(),
    'page_configurations.cache_config.cache_frequency': number({ min: 0, max: 604_800 }),
    'page_configurations.display_advertisements': flag(),
    advanced_search_configurations: lines<AdvancedSearchConfig>({
      fields: {
        table_name: text({ required: true, max: 80 }),
        field: text({ required: true, max: 160 }),
        label: text({ required: true, max: 80 }),
        field_type: lookup('SEARCH_FIELD_TYPES', { required: true }),
        enable_field_search: flag(),
        is_time: flag(),
        url: text({ max: 160, required: ({ field_type }: Partial<AdvancedSearchConfig>) => hasOptions(field_type) }),
        is_reference_field: flag(),
        is_dependency: flag(),
        dependency_value: text({
          max: 160,
          required: ({ is_dependency }: Partial<AdvancedSearchConfig>) => !!is_dependency,
        }),
        parent_field: text({ max: 160 }),
        display_sequence: number({ required: true, min: 0, max: 9999 }),
        is_enabled: flag(true),
      },
      // A request may search by no more fields than this.
      max: 16,
      unique: ['field'],
      rules: [optionsUrlFault],
      withoutIds: true,
    }),
    language_translations: translations(),
    is_enabled: flag(true),
    module: object({ owned: true }),
    page_routing: text({ owned: true }),
  },
  rules: [
    ({ module, actions }) =>
      locksEditors(module?.page_name, switchesAsFlags(actions)) ? { text: NOT_VALID, field: 'actions' } : undefined,
  ],
  indexed: ['module.page_name', 'page_display_name', 'application.lookup_name'],
  perEnterprise: [
    'page_display_name',
    'actions',
    'cache_settings',
    'display_setttings',
    'module_settings',
    'filters',
    'sync_settings',
    'page_configurations',
    'advanced_search_configurations',
    'language_translations',
    'is_enabled',
  ],
});
