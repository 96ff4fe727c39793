/*
 * Declares the fields, list and forms through which statistic definitions are managed. Each
 * definition joins a query script, the HTML that presents its result and a table of parameters.
 * The script's declared names are what the parameter table offers as names, and a fault in the
 * query shows both in the list's name cell and as a field of its own.
 */
import { statDefinition, type StatDefinition } from '../../../domain/reports/statistics/stat-definition.ts';
import { STAT_NAMES } from '../../../domain/reports/parameters.ts';
import { pageCascade } from '../../framework/field-groups/page-cascade.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { MARKUP_EDITOR } from '../markup-editor.ts';
import { parameterTable } from '../parameters/parameter-table.ts';
import { queryFault, runnableName } from '../parameters/query-fault.ts';
import { queryField } from '../parameters/query-field.ts';

/**
 * The script option of stat_params has to equal the key of the query field, here stats_query, or
 * no declared names are found. Parameters appear on edit and view but not on create. As the table
 * isn't extended, list parameters choose a page as their source and have no where clause or value
 * limit. The page of a definition is fixed once it is being edited.
 */
export const statDefinitions = kind(statDefinition, {
  title: 'COMMON_PAGE_TITLES.STATS_DEFINITIONS',
  recordTitle: 'COMMON_PAGE_TITLES.STAT_DEFINITIONS',
  base: '/admin/statsdefinitions',
  paths: { list: '/admin/statsdefinitions/list' },
  module: 'statsdefinitions',
  fields: {
    ...pageCascade<StatDefinition>({
      application: 'application',
      page: 'page',
      fields: { page: { fixed: ['edit'] } },
    }),
    stat_name: { label: 'STAT_DEFINITIONS.STAT_NAME' },
    seq_number: { label: 'COMMON_FIELDS.SEQUENCE' },
    stat_type: { label: 'STAT_DEFINITIONS.STAT_TYPE', pick: 0 },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    $fault: queryFault,
    stats_query: queryField('STAT_DEFINITIONS.QUERY'),
    stat_html: {
      label: 'STAT_DEFINITIONS.HTML',
      control: 'richtext',
      inputs: MARKUP_EDITOR,
      readsItself: true,
      wide: true,
    },
    $help: {
      label: 'DASHBOARDS.HTML_HELP',
      control: 'shown',
      view: { text: () => 'STAT_DEFINITIONS.HELP' },
      wide: true,
      in: ['create', 'edit'],
    },
    stat_params: {
      ...parameterTable<StatDefinition>({ names: STAT_NAMES, script: 'stats_query', list: 'stat_params' }),
      in: ['edit', 'view'],
    },
  },
  actions: { EDIT: {}, VIEW: {}, CHECKBOX: {} },
  list: {
    columns: 'getStatDefinationsColumnHeaders',
    cells: runnableName<StatDefinition>('stat_name'),
    lines: ['stat_name', ['page.page_display_name', 'stat_type'], 'description'],
    track: 'STAT_DEFINITIONS',
  },
  create: { track: 'WIDGETS_CREATE' },
  edit: { track: 'WIDGETS_CREATE', title: ({ stat_name }) => stat_name },
  view: { track: 'WIDGETS_CREATE' },
});
