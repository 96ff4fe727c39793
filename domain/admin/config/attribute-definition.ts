import { flag, lookup, number, object, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import type { ApplicationPage } from './module-settings.ts';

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
  min_value?: number;
  max_value?: number;
  prefix?: string;
  suffix?: string;
  is_field_level_attribute: boolean;
  ref_field_value?: number | string;
}

export const attributeDefinition = core<AttributeDefinition>({
  path: 'attributedefinitions',
  display: 'attribute_display_name',
  search: ['attribute_name', 'attribute_display_name'],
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
    min_value: number(),
    max_value: number(),
    prefix: text({ max: 10 }),
    suffix: text({ max: 10 }),
  },
  indexed: ['page_name.page_name', 'attribute_name', 'sequence_order'],
  unique: [['page_name.page_name', 'attribute_name']],
});
