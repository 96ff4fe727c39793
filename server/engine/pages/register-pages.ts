import { translationsOf } from '../../../domain/admin/config/languages.ts';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { moduleSettings, type ModuleSettings } from '../../../domain/admin/config/module-settings.ts';
import { pageSettingFieldsEnum } from '../../../domain/constants/rights.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { storeDeclared } from '../declared/declared-records.ts';
import type { Server } from '../server.ts';
import type { Work } from '../work.ts';
import { pageIdOf } from './page-id.ts';
import { applicationPage, type Page } from './page.ts';
import { registerMenus } from './register-menus.ts';
import { registerRights } from './register-rights.ts';
import { fieldsOf } from './role-access.ts';

const switches = (group: Readonly<Record<string, boolean>> = {}) =>
  Object.entries(group).map(([field, is_enabled]) => ({ field, is_enabled }));

const settingsOf = (page: Page, application: LookupRef): Partial<ModuleSettings> => ({
  _id: pageIdOf(page.page),
  module: applicationPage(page),
  application,
  page_display_name: page.names.en,
  actions: fieldsOf(page.access).map((field) => ({ field: pageSettingFieldsEnum[field], is_enabled: true })),
  cache_settings: switches({ is_enabled: true, ...page.settings?.['cache_settings'] }),
  display_setttings: switches({ LIST_VIEW: true, ...page.settings?.['display_setttings'] }),
  module_settings: switches(page.settings?.['module_settings']),
  filters: switches({ advanced_search: false, ...page.settings?.['filters'] }),
  sync_settings: switches({ is_enabled: false, is_publishable: false, ...page.settings?.['sync_settings'] }),
  page_configurations: { sync_config: {}, cache_config: { cache_frequency: 600 } },
  advanced_search_configurations: [],
  language_translations: translationsOf(page.names, 'page_display_name'),
  is_enabled: true,
});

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

/** Stores the settings, menu entries and default rights of the pages that the areas declare. */
export async function registerPages(server: Server): Promise<void> {
  const pages = server.areas.all('page');
  for (const same of Map.groupBy(pages, ({ page }) => pageIdOf(page)).values())
    if (same.length > 1) throw new Error(`The pages ${same.map(({ page }) => page).join(' and ')} have the same id`);
  await server.write(server.itself, async (work) => {
    const applications = await codesOf(work, 'APPLICATION_NAMES');
    await storeDeclared(work, moduleSettings, {
      keyOf: (settings) => settings.module?.page_name ?? '',
      records: pages.map((page) => settingsOf(page, applications.named(page.application))),
    });
    const menus = await registerMenus(work, server.areas.all('menu'), pages, (await codesOf(work, 'MENU_TYPES')).named);
    await registerRights(work, (await codesOf(work, 'USER_ROLES')).all, pages, menus);
  });
}
