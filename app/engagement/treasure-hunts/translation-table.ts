import type { ClueTranslation } from '../../../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import type { HuntTranslation } from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { languageField } from '../../framework/lines/language-field.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';

type Entry = HuntTranslation & ClueTranslation;

/** The translations of a hunt or a clue. An entry keeps the display name that it translates in `nameField`. */
export const translationTable = <T extends { display_name: string }>(
  nameField: 'treasure_hunt_display_name' | 'clue_display_name',
): KindField<T> => ({
  ...lineTable<Entry, T>({
    label: 'COMMON_PAGE_TITLES.LANGUAGE_TRANSLATIONS',
    name: 'LINES.TRANSLATION',
    ids: { VIEW: {} },
    columns: ['language', nameField, 'display_name', 'description', 'is_enabled'],
    phone: ['language', 'display_name', 'is_enabled'],
    start: ({ values, record }) => ({ [nameField]: values.display_name || record?.display_name }),
    fields: {
      language: { ...languageField(), fixed: ['edit'] },
      [nameField]: { label: 'NEW_VARIABLES.NAME', locked: true },
      display_name: { label: 'TREASURE_HUNTS.TRANSLATED_NAME' },
      ...(nameField === 'clue_display_name' && { title: { label: 'TREASURE_HUNTS.RIDDLE' } }),
      description: { label: 'COMMON_FIELDS.DESCRIPTION' },
      is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    },
  }),
  missing: 'TREASURE_HUNTS.NAME_FIRST',
  locked: ({ mode, values }) => mode === 'create' && !values.display_name,
});
