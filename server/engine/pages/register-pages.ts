/*
 * Gathers the pages of all areas, refuses two that share an id, and stores everything that follows
 * from them in a single write. The order counts: each step works on what the earlier ones have
 * stored or returned. Definitions come first and the module settings are derived from them, then
 * the menus take their routes from those settings, and the rights come last because they refer to
 * the stored menus. Names of applications, field types and menu types are resolved through lookup
 * codes, and an unknown name ends the registration with an error.
 */
import { translationsOf } from '../../../domain/admin/config/languages.ts';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import {
  type Defined,
  FIRST_SWITCHES,
  pageDefinition,
  settingsOf,
} from '../../../domain/admin/config/page-definition.ts';
import { pageSettingFieldsEnum } from '../../../domain/constants/rights.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { storeDeclared } from '../declared/declared-records.ts';
import type { Server } from '../server.ts';
import type { Work } from '../work.ts';
import { firstSearchFields, withFirstFilters } from './first-filters.ts';
import { pageIdOf } from './page-id.ts';
import type { Page } from './page.ts';
import { registerMenus } from './register-menus.ts';
import { registerRights } from './register-rights.ts';
import { fieldsOf } from './role-access.ts';

/**
 * The page's own switches win one by one over the first ones. A page with `{ display_setttings: {
 * LIST_VIEW: true } }` changes just that switch and keeps the rest of the group.
 */
const withDefaults = (page: Page, group: keyof typeof FIRST_SWITCHES) => ({
  ...FIRST_SWITCHES[group],
  ...page.settings?.[group],
});

/**
 * `actions` holds the rights that some list of the page's access names. Any other right is left
 * out, not stored as false.
 */
const definitionOf = (page: Page, application: LookupRef): Defined => ({
  _id: pageIdOf(page.page),
  application,
  page_name: page.page,
  page_display_name: page.names.en,
  page_routing: page.route ?? '',
  underlying_tables: page.tables.map((name) => ({ name })),
  actions: Object.fromEntries(fieldsOf(page.access).map((field) => [pageSettingFieldsEnum[field], true])),
  filters: withDefaults(page, 'filters'),
  display_setttings: withDefaults(page, 'display_setttings'),
  module_settings: withDefaults(page, 'module_settings'),
  cache_settings: withDefaults(page, 'cache_settings'),
  sync_settings: withDefaults(page, 'sync_settings'),
  language_translations: translationsOf(page.names, 'page_display_name'),
  is_built_in: true,
  is_enabled: true,
});

/**
 * Reads the codes of a type once, so that `named` can search them in memory for page after page.
 */
async function codesOf(work: Work, type: string) {
  const codes = await work.records.find(lookupCode, { path: 'lookupType.lookup_type_name', is: type });
  const all = codes.map((code): LookupRef => ({ lookup_id: code._id, lookup_name: code.lookup_name }));
  const named = (name: string): LookupRef => {
    const found = all.find((code) => code.lookup_name === name);
    if (!found) throw new Error(`No lookup ${name} of type ${type}`);
    return found;
  };
  return { all, named };
}

/** Stores the definitions, settings, menu entries and default rights of the pages that the areas declare. */
export async function registerPages(server: Server): Promise<void> {
  const pages = server.areas.all('page').map((page) => withFirstFilters(page, server.areas));
  // The id becomes the `_id` of the definition, so two pages with one id can't both be stored. A
  // page that is declared twice is caught here too.
  for (const same of Map.groupBy(pages, ({ page }) => pageIdOf(page)).values())
    if (same.length > 1) throw new Error(`The pages ${same.map(({ page }) => page).join(' and ')} have the same id`);
  await server.write(server.itself, async (work) => {
    const applications = await codesOf(work, 'APPLICATION_NAMES');
    const definitions = pages.map((page) => definitionOf(page, applications.named(page.application)));
    await storeDeclared(work, pageDefinition, { keyOf: ({ page_name = '' }) => page_name, records: definitions });
    const fieldTypes = await codesOf(work, 'SEARCH_FIELD_TYPES');
    // `definitions` was mapped from `pages`, so the position `at` leads from a definition back to
    // its page. Filtering or sorting one of the two alone would mix up the search fields.
    await storeDeclared(work, moduleSettings, {
      keyOf: (settings) => settings.module?.page_name ?? '',
      records: definitions.map((definition, at) => ({
        ...settingsOf(definition),
        advanced_search_configurations: firstSearchFields(pages[at]!, server.areas, fieldTypes.named),
      })),
    });
    // The settings must be stored by now: `registerMenus` ends by copying the routes from them
    // into the menu entries, and a page without settings would get an empty route.
    const menus = await registerMenus(work, server.areas.all('menu'), pages, (await codesOf(work, 'MENU_TYPES')).named);
    await registerRights(work, (await codesOf(work, 'USER_ROLES')).all, pages, menus);
  });
}
