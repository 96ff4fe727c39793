import { describe, expect, it } from 'vitest';
import type { FormContext } from '../forms/form-context.ts';
import { duplicateIn } from './line-entries.ts';
import { translationLines } from './translations.ts';

const hindi = { language_id: 2, language_name: 'HINDI', language_code: 'hd' };
type Name = Parameters<typeof translationLines>[0];

describe('translation entries', () => {
  it('are stored with the words that lists show', () => {
    const stored = (name: Name, entry: object) =>
      translationLines(name).becomes!({ language: hindi, is_enabled: true, ...entry });
    expect(stored('lookupcodes', { lookup_display_name: 'Naam', description: 'x', _id: 4 })).toEqual({
      _id: 4,
      language: hindi,
      language_name_value: 'हिन्दी',
      lookup_display_name: 'Naam',
      description: 'x',
      is_enabled: true,
      is_enabled_value: 'Yes',
    });
    expect(stored('languagetranslations', { label_key_display_name: 'Naam', is_enabled: false })).toEqual({
      language: hindi,
      language_name_value: 'हिन्दी',
      label_key_display_name: 'Naam',
      is_enabled: false,
      enabled: 'No',
      language_code: 'hd',
    });
    expect(stored('applicationmanager', { page_display_name: 'Naam' })).toMatchObject({
      page_display_name: 'Naam',
      page_value_display_name: 'Naam',
    });
  });

  it('show who changed them last and when, except on new records', () => {
    const columnsIn = (name: Name, mode: string) => {
      const { columns } = translationLines(name);
      return (columns as (context: FormContext) => string[])({ mode } as FormContext).length;
    };
    expect([
      columnsIn('usertypes', 'edit'),
      columnsIn('usertypes', 'create'),
      columnsIn('languagetranslations', 'edit'),
    ]).toEqual([5, 3, 3]);
  });

  it('are one for each language', () => {
    const there = [
      { language: hindi, is_enabled: true },
      { language: { ...hindi, language_id: 3 }, is_enabled: true },
    ];
    const fault = (name: Name, action: 'ADD' | 'EDIT', place: number) =>
      duplicateIn(
        translationLines(name),
        there,
        { language: { ...hindi, language_id: '2' as never }, is_enabled: true },
        action,
        place,
      );
    expect(fault('lookupcodes', 'ADD', -1)).toBe('COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS');
    expect(fault('languagetranslations', 'ADD', -1)).toBe('COMMON_STATUS_CODES.409');
    expect(fault('applicationmanager', 'EDIT', 0)).toBeUndefined();
    expect(fault('applicationmanager', 'EDIT', 1)).toBe('COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS');
  });
});
