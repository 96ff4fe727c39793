/*
 * Builds the editable table of parameters that belongs to a query definition, including the fields
 * that describe where a list parameter gets its values. Control state for default values lives in
 * helper fields named "$" plus the type, such as $DATE, while default_value and
 * default_value_to_display hold what is stored. A change in a helper field writes both stored
 * fields, and reopening a line fills the helper from them. Choices run from type to source, then
 * column, then default, and a change further up clears what hangs on it.
 */
import { inject } from '@angular/core';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import {
  nextSequence,
  typeOf,
  type ParameterNames,
  type ParameterType,
  type QueryParameter,
} from '../../../domain/reports/parameters.ts';
import { declaredNames } from '../../../domain/reports/query/declared-names.ts';
import { isLookupTable, LOOKUP_DISPLAY_COLUMN } from '../../../domain/reports/query/lookup-tables.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { shown, type Values } from '../../framework/forms/form-field.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { namedOption, ParameterSources } from './parameter-sources.ts';
import { controlValue, storedValue, VALUE_CONTROLS, valueText, withChosen } from './value-fields.ts';

export interface ParameterTable {
  /**
   * The names under which this kind of definition keeps its display column, description, enabled
   * and mandatory fields.
   */
  readonly names: ParameterNames;
  /** The definition's fields that hold the script and the parameters. */
  readonly script: string;
  /**
   * Also the path where the existing lines are looked up to number a new one.
   */
  readonly list: string;
  readonly label?: string;
  /** With a where clause, a value limit and the date increment, as a report's parameters have. Their
   * source is a table; that of the others is a page. */
  readonly extended?: boolean;
}

const TABLE = 'param_data_source_table.table_name';
const PAGE = 'param_data_source_table.page_name';
const PAGE_SHOWN = 'param_data_source_table.page_display_name';
const COLUMN = 'param_data_source_column';
const WHERE = 'param_data_source_conditions';
const DEFAULT = 'COMMON_FIELDS.DEFAULT_VALUE';
/**
 * Counts 365 days, so across a leap day it lands one calendar day later: from 31 December 2024 it
 * gives 1 January 2024.
 */
const YEAR_MS = 365 * 86_400_000;
/**
 * Taken from the control table, so a type added there gets its default field and its clearing here
 * as well.
 */
const TYPES = Object.keys(VALUE_CONTROLS) as ParameterType[];
/**
 * Everything that holds a default, stored or in a control. These are cleared together, or a value
 * of the former type or source would remain.
 */
const DEFAULTS = ['default_value', 'default_value_to_display', ...TYPES.map((type) => `$${type}`)];

const textAt = (holder: unknown, path: string) => (valueAt(holder, path) ?? '') as string;
const isList = ({ values }: FormContext) => typeOf(values) === 'LIST';
/**
 * Calls inject() when it runs, so it has to be called within an injection context.
 */
const columns = ({ values, enterprise }: FormContext) =>
  inject(ParameterSources).columns(textAt(values, TABLE), enterprise.enterprise_id);
const defaultOf = (line: Values) =>
  valueText(line, textAt(line, 'default_value'), textAt(line, 'default_value_to_display'));

/**
 * An empty value gives an empty display text too, even if a name is passed. Otherwise the name is
 * shown, or the stored text where there is none: a date picked as 2024-05-01T00:00:00.000Z is
 * stored and displayed as 2024-05-01.
 */
function defaultValue(type: ParameterType, value: unknown, name?: string) {
  const default_value = storedValue(type, value);
  return { default_value, default_value_to_display: default_value && (name ?? default_value) };
}

/** One control per type; the one that is shown writes the default value. */
function defaultFields({ mandatory, displayColumn }: ParameterNames): Record<string, KindField> {
  // Searches the values of the source chosen on this line. It serves both the typed search and,
  // with an empty search, the first options.
  const find = (search: string, { values, enterprise }: FormContext) =>
    inject(ParameterSources).values(
      {
        tablename: textAt(values, TABLE),
        column: textAt(values, COLUMN),
        displaycolumn: textAt(values, displayColumn),
      },
      enterprise.enterprise_id,
      search,
    );
  const ofList: Partial<KindField> = {
    dependsOn: [TABLE, COLUMN, displayColumn],
    find,
    // The stored default may lie outside the values that were read. If "7" named "Oslo" is missing
    // from them, it is put in front so that the control can still show it.
    options: async (context) =>
      withChosen(
        await find('', context),
        textAt(context.values, 'default_value'),
        textAt(context.values, 'default_value_to_display'),
      ),
  };
  const field = (type: ParameterType): KindField => ({
    ...VALUE_CONTROLS[type],
    ...(type === 'LIST' && ofList),
    label: DEFAULT,
    in: ['create', 'edit'],
    // Types exclude one another, so at most one of these fields is shown on a line, though all
    // share the same label.
    when: ({ values }) => typeOf(values) === type,
    required: ({ values }) => values[mandatory] === true,
    // Only a list has a name apart from its value, so the other types pass undefined and fall back
    // on the stored text.
    changed: ({ values, chosen }) =>
      defaultValue(type, values[`$${type}`], type === 'LIST' ? chosen('$LIST')?.NAME : undefined),
  });
  return Object.fromEntries(TYPES.map((type) => [`$${type}`, field(type)]));
}

function sourceFields({ displayColumn }: ParameterNames, source: string): Record<string, KindField> {
  const common = { control: 'search', when: isList } as const;
  // A lookup table has one fixed display column. For other tables null removes the earlier choice,
  // which belonged to another table.
  const shownBy = (table: string) => ({ [displayColumn]: isLookupTable(table) ? LOOKUP_DISPLAY_COLUMN : null });
  const byTable: Partial<KindField> = {
    options: () => inject(ParameterSources).tables(),
    changed: ({ values }) => shownBy(textAt(values, TABLE)),
  };
  const byPage: Partial<KindField> = {
    required: true,
    options: ({ enterprise }) => inject(ParameterSources).pages(enterprise.enterprise_id),
    view: { text: ({ values }) => textAt(values, PAGE_SHOWN) },
    // The person picks a page, but columns and values are read by table, so the page's table is
    // written along with its display name.
    changed: ({ chosen }) => {
      const table = textAt(chosen(PAGE), 'table');
      return { [TABLE]: table, [PAGE_SHOWN]: textAt(chosen(PAGE), 'NAME'), ...shownBy(table) };
    },
  };
  return {
    [source]: {
      ...common,
      ...(source === PAGE ? byPage : byTable),
      label: 'REPORTS.SOURCE_TABLE',
      clears: [COLUMN, ...DEFAULTS],
    },
    [COLUMN]: { ...common, label: 'REPORTS.SOURCE_COLUMN', options: columns, dependsOn: [TABLE], clears: DEFAULTS },
    [displayColumn]: {
      ...common,
      label: 'REPORTS.SOURCE_DISPLAY_COLUMN',
      // A lookup table offers just the column that was already set for it, and the field is locked
      // as well.
      options: (context) =>
        isLookupTable(textAt(context.values, TABLE)) ? [namedOption(LOOKUP_DISPLAY_COLUMN)] : columns(context),
      dependsOn: [TABLE],
      locked: ({ values }) => isLookupTable(textAt(values, TABLE)),
    },
  };
}

/** The parameters of a report, a statistic or a widget: the entry of its kind's `fields`. */
export function parameterTable<T>({ names, script, list, label = 'REPORTS.PARAMETERS', extended }: ParameterTable) {
  // A day at midnight in the form the date control holds, such as 2024-05-01T00:00:00.000Z.
  const yearAgo = () => `${dayIn(new Date(Date.now() - YEAR_MS))}T00:00:00.000Z`;
  const source = extended ? TABLE : PAGE;
  const fields: Record<string, KindField> = {
    parameter_name: {
      label: 'REPORTS.PARAMETER_NAME',
      control: 'select',
      // A disabled parameter may have a name that is no longer declared.
      options: ({ parent, record }) =>
        [...new Set([...declaredNames(textAt(parent, script)), textAt(record, 'parameter_name')])]
          .filter(Boolean)
          .map(namedOption),
    },
    parameter_display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    parameter_type: {
      label: 'COMMON_FIELDS.TYPE',
      clears: [TABLE, PAGE, PAGE_SHOWN, COLUMN, names.displayColumn, WHERE, ...DEFAULTS],
      // Changing the type to a date on a mandatory line proposes the day a year ago. The control
      // and the stored fields are both set, since either alone would leave them in disagreement.
      // The increment flag is reset on every change of type.
      changed: ({ values }) => ({
        ...(extended && { auto_increment_date_param: false }),
        ...(typeOf(values) === 'DATE' &&
          values[names.mandatory] === true && { $DATE: yearAgo(), ...defaultValue('DATE', yearAgo()) }),
      }),
    },
    param_display_sequence: { label: 'COMMON_FIELDS.SEQUENCE' },
    ...sourceFields(names, source),
    ...(extended && { [WHERE]: { label: 'REPORTS.WHERE_CLAUSE', control: 'textarea', when: isList, wide: true } }),
    ...defaultFields(names),
    default_value_to_display: { ...shown(DEFAULT, ({ values }) => defaultOf(values)), in: ['view'] },
    ...(extended && { value_restrict: { label: 'REPORTS.VALUE_LIMIT' } }),
    [names.description]: { label: 'COMMON_FIELDS.DESCRIPTION', wide: true },
    [names.enabled]: { label: 'COMMON_FIELDS.ENABLED' },
    [names.mandatory]: { label: 'COMMON_FIELDS.MANDATORY' },
    ...(extended && { auto_increment_date_param: { label: 'REPORTS.INCREMENT_DATE' } }),
  };
  return lineTable<Values, T>({
    label,
    name: 'REPORTS.PARAMETER',
    fields,
    columns: [
      'param_display_sequence',
      'parameter_name',
      'parameter_display_name',
      names.description,
      'parameter_type',
      source,
      COLUMN,
      names.displayColumn,
      'default_value_to_display',
      ...(extended ? ['value_restrict'] : []),
      names.mandatory,
      names.enabled,
    ],
    phone: extended
      ? ['parameter_display_name', 'parameter_name', 'parameter_type', 'default_value_to_display']
      : ['parameter_name', 'parameter_type', names.mandatory, names.enabled],
    // A new line takes its number from the lines already in the definition.
    start: ({ values }) => ({ param_display_sequence: nextSequence(valueAt(values, list) as QueryParameter[]) }),
    // Stored lines are turned back into control values: a DATE default of 2024-05-01 fills $DATE
    // with 2024-05-01T00:00:00.000Z, and a number's text becomes a number.
    reopened: (line) => ({ [`$${typeOf(line)}`]: controlValue(typeOf(line), textAt(line, 'default_value')) }),
  });
}
