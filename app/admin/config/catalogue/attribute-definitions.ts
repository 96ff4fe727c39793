import { inject } from '@angular/core';
import {
  attributeDefinition,
  type AttributeDefinition,
  isRangeType,
  needsLookupType,
  showsAttributes,
  takesInput,
} from '../../../../domain/admin/config/attribute-definition.ts';
import { lookupType, type LookupType } from '../../../../domain/admin/config/lookup-type.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { Collections } from '../../../core/rest/collections.ts';
import type { Option } from '../../../framework/controls/option.ts';
import { enterpriseLookups } from '../../../framework/field-groups/field-group.ts';
import { pageCascade, publishedPages } from '../../../framework/field-groups/page-cascade.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { FormDeclaration } from '../../../framework/forms/form-declaration.ts';
import { type Options, shown } from '../../../framework/forms/form-field.ts';
import { requiredAs } from '../../../framework/kinds/form-fields.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { rowActions } from './row-actions.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';

type Context = FormContext<AttributeDefinition>;

const isList = ({ values }: Context) => needsLookupType(values.attribute_type);
const isRange = ({ values }: Context) => isRangeType(values.attribute_type);
const isFieldLevel = ({ values }: Context) => !!values.is_field_level_attribute;
const ofRange = { when: isRange, section: 'ATTRIBUTES.VALUES' };
const ofReference = { when: isFieldLevel, section: 'ATTRIBUTES.APPLIES_TO' };

/** "Shoe size" proposes "SHOE_SIZE". */
const keyFrom = (name: string) => (name.toUpperCase().match(/[\p{L}\p{M}\p{N}]+/gu) ?? []).join('_').slice(0, 40);

const changeAttributeType = (context: Context) => ({
  default_value: '',
  $default_value: null,
  ...(!isList(context) && { attribute_lookup: null }),
  ...(!isRange(context) && { min_value: null, max_value: null, prefix: '', suffix: '' }),
});

const lookupTypes = ({ enterprise }: Context) =>
  inject(Collections)
    .of(lookupType)
    .pick<Option>([['enterprise.enterprise_id', enterprise.enterprise_id]]);

/** A list stores the names of its codes. */
async function defaultCodes(context: Context): Promise<Options> {
  const type = context.values.attribute_lookup?.lookup_type_name;
  const codes = type ? await enterpriseLookups(type)(context) : [];
  return codes.map(({ lookup_name, NAME }) => ({ ID: lookup_name, NAME }));
}

async function fieldValues(context: Context): Promise<Options> {
  const { table, ref_field } = context.values;
  if (!table?.name || !ref_field) return [];
  const [lookups, codesOf] = [inject(RecordLookups), inject(ConfigurationService)];
  const { enterprise_id } = context.enterprise;
  const column = (await lookups.getTableColumns(table.name)).refColumns.find(({ name }) => name === ref_field);
  if (!column) return [];
  return column.lookup_type
    ? codesOf.lookupOptions(column.lookup_type, '', enterprise_id)
    : lookups.getObjectName(column.table, '', '', enterprise_id);
}

const form: FormDeclaration<AttributeDefinition> = {
  body: (context) =>
    isList(context) ? { default_value: context.values.$default_value ?? '' } : { attribute_lookup: '' },
  exit: 'previous',
};
const LAST_CHECKS = [
  'sequence_order',
  'default_value',
  'attribute_description',
  'attribute_lookup',
  'max_value',
  'min_value',
] as const;

export const attributeDefinitions = kind(attributeDefinition, {
  title: 'COMMON_PAGE_TITLES.ATTRIBUTE',
  base: '/admin/attributedefinitions',
  paths: { list: '/admin/attributedefinitions/list', create: '/admin/attributedefinitions/:enterpriseId/create' },
  fields: {
    ...pageCascade<AttributeDefinition>({
      application: '$application',
      page: 'page_name',
      offers: showsAttributes,
      fields: {
        $application: { required: true, fixed: ['edit'], in: ['create', 'edit'] },
        page_name: { clears: ['table', 'ref_field', 'ref_field_value'] },
      },
    }),
    $owner_type: shown<AttributeDefinition>('ATTRIBUTES.OWNER_TYPE', ({ record, enterprise }) =>
      (record?.enterprise ?? enterprise).enterprise_id ? 'COMMON_PAGE_TITLES.ENTERPRISE' : 'ATTRIBUTES.PLATFORM',
    ),
    attribute_display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    // Saved values name their attribute by it.
    attribute_name: { label: 'ATTRIBUTES.ATTRIBUTE_NAME' },
    attribute_group: { label: 'ATTRIBUTES.ATTRIBUTE_GROUP' },
    sequence_order: { label: 'COMMON_FIELDS.DISPLAY_SEQUENCE', checksAtOnce: true },
    attribute_description: { label: 'COMMON_FIELDS.DESCRIPTION', control: 'textarea' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    is_mandatory: { label: 'COMMON_FIELDS.MANDATORY' },
    attribute_type: {
      label: 'ATTRIBUTES.ATTRIBUTE_TYPE',
      section: 'ATTRIBUTES.VALUES',
      options: async (context) => (await enterpriseLookups('ATTRIBUTE_TYPES')(context)).filter(takesInput),
      changed: changeAttributeType,
    },
    attribute_lookup: {
      label: 'COMMON_PAGE_TITLES.LOOKUP_TYPE',
      section: 'ATTRIBUTES.VALUES',
      control: 'search',
      when: isList,
      options: lookupTypes,
      store: (option) => ({
        lookup_type_id: option.ID,
        lookup_type_name: (option as Option & LookupType).lookup_type_name,
      }),
      clears: ['$default_value'],
    },
    // A list's default is one of its codes.
    $default_value: {
      label: 'COMMON_FIELDS.DEFAULT_VALUE',
      section: 'ATTRIBUTES.VALUES',
      in: ['create', 'edit'],
      control: 'search',
      when: isList,
      required: requiredAs(attributeDefinition, 'default_value'),
      options: defaultCodes,
      dependsOn: ['attribute_lookup'],
    },
    default_value: {
      label: 'COMMON_FIELDS.DEFAULT_VALUE',
      section: 'ATTRIBUTES.VALUES',
      when: (context) => context.mode === 'view' || !isList(context),
      view: {
        text: ({ values: { default_value, attribute_lookupcodes } }) =>
          attribute_lookupcodes?.find(({ lookup_name }) => lookup_name === default_value)?.lookup_display_name ??
          default_value ??
          undefined,
      },
    },
    min_value: { label: 'ATTRIBUTES.RANGE_MIN_VALUE', ...ofRange },
    max_value: { label: 'ATTRIBUTES.RANGE_MAX_VALUE', ...ofRange },
    prefix: { label: 'GENERAL_SETTINGS.PREFIX', ...ofRange },
    suffix: { label: 'GENERAL_SETTINGS.SUFFIX', ...ofRange },
    is_field_level_attribute: { label: 'ATTRIBUTES.FIELD_LEVEL_ATTRIBUTE', section: 'ATTRIBUTES.APPLIES_TO' },
    table: {
      label: 'NEW_VARIABLES.TABLE_NAME',
      control: 'select',
      options: ({ values }) =>
        (values.page_name?.underlying_tables ?? []).flatMap(({ name }) => (name ? { ID: name, NAME: name } : [])),
      dependsOn: ['page_name'],
      store: ({ NAME }) => ({ name: NAME }),
      clears: ['ref_field', 'ref_field_value'],
      ...ofReference,
    },
    ref_field: {
      label: 'NEW_VARIABLES.REFERENCE_FIELD',
      control: 'select',
      async options({ values: { table } }) {
        const reply = table?.name ? await inject(RecordLookups).getTableColumns(table.name) : undefined;
        return (reply?.refColumns ?? []).map(({ name }) => ({ ID: name, NAME: name }));
      },
      dependsOn: ['table'],
      clears: ['ref_field_value'],
      ...ofReference,
    },
    ref_field_value: {
      label: 'ATTRIBUTES.FIELD_VALUES',
      control: 'search',
      options: fieldValues,
      dependsOn: ['table', 'ref_field'],
      store: 'id',
      in: ['create', 'edit'],
      ...ofReference,
    },
    $field_value: {
      label: 'ATTRIBUTES.FIELD_VALUES',
      in: ['view'],
      control: 'shown',
      derive: async (context) =>
        (await fieldValues(context)).find(({ ID }) => Number(ID) === Number(context.values.ref_field_value))?.NAME,
      dependsOn: ['ref_field_value'],
      ...ofReference,
    },
  },
  actions: rowActions(),
  list: {
    columns: 'getAttributeDefinitionColumnHeaders',
    track: 'ATTRIBUTEDEFINITION_LIST',
    tiles: true,
    empty: 'ATTRIBUTES.EMPTY',
    // Pages may have attributes of the same name.
    cells: {
      attribute_name: async ({ attribute_name, page_name }) =>
        `${attribute_name} (${(await inject(PublishedPages).nameOf(page_name.page_name)) ?? page_name.page_display_name})`,
    },
    lines: ['attribute_display_name', ['page_name.page_display_name', 'attribute_type', 'is_mandatory']],
  },
  create: {
    ...form,
    track: 'ATTRIBUTEDEFINITION_CREATE',
    order: ['$application', 'page_name', 'attribute_display_name', 'attribute_name', 'attribute_type', ...LAST_CHECKS],
    fields: {
      attribute_name: {
        derive: ({ values }) => keyFrom(values.attribute_display_name ?? ''),
        dependsOn: ['attribute_display_name'],
        locked: false,
      },
    },
  },
  edit: {
    ...form,
    track: 'ATTRIBUTEDEFINITION_EDIT',
    title: ({ attribute_display_name }) => attribute_display_name,
    order: ['attribute_name', ...LAST_CHECKS],
    async start(context) {
      const { page_name, default_value } = context.record!;
      const pages = await publishedPages(context as FormContext);
      const entry = pages.find(({ module }) => module.page_id === page_name.page_id);
      return {
        $application: entry?.application,
        'page_name.underlying_tables': entry?.module.underlying_tables,
        $default_value: default_value,
      };
    },
  },
  view: { track: 'ATTRIBUTEDEFINITION_VIEW' },
});
