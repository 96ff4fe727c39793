import { flag, lines, lookup, object, text, translations } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';
import { locksEditors } from './editor-pages.ts';
import { isAddress } from './menu.ts';
import { type ModuleSettings, READY_FILTERS, type SettingsGroup } from './module-settings.ts';

export type Flags = Readonly<Record<string, boolean>>;

interface Definition extends Record<SettingsGroup, Flags> {
  application: LookupRef;
  page_name: string;
  page_display_name: string;
  page_routing: string;
  underlying_tables: { name: string }[];
  language_translations: LanguageTranslationEntry[];
  /** Declared by the code, which then owns its route. */
  is_built_in?: boolean;
  is_enabled: boolean;
}

/** A page as the platform defines it for all enterprises. Its id is the page's id. */
export interface ApplicationPageDefinition extends Definition, Omit<TenantRecord, 'is_enabled'> {}
export type Defined = Definition & { _id: number };

/** The switches that every page has, as they start. */
export const FIRST_SWITCHES: Readonly<Record<SettingsGroup, Flags>> = {
  actions: {
    view: true,
    create: false,
    edit: false,
    delete: false,
    activate: false,
    inactivate: false,
    filters: false,
  },
  filters: Object.fromEntries(['advanced_search', ...READY_FILTERS].map((name) => [name, false])),
  display_setttings: { LIST_VIEW: true, GRID_VIEW: false },
  module_settings: { is_config_highlights_enabled: false, is_activity_enabled: false },
  cache_settings: { is_enabled: true },
  sync_settings: { is_enabled: false, is_publishable: false },
};

/** Page names become folder names and keys of rights. */
const isPageName = (name: string | null | undefined): boolean => /^[A-Z][A-Z0-9_]*$/.test(name ?? '');

const switches = (flags: Flags) => Object.entries(flags).map(([field, is_enabled]) => ({ field, is_enabled }));

/** The module settings with which every enterprise starts on a page. */
export const settingsOf = (page: Defined): Partial<ModuleSettings> => ({
  _id: page._id,
  module: {
    page_id: page._id,
    page_name: page.page_name,
    page_display_name: page.page_display_name,
    underlying_tables: page.underlying_tables,
  },
  application: page.application,
  page_routing: page.page_routing,
  page_display_name: page.page_display_name,
  actions: switches(page.actions),
  cache_settings: switches(page.cache_settings),
  display_setttings: switches(page.display_setttings),
  module_settings: switches(page.module_settings),
  filters: switches(page.filters),
  sync_settings: switches(page.sync_settings),
  page_configurations: { sync_config: {}, cache_config: { cache_frequency: 600 }, display_advertisements: false },
  advanced_search_configurations: [],
  language_translations: page.language_translations,
  is_enabled: page.is_enabled,
});

/** The routes of the app's own pages stand in the code. */
const hasOwnRoute = ({ is_built_in }: Partial<ApplicationPageDefinition>) => !is_built_in;

export const pageDefinition = core<ApplicationPageDefinition>({
  path: 'applicationmanager',
  display: 'page_display_name',
  search: ['page_display_name', 'page_name', 'application.lookup_name', 'language_translations.page_display_name'],
  page: 'APPLICATION_MANAGER',
  fields: {
    application: lookup('APPLICATION_NAMES', { required: true }),
    page_name: text({ required: true, fixed: 'kept', max: 80 }),
    page_display_name: text({ required: true, max: 80 }),
    page_routing: text({ max: 400, required: hasOwnRoute }),
    underlying_tables: lines<{ name: string }>({
      fields: { name: text({ required: true, max: 80 }) },
      unique: ['name'],
      withoutIds: true,
    }),
    // Which flags a group has differs by page; the collection keeps only those.
    actions: object(),
    filters: object(),
    display_setttings: object(),
    module_settings: object(),
    cache_settings: object(),
    sync_settings: object(),
    language_translations: translations(),
    is_enabled: flag(true),
    is_built_in: flag(false, { owned: true }),
  },
  rules: [
    ({ page_name }) => (isPageName(page_name) ? undefined : { text: 'MODULES.NOT_A_PAGE_NAME', field: 'page_name' }),
    (page) =>
      hasOwnRoute(page) && !isAddress(page.page_routing)
        ? { text: 'MENU.NOT_AN_ADDRESS', field: 'page_routing' }
        : undefined,
    ({ page_name, actions = {} }) =>
      locksEditors(page_name, actions) ? { text: NOT_VALID, field: 'actions' } : undefined,
  ],
  indexed: ['page_display_name', 'application.lookup_name'],
  unique: [['page_name']],
});
