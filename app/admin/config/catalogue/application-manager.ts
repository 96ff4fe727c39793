import { inject } from '@angular/core';
import {
  type ApplicationPageDefinition,
  FIRST_SWITCHES,
  pageDefinition,
} from '../../../../domain/admin/config/page-definition.ts';
import { Collections } from '../../../core/rest/collections.ts';
import type { Options } from '../../../framework/forms/form-field.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { translationTable } from '../../../framework/lines/translations.ts';
import { linkCell } from '../../../framework/table/link-cell.ts';
import { isPlatformSelected } from '../enterprise-switches.ts';
import { rowActions } from './row-actions.ts';
import { settingsGroups } from './settings-groups.ts';

export const applicationManager = kind(pageDefinition, {
  title: 'COMMON_PAGE_TITLES.APPLICATION_MANAGER',
  base: '/configoptions/applicationmanager',
  module: 'configoptions',
  fields: {
    application: { label: 'GENERAL_SETTINGS.APPLICATIONS', control: 'search' },
    page_name: { label: 'CONFIG_OPTIONS.PAGE_NAME' },
    page_display_name: { label: 'CONFIG_OPTIONS.PAGE_DISPLAY_NAME' },
    page_routing: { label: 'MODULES.ROUTING', locked: ({ record }) => !!record?.is_built_in },
    underlying_tables: {
      label: 'MODULES.TABLES',
      control: 'multi',
      options: () => inject(Collections).of(pageDefinition).special<Options>('tables'),
      store: ({ NAME }) => ({ name: NAME }),
    },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    ...settingsGroups<ApplicationPageDefinition>(),
    language_translations: translationTable('applicationmanager'),
  },
  actions: rowActions(),
  list: {
    columns: 'getApplicationManagerConfiguration',
    track: 'MODULE_SETTINGS_LIST',
    note: 'MODULES.SWITCH_NOTE',
    create: ({ can }) => isPlatformSelected() && can('CREATE'),
    lines: ['page_display_name', ['application', 'page_name']],
    cells: {
      'enterprise.short_name_url': ({ enterprise: { short_name, enterprise_id } }) => ({
        text: short_name,
        markup: linkCell(short_name, String(enterprise_id), `enterprises/enterprises/${enterprise_id}/view/`),
      }),
    },
  },
  create: { track: 'APPLICATION_MANAGER_CREATE', start: () => ({ ...FIRST_SWITCHES, underlying_tables: [] }) },
  edit: { track: 'APPLICATION_MANAGER_EDIT', title: ({ page_display_name }) => page_display_name },
  view: { track: 'MODULE_SETTINGS_VIEW' },
});
