import { describe, expect, it } from 'vitest';
import {
  attributeValues,
  choicesOf,
  editedAttributes,
  missingAttribute,
  shownAttributes,
  startedAttributes,
  type Attribute,
} from './attribute-values.ts';

const attribute = (name: string, type: string, more: Partial<Attribute> = {}): Attribute => ({
  attribute_name: name,
  attribute_display_name: name.toUpperCase(),
  attribute_type: { lookup_name: type },
  ...more,
});
const colour = attribute('colour', 'LIST_FIELD', {
  attribute_lookupcodes: [{ lookup_name: 'RED', lookup_display_name: 'Red' }],
  default_value: 'Red',
});
const note = attribute('note', 'TEXT_FIELD', { default_value: 'new' });
const level = attribute('level', 'RANGE_FIELD', { min_value: '3', max_value: '9' });
const valuesOf = (attributes: readonly Attribute[]) => attributes.map(({ default_value }) => default_value);

describe('the attributes of a record', () => {
  it('must have their mandatory values, where there is an input for them', () => {
    const must = (type: string, default_value?: string | number) =>
      attribute(`${type}${default_value}`, type, { is_mandatory: true, default_value });
    const missing = (...attributes: Attribute[]) => missingAttribute(attributes)?.attribute_name;
    expect(missing(must('TEXT_FIELD', '  '), must('RANGE_FIELD', 0), must('CHECKBOX'), note)).toBeUndefined();
    expect(missing(must('TEXT_FIELD', 'x'), must('LIST_FIELD', ''), must('TEXT_FIELD'))).toBe('LIST_FIELD');
  });

  it('are saved tidied up, with the ids of the values that are there already', () => {
    const edited = [
      attribute('a', 'TEXT_FIELD', { default_value: '  big   red  box ', attribute_value_id: 5 }),
      attribute('b', 'RANGE_FIELD', { default_value: 7, is_field_level_attribute: true, ref_field_value: 31 }),
      attribute('c', 'TEXT_FIELD', { default_value: '   ' }),
    ];
    expect(attributeValues(edited, true)).toEqual([
      { attribute_name: 'a', attribute_values: ['big red box'], _id: 5 },
      { attribute_name: 'b', attribute_values: [7], ref_field_value: 31 },
      { attribute_name: 'c', attribute_values: [''] },
    ]);
    expect(attributeValues(edited, false)[0]).not.toHaveProperty('_id');
    expect(attributeValues([attribute('old', 'CHECKBOX', { default_value: 'Yes' })], false)).toEqual([]);
  });

  it('can have several values of a multiple choice, one of which may be a default', () => {
    const days = attribute('days', 'MULTI_SELECT_FIELD', {
      attribute_lookupcodes: ['MON', 'TUE', 'WED'],
      is_mandatory: true,
      default_value: 'TUE',
    });
    const stored = [{ _id: 4, attribute_name: 'days', attribute_values: ['MON', 'WED'] }];
    expect(valuesOf(startedAttributes([days]))).toEqual([['TUE']]);
    const edited = editedAttributes([days], stored);
    expect(attributeValues(edited, true)).toEqual(stored.map((one) => ({ ...one })));
    expect(missingAttribute([{ ...days, default_value: [] }])).toBeTruthy();
    expect(attributeValues([{ ...days, default_value: [] }], false)[0]!.attribute_values).toEqual(['']);
  });

  it('keep a choice that is no longer offered, with its name', () => {
    const codes = [{ lookup_name: 'BLUE', lookup_display_name: 'Blue', is_enabled: false }];
    const definition = { ...colour, attribute_lookupcodes: codes };
    const stored = [{ _id: 4, attribute_name: 'colour', attribute_values: ['BLUE'] }];
    const offered = [definition, editedAttributes([definition], stored)[0]!, shownAttributes([definition], stored)[0]!];
    expect(offered.map((one) => choicesOf(one).map(({ NAME }) => NAME))).toEqual([[], ['Blue'], ['Blue']]);
  });

  it('start with their defaults, and a range that must have a value with its least', () => {
    expect(valuesOf(startedAttributes([colour, note, level, { ...level, is_mandatory: true }]))).toEqual([
      'RED',
      'new',
      undefined,
      3,
    ]);
  });

  it('are all on an edit form, each with what is stored, even nothing or zero', () => {
    const stored = [
      { _id: 1, attribute_name: 'note', attribute_values: [''] },
      { _id: 2, attribute_name: 'level', attribute_value: 0 },
      { _id: 3, attribute_name: 'forgotten', attribute_values: ['x'] },
    ];
    const edited = editedAttributes([colour, note, level], stored);
    expect(valuesOf(edited)).toEqual(['RED', '', 0]);
    expect(edited.map(({ attribute_value_id }) => attribute_value_id)).toEqual([undefined, 1, 2]);
    expect(valuesOf(editedAttributes([colour, note, level], []))).toEqual(['RED', 'new', undefined]);
    expect(note.default_value).toBe('new');
  });

  it('tell the values of a field of the record apart', () => {
    const of = (ref_field_value: number) => ({ ...note, is_field_level_attribute: true, ref_field_value });
    const stored = [1, 2].map((id) => ({
      _id: id,
      attribute_name: 'note',
      attribute_values: [`for ${id}`],
      ref_field_value: id,
    }));
    expect(valuesOf(editedAttributes([of(2), of(1)], stored))).toEqual(['for 2', 'for 1']);
  });

  it('are shown only with a value, which may be zero', () => {
    const stored = [
      { attribute_name: 'colour', attribute_values: ['RED'] },
      { attribute_name: 'note', attribute_values: [''] },
      { attribute_name: 'level', attribute_values: [0] },
    ];
    expect(shownAttributes([level, note, colour], stored).map(({ attribute_name }) => attribute_name)).toEqual([
      'level',
      'colour',
    ]);
  });
});
