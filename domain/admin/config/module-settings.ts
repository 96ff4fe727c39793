import { flag, list, object, text, translations } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';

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

export const moduleSettings = core<ModuleSettings>({
  path: 'modulesettings',
  display: 'page_display_name',
  search: ['page_display_name', 'module.page_name', 'application.lookup_name'],
  page: 'MODULE_MANAGER',
  fields: {
    module: object(),
    page_display_name: text({ max: 80 }),
    actions: list(),
    cache_settings: list(),
    display_setttings: list(),
    module_settings: list(),
    filters: list(),
    sync_settings: list(),
    page_configurations: object(),
    advanced_search_configurations: list(),
    language_translations: translations(),
    is_enabled: flag(true),
  },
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
