import type { PageKind } from '../../constants/pages.ts';
import { flag, lookup, number, object, text, json, list } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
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
  /** The codes of that type; the server adds them to replies. */
  attribute_lookupcodes?: (LookupRef & { lookup_display_name: string })[];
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

/** A slider needs two ends, and starts between them. */
export function rangeFault(definition: {
  readonly [field in keyof AttributeDefinition]?: AttributeDefinition[field] | null;
}): string | undefined {
  if (!isRangeType(definition.attribute_type)) return undefined;
  const [min, max] = [definition.min_value, definition.max_value].map((end) => Number.parseFloat(String(end)));
  if (!(min! < max!)) return 'ATTRIBUTES.MAX_NOT_ABOVE_MIN';
  const start = Number(definition.default_value || min);
  return start >= min! && start <= max! ? undefined : 'ATTRIBUTES.DEFAULT_OUT_OF_RANGE';
}

/** Ten characters, the sign included. */
const BOUNDS = { min: -999_999_999, max: 9_999_999_999 };

export const attributeDefinition = core<AttributeDefinition>({
  path: 'attributedefinitions',
  display: 'attribute_display_name',
  search: ['attribute_name', 'attribute_display_name', 'page_name.page_display_name'],
  page: 'ATTRIBUTE_DEFINITIONS',
  fields: {
    page_name: object({ required: true }),
    attribute_type: lookup('ATTRIBUTE_TYPES', { required: true }),
    attribute_name: text({ required: true, max: 40 }),
    attribute_display_name: text({ required: true, max: 40 }),
    attribute_description: text({ max: 400 }),
    attribute_group: lookup('ATTRIBUTE_GROUPS'),
    sequence_order: number({ min: 1 }),
    is_enabled: flag(true),
    is_mandatory: flag(true),
    is_field_level_attribute: flag(false),
    default_value: text({ max: 200 }),
    min_value: number(BOUNDS),
    max_value: number(BOUNDS),
    attribute_lookup: object(),
    table: object(),
    ref_field: text({ max: 160 }),
    ref_field_value: json(),
    prefix: text({ max: 10 }),
    suffix: text({ max: 10 }),
    attribute_lookupcodes: list({ owned: true }),
  },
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
