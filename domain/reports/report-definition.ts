/*
 * Describes a report as a tenant record: its group, names, optional script and the parameter lines
 * that the script takes. The core is given the limits of each field and one rule, which looks at
 * the script and the parameters together. Submissions extend the same parameter lines with values.
 * For the form, askedParameters keeps the enabled lines and sorts them by their display sequence;
 * filtering makes a new array first, so the sort leaves the order inside the record alone.
 */
import { flag, lookup, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';
import { parameterLines, parametersFit, REPORT_NAMES, type QueryParameter } from './parameters.ts';
import type { WithQuery } from './query/query-fault.ts';
import { LONGEST_SCRIPT } from './query/parse-query.ts';

export interface ReportParameter extends QueryParameter {
  description?: string;
  param_data_source_display_col?: string;
  /** A `match` that narrows the values of a list. */
  param_data_source_conditions?: string;
  /** A hint for who fills it in; it is not enforced. */
  value_restrict?: string;
  /**
   * When this is off the line stays in the record, but askedParameters leaves it out.
   */
  is_enabled: boolean;
  is_mandatory: boolean;
  /** A schedule that increments dates moves this one on. */
  auto_increment_date_param?: boolean;
}

export interface ReportDefinition extends TenantRecord, WithQuery {
  report_group: LookupRef;
  report_name: string;
  report_code: string;
  description: string;
  report_status?: LookupRef;
  last_submission_report_path?: string;
  /**
   * A definition may be saved without a script, while the type of a submission demands one of its
   * own.
   */
  report_query?: string;
  schedulable_flag: boolean;
  /**
   * Missing counts as none: askedParameters then gives an empty list.
   */
  parameters?: ReportParameter[];
}

export const reportDefinition = core<ReportDefinition>({
  path: 'reportdefinitions',
  display: 'report_name',
  search: ['report_name', 'report_code', 'description'],
  page: 'REPORT_DEFINITIONS',
  fields: {
    report_group: lookup('APPLICATION_NAMES', { required: true, fixed: true }),
    report_name: text({ required: true, max: 80 }),
    report_code: text({ required: true, max: 40 }),
    description: text({ required: true, max: 1000 }),
    report_status: lookup('REPORT_STATUSES'),
    last_submission_report_path: text({ max: 300 }),
    report_query: text({ max: LONGEST_SCRIPT }),
    schedulable_flag: flag(false),
    parameters: parameterLines(REPORT_NAMES, {
      param_data_source_conditions: text({ max: 240 }),
      value_restrict: text({ max: 80 }),
      auto_increment_date_param: flag(false),
    }),
  },
  rules: [parametersFit('report_query', 'parameters', REPORT_NAMES)],
  indexed: ['report_name'],
});

/** What a submission asks for, in the order of its form. */
export const askedParameters = ({ parameters = [] }: Pick<ReportDefinition, 'parameters'>): ReportParameter[] =>
  parameters.filter((one) => one.is_enabled).sort((a, b) => a.param_display_sequence - b.param_display_sequence);
