/*
 * Declares the list, view and edit pages for module settings, without a create page. The check
 * boxes come from settingsGroups and the search fields from searchFieldLines, which is given a
 * condition here that depends on two of those groups.
 */
import { moduleSettings, type ModuleSettings } from '../../../../domain/admin/config/module-settings.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { translationTable } from '../../../framework/lines/translations.ts';
import { rowActions } from './row-actions.ts';
import { searchFieldLines } from './search-field-lines.ts';
import { flagsOf, hasFilters, settingsGroups } from './settings-groups.ts';

export const moduleManager = kind(moduleSettings, {
  title: 'COMMON_PAGE_TITLES.MODULE_MANAGER',
  base: '/configoptions/modulemanager',
  module: 'configoptions',
  fields: {
    application: shown('GENERAL_SETTINGS.APPLICATIONS'),
    'module.page_name': shown('COMMON_FIELDS.MODULE'),
    page_display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    'page_configurations.cache_config.cache_frequency': { label: 'MODULES.CACHE_SECONDS' },
    'page_configurations.display_advertisements': { label: 'MODULES.ADVERTISEMENTS' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['view'] },
    ...settingsGroups<ModuleSettings>(),
    advanced_search_configurations: {
      ...searchFieldLines,
      // Both switches are tested because the filters group keeps its ticks while hidden. With
      // filters off in actions, advanced_search can still be true, and the lines must not show
      // then.
      when: ({ values }) => hasFilters(values) && flagsOf(values.filters)['advanced_search'] === true,
      send: true,
    },
    language_translations: translationTable('applicationmanager'),
  },
  actions: rowActions(),
  list: {
    columns: 'getModuleViewConfiguration',
    track: 'MODULE_SETTINGS_LIST',
    note: 'MODULES.SWITCH_NOTE',
    lines: ['page_display_name', ['application', 'module.page_name']],
  },
  edit: { title: ({ page_display_name }) => page_display_name, body: ({ enterprise }) => ({ enterprise }) },
  view: { track: 'MODULE_SETTINGS_VIEW' },
});
