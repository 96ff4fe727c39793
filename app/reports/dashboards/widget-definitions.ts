/*
 * Describes how widget definitions are listed, created, edited and viewed, and joins that to the
 * domain's `widgetDefinition` through `kind`. Labels and controls are given once under `fields`,
 * and the list refers to them by name. A field with `in` is limited to the views named there.
 */
import { widgetDefinition, type WidgetDefinition } from '../../../domain/reports/dashboards/widget-definition.ts';
import { STAT_NAMES } from '../../../domain/reports/parameters.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { parameterTable } from '../parameters/parameter-table.ts';
import { queryFault, runnableName } from '../parameters/query-fault.ts';
import { queryField } from '../parameters/query-field.ts';

/**
 * The query and the parameters belong together: `parameterTable` is told the names of both fields,
 * so renaming `widget_query` or `widget_params` means changing them there too.
 */
export const widgetDefinitions = kind(widgetDefinition, {
  title: 'COMMON_PAGE_TITLES.WIDGET_DEFINITIONS',
  recordTitle: 'COMMON_PAGE_TITLES.WIDGET',
  base: '/admin/widgetdefinitions',
  paths: { list: '/admin/widgetdefinitions/list' },
  fields: {
    widget_name: { label: 'DASHBOARDS.WIDGET_NAME' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    widget_theme: { label: 'WIDGETS.WIDGET_THEME', pick: 0 },
    'enterprise.short_name': { label: 'COMMON_PAGE_TITLES.ENTERPRISE', in: ['view'] },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    $fault: queryFault,
    widget_query: queryField('STAT_DEFINITIONS.QUERY'),
    widget_html: {
      label: 'STAT_DEFINITIONS.HTML',
      // The dynamic import keeps the editor out of the code that loads with these definitions.
      control: () => import('./editor/device-html-field.component.ts').then((file) => file.DeviceHtmlFieldComponent),
      readsItself: true,
      wide: true,
    },
    widget_params: {
      ...parameterTable<WidgetDefinition>({ names: STAT_NAMES, script: 'widget_query', list: 'widget_params' }),
      in: ['edit', 'view'],
    },
  },
  actions: { EDIT: {}, VIEW: {}, CHECKBOX: {} },
  list: {
    columns: 'getWidgetsColumnHeaders',
    cells: runnableName<WidgetDefinition>('widget_name'),
    lines: ['widget_name', 'description'],
    track: 'WIDGETS_LIST',
  },
  create: { track: 'WIDGETS_CREATE' },
  edit: { track: 'WIDGETS_EDIT', title: ({ widget_name }) => widget_name },
  view: { track: 'WIDGETS_VIEW' },
});
