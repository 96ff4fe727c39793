/*
 * Holds what the parameter lists of reports, statistics and widgets share. parameterLines builds
 * the field specs of such a list, and parametersFit the rule that ties the list to the names its
 * script declares. Some keys differ between the definitions, so both take a ParameterNames map;
 * given different maps, the rule would look for the enabled flag under a key that the lines don't
 * store.
 */
import { type FieldSpec, flag, lines, lookup, number, object, text } from '../records/fields.ts';
import { valueAt } from '../records/paths.ts';
import type { LookupRef } from '../records/references.ts';
import type { Rule } from '../records/rules.ts';
import { declaredNames } from './query/declared-names.ts';

export type ParameterType = 'INPUT_TEXT' | 'INPUT_NUMBER' | 'INPUT_EMAIL' | 'DATE' | 'LIST';

/** What the parameters of reports, statistics and widgets have in common. */
export interface QueryParameter {
  _id?: number;
  parameter_name: string;
  parameter_display_name: string;
  parameter_type: LookupRef;
  /** Statistics and widgets choose the table by its page. */
  param_data_source_table?: { table_name?: string; page_name?: string; page_display_name?: string };
  param_data_source_column?: string;
  /** Of a list, the chosen value's id; of a date, its day as "2026-03-31". */
  default_value?: string;
  default_value_to_display?: string;
  /**
   * Has to differ within a list, disabled parameters included; nextSequence proposes a free one.
   */
  param_display_sequence: number;
}

/** The fields that each kind of definition calls by a name of its own. */
export interface ParameterNames {
  readonly description: string;
  readonly displayColumn: string;
  readonly enabled: string;
  readonly mandatory: string;
}

export const REPORT_NAMES: ParameterNames = {
  description: 'description',
  displayColumn: 'param_data_source_display_col',
  enabled: 'is_enabled',
  mandatory: 'is_mandatory',
};
/** Of statistics and widgets. */
export const STAT_NAMES: ParameterNames = {
  description: 'parameter_description',
  displayColumn: 'param_data_source_display_column',
  enabled: 'param_enabled',
  mandatory: 'param_mandatory',
};

/**
 * The cast checks nothing: a lookup_name outside ParameterType comes through unchanged, and a
 * missing reference gives undefined.
 */
export const typeOf = (parameter: { readonly parameter_type?: LookupRef | null }) =>
  parameter.parameter_type?.lookup_name as ParameterType | undefined;

const isList = (one: Partial<QueryParameter>) => typeOf(one) === 'LIST';

/**
 * Three fields are required only of a LIST, which needs a table, a column and a display column to
 * offer its choices. `more` is spread last, so a spec in it replaces a shared one of the same key.
 */
export const parameterLines = (names: ParameterNames, more: Readonly<Record<string, FieldSpec>> = {}) =>
  lines({
    fields: {
      parameter_name: text({ required: true, max: 60 }),
      parameter_display_name: text({ required: true, max: 80 }),
      [names.description]: text({ max: 240 }),
      parameter_type: lookup('WIDGET_PARAMETER_TYPES', { required: true }),
      param_data_source_table: object(),
      'param_data_source_table.table_name': text({ max: 80, required: isList }),
      'param_data_source_table.page_name': text({ max: 80 }),
      'param_data_source_table.page_display_name': text({ max: 240 }),
      param_data_source_column: text({ max: 120, required: isList }),
      [names.displayColumn]: text({ max: 120, required: isList }),
      default_value: text({ max: 240, required: (one: object) => Reflect.get(one, names.mandatory) === true }),
      default_value_to_display: text({ max: 240 }),
      param_display_sequence: number({ required: true, min: 0, max: 9999 }),
      [names.enabled]: flag(true),
      [names.mandatory]: flag(true),
      ...more,
    },
    unique: ['parameter_name'],
    max: 50,
  });

/**
 * One above the highest, so gaps stay open: 7 and 2 give 8. The 0 makes an empty or absent list
 * start at 1.
 */
export const nextSequence = (parameters: readonly QueryParameter[] | null | undefined): number =>
  Math.max(0, ...(parameters ?? []).map((one) => Number(one.param_display_sequence))) + 1;

/** The rule of a definition whose script and parameters these fields hold. */
export const parametersFit =
  <T>(script: keyof NoInfer<T> & string, list: keyof NoInfer<T> & string, { enabled }: ParameterNames): Rule<T> =>
  (definition) => {
    const declared = declaredNames(valueAt(definition, script) as string | undefined);
    const all = (valueAt(definition, list) ?? []) as readonly QueryParameter[];
    // A script without a declaration declares no names, so then a single enabled parameter is
    // enough for this fault. The test is for exactly true; a parameter without the flag counts as
    // disabled.
    if (all.some((one) => Reflect.get(one, enabled) === true && !declared.includes(one.parameter_name)))
      return { text: 'COMMON_VALIDATION_MESSAGES.VALID_PARAMETER_DEFINED_IS_MSSING_IN_QUERY', field: list };
    // A set drops repeats, so sequences 1, 1 and 2 leave 2 entries for 3 parameters. Number makes
    // "1" and 1 the same.
    return new Set(all.map((one) => Number(one.param_display_sequence))).size < all.length
      ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_PARAMETER_SEQUENCE_UNIQUENESS', field: list }
      : undefined;
  };
