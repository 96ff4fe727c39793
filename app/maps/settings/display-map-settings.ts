import { inject } from '@angular/core';
import {
  displayToMapSetting,
  fieldOfColumn,
  type DisplayToMapSetting,
} from '../../../domain/maps/display-to-map-setting.ts';
import { LoggerService } from '../../core/logger.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { pageCascade } from '../../framework/field-groups/page-cascade.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { PublishedPages } from '../../framework/header/published-pages.ts';

/** The stored table brings its stored fields back, with their labels. A failed request leaves the lists as they are. */
async function getFields({ values: { base_table }, record }: FormContext<DisplayToMapSetting>) {
  if (!base_table) return undefined;
  const logger = inject(LoggerService);
  try {
    const { columns } = await inject(RecordLookups).getTableColumns(base_table);
    const known = base_table === record?.base_table ? record.settings : [];
    const fields = columns.map(fieldOfColumn);
    const isNew = ({ base_table_column_name: key }: (typeof fields)[number]) =>
      known.every((one) => one.base_table_column_name !== key);
    return { settings: [...known.map((one) => ({ ...one, is_selected: false })), ...fields.filter(isNew)] };
  } catch (error) {
    return void logger.setLoggerError('DisplayMapSettingsEditComponent', 'getFields', error);
  }
}

const pageName = ({ page }: DisplayToMapSetting) => inject(PublishedPages).shown(page);

export const displayMapSettings = kind(displayToMapSetting, {
  title: 'COMMON_PAGE_TITLES.DISPLAY_MAP_SETTINGS',
  base: '/configoptions/displaytomapsettings',
  module: 'configoptions',
  fields: {
    ...pageCascade<DisplayToMapSetting>({
      application: 'application',
      page: 'page',
      table: 'base_table',
      fields: {
        application: { clears: ['page', 'base_table', 'settings'] },
        base_table: {
          store: 'id',
          changed: getFields,
          view: { text: ({ values }) => values.base_table ?? undefined },
        },
      },
    }),
    settings: {
      label: 'MAP_SETTINGS.FIELDS',
      control: () => import('./field-picker.component.ts').then((file) => file.FieldPickerComponent),
      readsItself: true,
      wide: true,
    },
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getDisplayMapSettings',
    track: 'LISTVIEW_LIST',
    lines: ['page.page_display_name', 'application'],
    picture: () => undefined,
  },
  edit: {
    track: 'DISPLAY_MAP_SETTINGS_EDIT',
    title: pageName,
    order: ['page', 'base_table'],
    body: ({ values }) => ({ settings: values.settings ?? [] }),
  },
  view: { track: 'DISPLAY_MAP_SETTINGS_VIEW', title: pageName },
});
