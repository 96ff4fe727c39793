import { takesInput } from '../../../domain/admin/config/attribute-definition.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { isBlank } from '../controls/field-control.ts';
import { sameId, type Option } from '../controls/option.ts';

/** One value that a record has for an attribute. */
export interface AttributeValue {
  readonly _id?: number | string;
  readonly attribute_name: string;
  /** A list of one, unless the attribute is a multiple choice. */
  readonly attribute_values: readonly (string | number)[];
  readonly ref_field_value?: unknown;
}
/** Stored values also come with their first value by itself. */
export type StoredAttributeValue = Omit<AttributeValue, 'attribute_values'> & {
  readonly attribute_values?: readonly (string | number)[] | null;
  readonly attribute_value?: string | number | null;
};

/** A definition, and on forms the value that is being edited. */
export interface Attribute {
  readonly attribute_name: string;
  readonly attribute_display_name: string;
  readonly attribute_type: Pick<LookupRef, 'lookup_name'>;
  readonly attribute_lookupcodes?: readonly (string | AttributeCode)[];
  readonly is_mandatory?: boolean;
  readonly default_value?: string | number | readonly (string | number)[] | null;
  readonly min_value?: number | string;
  readonly max_value?: number | string;
  readonly prefix?: string;
  readonly suffix?: string;
  readonly is_field_level_attribute?: boolean;
  readonly ref_field_value?: unknown;
  readonly attribute_values?: readonly (string | number)[];
  readonly attribute_value_id?: number | string;
}
interface AttributeCode {
  readonly lookup_id?: number;
  readonly lookup_name?: string;
  readonly lookup_display_name?: string;
  readonly NAME?: string;
  readonly is_enabled?: boolean;
}

const kindOf = (attribute: Attribute) => attribute.attribute_type?.lookup_name;
export const isRange = (attribute: Attribute) => kindOf(attribute) === 'RANGE_FIELD';
export const isList = (attribute: Attribute) => kindOf(attribute) === 'LIST_FIELD';
export const isMultiple = (attribute: Attribute) => kindOf(attribute) === 'MULTI_SELECT_FIELD';
export const hasInput = (attribute: Attribute) => takesInput(attribute.attribute_type);

/** The values of an entry, whichever way it holds them. */
export const valuesOf = ({ attribute_values, attribute_value }: StoredAttributeValue): readonly (string | number)[] =>
  attribute_values ?? (isBlank(attribute_value) ? [] : [attribute_value!]);

/** What an attribute on a form has: nothing, one value or several. */
export const listOf = ({ default_value }: Attribute): readonly (string | number)[] =>
  [default_value ?? []].flat().filter((value) => value !== '');

/** A list stores the code's name; people read its translation. A code that is no longer offered stays where it is chosen. */
export const choicesOf = (attribute: Attribute, translated = (_id?: number) => ''): Option[] =>
  (attribute.attribute_lookupcodes ?? []).flatMap((code) => {
    if (typeof code === 'string') return { ID: code, NAME: code };
    const name = code.lookup_name ?? code.NAME ?? '';
    const isChosen = [...listOf(attribute), ...(attribute.attribute_values ?? [])].includes(name);
    if (code.is_enabled === false && !isChosen) return [];
    return { ID: name, NAME: translated(code.lookup_id) || (code.lookup_display_name ?? code.NAME ?? name) };
  });

/** Converts a value for its input: a code's name or a number; a mandatory range defaults to its minimum. */
function started(attribute: Attribute): Attribute['default_value'] {
  const value = attribute.default_value;
  const codeOf = (chosen: typeof value) =>
    choicesOf(attribute).find(({ ID, NAME }) => sameId(ID, chosen) || NAME === chosen)?.ID ?? chosen;
  if (isMultiple(attribute))
    return listOf(attribute)
      .map(codeOf)
      .filter((code) => typeof code === 'string');
  if (isList(attribute)) return codeOf(value);
  if (!isRange(attribute)) return value;
  if (!isBlank(value)) return Number(value);
  return attribute.is_mandatory ? Number(attribute.min_value ?? 0) : value;
}
export const startedAttributes = (definitions: readonly Attribute[]): Attribute[] =>
  definitions.map((definition) => ({ ...definition, default_value: started(definition) }));

const belongs = (
  value: StoredAttributeValue,
  { attribute_name, is_field_level_attribute, ref_field_value }: Attribute,
) =>
  value.attribute_name === attribute_name &&
  (!is_field_level_attribute || isBlank(value.ref_field_value) || sameId(value.ref_field_value, ref_field_value));

/** All definitions with what the record has for them; those that it has nothing for start as on a new record. */
export const editedAttributes = (
  definitions: readonly Attribute[],
  stored: readonly StoredAttributeValue[],
): Attribute[] =>
  startedAttributes(
    definitions.map((definition) => {
      const entry = stored.find((value) => belongs(value, definition));
      return entry
        ? {
            ...definition,
            default_value: isMultiple(definition) ? valuesOf(entry) : (valuesOf(entry)[0] ?? ''),
            attribute_value_id: entry._id,
          }
        : definition;
    }),
  );

/** The definitions for which a record has a value to show. */
export const shownAttributes = (
  definitions: readonly Attribute[],
  stored: readonly StoredAttributeValue[],
): Attribute[] =>
  definitions.flatMap((definition) =>
    stored
      .filter(
        (value) => value.attribute_name === definition.attribute_name && valuesOf(value).some((one) => !isBlank(one)),
      )
      .map((value) => ({ ...definition, attribute_values: valuesOf(value) })),
  );

/** The first attribute that must have a value and has none; one that has no input can't be given any. */
export const missingAttribute = (attributes: readonly Attribute[]): Attribute | undefined =>
  attributes.find((attribute) => attribute.is_mandatory && hasInput(attribute) && !listOf(attribute).length);

const tidy = (value: string | number): string | number =>
  typeof value === 'number' ? value : value.trim().replace(/\s{2,}/g, ' ');

/** An emptied attribute is sent with an empty text, so that what was stored goes. */
export const attributeValues = (attributes: readonly Attribute[], withIds: boolean): AttributeValue[] =>
  attributes.filter(hasInput).map((attribute) => {
    const { attribute_name, attribute_value_id, is_field_level_attribute, ref_field_value } = attribute;
    const values = listOf(attribute).map(tidy);
    return {
      attribute_name,
      attribute_values: values.length ? values : [''],
      ...(withIds && attribute_value_id !== undefined && { _id: attribute_value_id }),
      ...(is_field_level_attribute && { ref_field_value }),
    };
  });
