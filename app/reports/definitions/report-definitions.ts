/*
 * Describes how report definitions are listed, created, edited and viewed, and joins that to the
 * domain's `reportDefinition` through `kind`. Labels and controls are given once under `fields`,
 * and the list and the two orders refer to them by name. The table of parameters is tied to the
 * query by the field names handed to `parameterTable`.
 */
import { REPORT_NAMES } from '../../../domain/reports/parameters.ts';
import { reportDefinition, type ReportDefinition } from '../../../domain/reports/report-definition.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { parameterTable } from '../parameters/parameter-table.ts';
import { queryFault, runnableName } from '../parameters/query-fault.ts';
import { queryField } from '../parameters/query-field.ts';

const BASE = '/admin/reportdefinitions';

/**
 * `report_group` leads the order for creating and is absent from the one for editing. The
 * parameters are limited to editing and viewing.
 */
export const reportDefinitions = kind(reportDefinition, {
  title: 'COMMON_PAGE_TITLES.REPORT_DEFINITIONS',
  recordTitle: 'REPORTS.DEFINITION',
  module: 'reports',
  base: BASE,
  fields: {
    'enterprise.short_name': { ...shown('COMMON_PAGE_TITLES.ENTERPRISE'), in: ['edit', 'view'] },
    report_group: { label: 'REPORTS.REPORT_GROUP', pick: 0 },
    report_name: { label: 'REPORTS.REPORT_NAME' },
    report_code: { label: 'REPORTS.REPORT_CODE' },
    report_status: { label: 'COMMON_FIELDS.STATUS', pick: 0 },
    last_submission_report_path: { label: 'REPORTS.REPORT_PATH' },
    schedulable_flag: { label: 'REPORTS.SCHEDULABLE' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    $fault: queryFault,
    report_query: queryField('REPORTS.QUERY'),
    parameters: {
      ...parameterTable<ReportDefinition>({
        names: REPORT_NAMES,
        script: 'report_query',
        list: 'parameters',
        extended: true,
      }),
      in: ['edit', 'view'],
    },
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getReportsDefinitionColumnHeaders',
    cells: {
      ...runnableName<ReportDefinition>('report_name'),
      // Shows the last part of the path alone: "a/b/sales.txt" becomes "sales.txt", a path without
      // a slash stays whole, and a missing one gives undefined.
      last_submission_report_path: (one) => one.last_submission_report_path?.split('/').at(-1),
    },
    lines: ['report_name', ['report_group', 'report_code'], 'report_status'],
    empty: 'REPORTS.NO_DEFINITIONS',
  },
  create: { order: ['report_group', 'report_name', 'report_code', 'description'] },
  edit: {
    title: ({ report_name }) => report_name,
    order: ['report_name', 'report_code', 'description'],
  },
  view: {},
});
