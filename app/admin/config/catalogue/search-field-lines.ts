/*
 * Declares the lines that describe the fields of a page's advanced search. A line names a table, a
 * column of it and a field type, and from these the code proposes where the options come from. A
 * change to column, type or address returns the other values that must follow, so that address,
 * reference mark and dependency stay consistent. The choices for tables and parent fields are read
 * from the module that holds the lines.
 */
import { inject } from '@angular/core';
import {
  type AdvancedSearchConfig,
  hasOptions,
  lookupSource,
  type ModuleSettings,
  pickListSource,
} from '../../../../domain/admin/config/module-settings.ts';
import type { ReferenceColumn } from '../../../../domain/records/table-columns.ts';
import { PublishedFiles } from '../../../core/configuration/published-files.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import type { Option } from '../../../framework/controls/option.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { Options } from '../../../framework/forms/form-field.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';

type Context = FormContext<AdvancedSearchConfig>;

const DIALOG = { dialog: 'advancedSearchConfigurationsModal' };
/**
 * Spread wherever a dependency no longer applies, so that the flag and its value are reset
 * together.
 */
const NO_DEPENDENCY = { is_dependency: false, dependency_value: '' };

const named = (name: string): Option => ({ ID: name, NAME: name });
const pageOf = ({ parent }: Context) => parent as ModuleSettings;
const isType = ({ values }: Context, name: string) => values.field_type?.lookup_name === name;

/** The table's columns, those of its lines as plain paths. */
async function getFields({ values: { table_name } }: Context): Promise<Options> {
  if (!table_name) return [];
  // The injected service is fetched before the await, as inject no longer works after it.
  const { columns, refColumns } = await inject(RecordLookups).getTableColumns(table_name);
  const references = new Map(refColumns.map((column) => [column.name, column]));
  // A column found in both lists is offered once. The name lines.$.unit becomes lines.unit, while
  // the reference is still looked up under the original name.
  return [...new Set([...columns, ...references.keys()])].map((name) => ({
    ...named(name.replaceAll('.$.', '.')),
    reference: references.get(name),
  }));
}

const referenceOf = ({ chosen }: Context) => chosen<{ reference?: ReferenceColumn }>('field')?.reference;

/** A list over a reference column starts with that column's options, so that nobody has to know their address. */
function proposedSource(context: Context) {
  // Undefined means there is nothing to propose, and the callers then keep or work out the values
  // themselves.
  const reference = referenceOf(context);
  if (!reference || !hasOptions(context.values.field_type)) return undefined;
  return reference.lookup_type
    ? lookupSource(reference.lookup_type)
    : { ...pickListSource(reference.table), is_reference_field: false, ...NO_DEPENDENCY };
}

/** A reference column whose options come from a published file can take one of the file's lists. */
function markReference(context: Context, isKnownReference = false) {
  // A known reference keeps its mark even if the chosen column brings no reference along. Without
  // a .json address the mark goes, and the dependency with it.
  return (isKnownReference || referenceOf(context)) && context.values.url?.includes('.json')
    ? { is_reference_field: true }
    : { is_reference_field: false, ...NO_DEPENDENCY };
}

async function getDependencyValueJSONData({ values, enterprise }: Context): Promise<Options> {
  const url = values.url ?? '';
  if (!values.is_dependency || !url.includes('assets') || !url.includes('.json')) return [];
  // The address is cut after its last slash. For enterprise 12,
  // assets/${enterpriseId}/lists/units.json gives the folder assets/12/lists/ and the file
  // units.json. The placeholder is literal text in the stored address, not a template.
  const end = url.lastIndexOf('/') + 1;
  const folder = url.slice(0, end).replace('${enterpriseId}', String(enterprise.enterprise_id));
  const content = await inject(PublishedFiles).getDynamicJsonByPath<Options | object>(folder, url.slice(end));
  // A file holding an array supplies the options as they are; for an object, its keys become the
  // options.
  return Array.isArray(content) ? content : Object.keys(content).map(named);
}

const getParentFieldList = (context: Context): Options =>
  pageOf(context)
    .advanced_search_configurations.map(({ field }) => field)
    .filter((field) => field !== context.values.field)
    .map(named);

/** The fields of a page's advanced search dialog. */
export const searchFieldLines = lineTable<AdvancedSearchConfig, ModuleSettings>({
  label: 'MODULES.SEARCH_FIELDS',
  name: 'MODULES.SEARCH_FIELD',
  folded: true,
  ids: { ADD: DIALOG, EDIT: DIALOG, DELETE: DIALOG, VIEW: DIALOG },
  columns: ['table_name', 'field', 'label', 'field_type', 'enable_field_search', 'url', 'is_enabled'],
  // Sequences 1, 2 and 5 give 6. The 0 makes the first line start at 1, since Math.max of nothing
  // is -Infinity.
  start: ({ values }) => ({
    display_sequence: Math.max(0, ...values.advanced_search_configurations!.map((one) => one.display_sequence)) + 1,
  }),
  fields: {
    table_name: {
      label: 'NEW_VARIABLES.TABLE_NAME',
      control: 'select',
      // Tables without a name are dropped, as the name serves as the option's id.
      options: (context) =>
        (pageOf(context).module.underlying_tables ?? []).flatMap(({ name }) => (name ? named(name) : [])),
      pick: 0,
      clears: ['field'],
    },
    field: {
      label: 'GENERAL_SETTINGS.FIELD',
      control: 'search',
      options: getFields,
      dependsOn: ['table_name'],
      // A proposal replaces the current source; without one, only the reference mark is worked out
      // again.
      changed: (context) => proposedSource(context) ?? markReference(context),
    },
    label: { label: 'ENTERPRISES.LABEL' },
    display_sequence: { label: 'COMMON_FIELDS.DISPLAY_SEQUENCE' },
    field_type: {
      label: 'GENERAL_SETTINGS.FIELD_TYPE',
      control: 'search',
      // Resets what the new type cannot use. A source is proposed only while the address is empty,
      // so one already entered survives a change between types with options. The last spread must
      // stay last, because it clears the address for types without options.
      changed: (context) => ({
        ...(!isType(context, 'DATE') && { is_time: false }),
        ...(!isType(context, 'LIST_FIELD') && { enable_field_search: false }),
        ...(!context.values.url && proposedSource(context)),
        ...(!hasOptions(context.values.field_type) && {
          url: '',
          parent_field: '',
          is_reference_field: false,
          ...NO_DEPENDENCY,
        }),
      }),
    },
    url: {
      label: 'DIGITAL_ASSETS.ASSET_URL',
      locked: ({ values }) => !hasOptions(values.field_type),
      // Passes the present mark on, so editing the address of a marked line keeps it as long as
      // the address contains .json.
      changed: (context) => markReference(context, !!context.values.is_reference_field),
    },
    enable_field_search: {
      label: 'NEW_VARIABLES.FIELD_SEARCH_ENABLED',
      locked: (context) => !isType(context, 'LIST_FIELD'),
    },
    is_time: { label: 'MODULES.WITH_TIME', locked: (context) => !isType(context, 'DATE') },
    is_dependency: {
      label: 'MODULES.DEPENDENCY',
      // Stays visible while ticked, even after the reference mark has gone, so that it can still
      // be unticked.
      when: ({ values }) => !!(values.is_reference_field || values.is_dependency),
      clears: ['dependency_value'],
    },
    dependency_value: {
      label: 'NEW_VARIABLES.DEPENDENCY_VALUE',
      control: 'search',
      when: ({ values }) => !!values.is_dependency,
      options: getDependencyValueJSONData,
      dependsOn: ['is_dependency', 'url'],
      store: ({ ID }) => String(ID),
    },
    parent_field: {
      label: 'NEW_VARIABLES.PARENT_FIELD',
      control: 'search',
      when: ({ values }) => hasOptions(values.field_type),
      options: getParentFieldList,
      dependsOn: ['field'],
    },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
});
