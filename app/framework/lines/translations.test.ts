import { describe, expect, it } from 'vitest';
import type { LanguageTranslationEntry } from '../../../domain/records/references.ts';
import { duplicateIn } from './line-entries.ts';
import { translationKinds, translationLines, type TranslationTexts } from './translations.ts';

const names: Record<string, string> = { HINDI: 'हिन्दी' };
const texts: TranslationTexts = {
  languageName: (language) => names[language] ?? '',
  languages: async () => [],
  date: (instant) => instant.slice(0, 10),
};
const hindi = { language_id: 2, language_name: 'HINDI', language_code: 'hd' };
const lines = (kind: keyof typeof translationKinds, isNew = false) =>
  translationLines(translationKinds[kind], texts, isNew);

describe('translation entries', () => {
  it('are built from their dialog, with the words that tables show', () => {
    expect(
      lines('lookupcodes').entry!({
        language: hindi,
        lookup_display_name: 'Naam',
        description: 'x',
        is_enabled: true,
        _id: 4,
      }),
    ).toEqual({
      _id: 4,
      language: hindi,
      language_name_value: 'हिन्दी',
      lookup_display_name: 'Naam',
      description: 'x',
      is_enabled: true,
      is_enabled_value: 'Yes',
    });
    expect(lines('languagetranslations').entry!({ language: hindi, label_key_display_name: 'Naam' })).toEqual({
      language: hindi,
      language_name_value: 'हिन्दी',
      label_key_display_name: 'Naam',
      is_enabled: false,
      enabled: 'No',
      language_code: 'hd',
    });
    expect(
      lines('applicationmanager').entry!({ language: hindi, page_display_name: 'Naam', is_enabled: true }),
    ).toMatchObject({
      page_display_name: 'Naam',
      page_value_display_name: 'Naam',
    });
  });

  it('show who changed them last and when, except on new records', () => {
    const entry = {
      language: hindi,
      is_enabled: false,
      updatedAt: '2026-01-05T10:00:00Z',
      updated_by: { l_name: 'Rao', f_name: 'Asha' },
    };
    expect(lines('usertypes').row!(entry as LanguageTranslationEntry)).toEqual({
      language_name_value: 'हिन्दी',
      is_enabled_value: false,
      updatedAt: '2026-01-05',
      updated_by_value: 'Rao, Asha',
    });
    const unknown = { language: { ...hindi, language_name: 'LATIN' }, is_enabled: true };
    expect(lines('usertypes').row!(unknown)).toMatchObject({
      language_name_value: 'LATIN',
      updatedAt: '',
      updated_by_value: '',
    });
    expect(
      [lines('usertypes'), lines('usertypes', true), lines('languagetranslations')].map(
        ({ columns }) => columns.length,
      ),
    ).toEqual([5, 3, 3]);
  });

  it('are one for each language', () => {
    const there = [
      { language: hindi, is_enabled: true },
      { language: { ...hindi, language_id: 3 }, is_enabled: true },
    ];
    const fault = (kind: keyof typeof translationKinds, action: 'ADD' | 'EDIT', place: number) =>
      duplicateIn(
        lines(kind),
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

  it('ask for what they need: a new one for its language and text, a changed one often for nothing', () => {
    const asked = (kind: keyof typeof translationKinds) =>
      (['ADD', 'EDIT'] as const).map((action) => lines(kind).order!(action));
    expect(asked('lookuptypes')).toEqual([['language', 'lookup_type_display_name'], []]);
    expect(asked('languagetranslations')[1]).toEqual(['label_key_display_name']);
    expect(asked('applicationmanager')[1]).toEqual(['language', 'page_display_name']);
  });
});
