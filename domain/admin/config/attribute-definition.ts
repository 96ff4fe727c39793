import type { PageKind } from '../../constants/pages.ts';
import { flag, list, lookup, number, object, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { type Condition, type Fault, NOT_VALID } from '../../records/rules.ts';
import type { ApplicationPage } from './module-settings.ts';

/** The pages whose records show attributes. */
export const ATTRIBUTE_PAGES = [
  'BRANCHES',
  'CLIENT',
  'CRM_ACCOUNTS',
  'DONATE_PROJECTS',
  'ENTERPRISES',
  'EVENTS',
  'FACILITIES',
  'FACILITY_TYPES',
  'GROUP',
  'SPONSORS',
  'STAR',
  'STAR_PROFILES',
  'TEACHERS',
  'TOURNAMENTS',
  'TOURNAMENT_EVENTS',
  'TOURNAMENT_EVENT_PARTICIPANTS',
  'USERS',
] as const satisfies readonly PageKind[];
export type AttributePage = (typeof ATTRIBUTE_PAGES)[number];

export const showsAttributes = (pageName: string): boolean => ATTRIBUTE_PAGES.some((name) => name === pageName);

/** A field that an enterprise adds to the records of a page. */
export interface AttributeDefinition extends TenantRecord {
  page_name: ApplicationPage;
  attribute_type: LookupRef;
  attribute_name: string;
  attribute_display_name: string;
  attribute_description?: string;
  attribute_group?: LookupRef;
  sequence_order: number;
  is_mandatory: boolean;
  default_value?: string;
  /** Where the choices of a list come from. */
  attribute_lookup?: { lookup_type_id?: number; lookup_type_name: string };
  /** The codes of that type, also those that are no longer offered; the server adds them to replies. */
  attribute_lookupcodes?: (LookupRef & { lookup_display_name: string; is_enabled: boolean })[];
  min_value?: number;
  max_value?: number;
  prefix?: string;
  suffix?: string;
  is_field_level_attribute: boolean;
  /** A field-level attribute is only for the records whose `ref_field` in this table names `ref_field_value`. */
  table?: { name: string };
  ref_field?: string;
  ref_field_value?: number | string;
}

type Type = Pick<LookupRef, 'lookup_name'> | null | undefined;
/** Whether forms have a control for the type. */
export const takesInput = (type: Type): boolean =>
  ['TEXT_FIELD', 'LIST_FIELD', 'MULTI_SELECT_FIELD', 'RANGE_FIELD'].includes(type?.lookup_name ?? '');
export const needsLookupType = (type: Type): boolean =>
  ['LIST_FIELD', 'MULTI_SELECT_FIELD'].includes(type?.lookup_name ?? '');
export const isRangeType = (type: Type): boolean => type?.lookup_name === 'RANGE_FIELD';

const isList = ({ attribute_type }: Partial<AttributeDefinition>) => needsLookupType(attribute_type);
const isRange = ({ attribute_type }: Partial<AttributeDefinition>) => isRangeType(attribute_type);
const isFieldLevel = ({ is_field_level_attribute }: Partial<AttributeDefinition>) => !!is_field_level_attribute;
/** A definition that is mandatory without a default already can be saved as it is. */
const needsDefault: Condition<AttributeDefinition> = ({ is_mandatory }, { before }) =>
  !!is_mandatory && !(before?.is_mandatory && !before.default_value);

/** A slider needs two ends, and starts between them. */
function rangeFault(definition: Partial<AttributeDefinition>): Fault<'max_value' | 'default_value'> | undefined {
  const { min_value: min, max_value: max, default_value } = definition;
  if (!isRange(definition) || min === undefined || max === undefined) return undefined;
  if (min >= max) return { text: 'ATTRIBUTES.MAX_NOT_ABOVE_MIN', field: 'max_value' };
  const start = Number(default_value || min);
  return start >= min && start <= max ? undefined : { text: 'ATTRIBUTES.DEFAULT_OUT_OF_RANGE', field: 'default_value' };
}

/** Ten characters, the sign included. */
const BOUNDS = { min: -999_999_999, max: 9_999_999_999 };

export const attributeDefinition = core<AttributeDefinition>({
  path: 'attributedefinitions',
  display: 'attribute_display_name',
  search: ['attribute_name', 'attribute_display_name', 'page_name.page_display_name'],
  page: 'ATTRIBUTE_DEFINITIONS',
  fields: {
    // Saved values are found by the page and the name.
    page_name: object({ required: true, fixed: 'kept' }),
    attribute_type: lookup('ATTRIBUTE_TYPES', { required: true }),
    attribute_name: text({ required: true, fixed: 'kept', max: 40 }),
    attribute_display_name: text({ required: true, max: 40 }),
    attribute_description: text({ max: 400 }),
    attribute_group: lookup('ATTRIBUTE_GROUPS'),
    sequence_order: number({ required: true }),
    is_enabled: flag(true),
    is_mandatory: flag(true),
    is_field_level_attribute: flag(false),
    default_value: text({ max: 200, required: needsDefault }),
    min_value: number({ ...BOUNDS, required: isRange }),
    max_value: number({ ...BOUNDS, required: isRange }),
    attribute_lookup: object({ required: isList }),
    'attribute_lookup.lookup_type_name': text({ required: isList }),
    'attribute_lookup.lookup_type_id': number({ owned: true }),
    table: object({ required: isFieldLevel }),
    ref_field: text({ max: 160, required: isFieldLevel }),
    ref_field_value: number({ min: 1, required: isFieldLevel }),
    prefix: text({ max: 10, spaced: true }),
    suffix: text({ max: 10, spaced: true }),
    attribute_lookupcodes: list({ owned: true }),
  },
  rules: [
    // The page stays as it is.
    ({ page_name }, { before }) =>
      !before && page_name && !showsAttributes(page_name.page_name)
        ? { text: NOT_VALID, field: 'page_name' }
        : undefined,
    ({ attribute_type }) =>
      attribute_type && !takesInput(attribute_type) ? { text: NOT_VALID, field: 'attribute_type' } : undefined,
    ({ sequence_order }) =>
      sequence_order !== undefined && sequence_order <= 0
        ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_DISP_SEQ_CANNOT_BE_ZERO', field: 'sequence_order' }
        : undefined,
    rangeFault,
  ],
  indexed: ['page_name.page_name', 'attribute_name', 'sequence_order'],
  unique: [['page_name.page_name', 'attribute_name']],
  tiles: {
    TOTAL_ATTRIBUTES: {},
    TOTAL_ATTRIBUTES_ENABLED: { is_enabled: true },
    TOTAL_ATTRIBUTES_DISABLED: { is_enabled: false },
    TOTAL_ATTRIBUTES_MANDATORY: { is_mandatory: true },
    TOTAL_ATTRIBUTES_NONMANDATORY: { is_mandatory: false },
  },
});
