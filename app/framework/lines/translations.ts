import { flag, lines, richText, text as textSpec } from '../../../domain/records/fields.ts';
import { listedName } from '../../../domain/records/person.ts';
import type { LanguageTranslationEntry } from '../../../domain/records/references.ts';
import type { KindField } from '../forms/form-declaration.ts';
import { languageField, languageName } from './language-field.ts';
import { type LineDialogIds, type LinesDeclaration, lineTable } from './lines-declaration.ts';

interface TranslationKind {
  /** The field that holds the record's display name. */
  readonly text: string;
  readonly label?: string;
  readonly hasDescription?: boolean;
  /** Says when each translation was changed last, and by whom. */
  readonly hasHistory?: boolean;
  /** The field with the words "Yes" and "No". */
  readonly enabledText?: string;
  readonly duplicate?: string;
  /** Entries carry the code of their language also by itself. */
  readonly hasCode?: boolean;
  /** Where the display name is kept that the table shows. */
  readonly shownText?: string;
  /** One dialog for everything, in which also the language can be changed. */
  readonly singleDialog?: boolean;
  /** Changes without a display name are refused. */
  readonly textNeeded?: boolean;
  readonly canView?: boolean;
  /** The text is rich text, which the table leaves out; without one, the dialog shows this fault. */
  readonly markupMissing?: string;
}

/** The records that have translations. */
const KINDS = {
  lookupcodes: { text: 'lookup_display_name', hasDescription: true, hasHistory: true },
  lookuptypes: { text: 'lookup_type_display_name', hasDescription: true, hasHistory: true },
  usertypes: { text: 'user_type_display_name', hasDescription: true, hasHistory: true },
  languagetranslations: {
    text: 'label_key_display_name',
    label: 'LANGUAGE_TRANSLATIONS.LABEL_KEY_DISPLAY_NAME',
    enabledText: 'enabled',
    duplicate: 'COMMON_STATUS_CODES.409',
    hasCode: true,
    textNeeded: true,
    canView: true,
  },
  applicationmanager: {
    text: 'page_display_name',
    shownText: 'page_value_display_name',
    singleDialog: true,
    textNeeded: true,
    canView: true,
  },
  onboardscreens: {
    text: 'description',
    label: 'COMMON_FIELDS.DESCRIPTION',
    markupMissing: 'CONFIG_OPTIONS.DESCRIPTION_MISSING',
    canView: true,
  },
} as const satisfies Readonly<Record<string, TranslationKind>>;

type Entry = LanguageTranslationEntry;
interface Translated {
  readonly language_translations?: readonly Entry[] | null;
}

const SINGLE: LineDialogIds = { dialog: 'languaageTranslationsModal' };

/** The texts of a record in other languages, at most one entry for each. */
export function translationLines(name: keyof typeof KINDS): LinesDeclaration<Entry, Translated> {
  const kind: TranslationKind = KINDS[name];
  const { text, enabledText = 'is_enabled_value', singleDialog, shownText, markupMissing } = kind;
  const phone = ['language', ...(markupMissing ? [] : [text]), 'is_enabled'];
  return {
    label: 'COMMON_PAGE_TITLES.LANGUAGE_TRANSLATIONS',
    name: 'LINES.TRANSLATION',
    core: lines({
      unique: ['language.language_id'],
      removed: 'deleted_translation_ids',
      fields: {
        description: textSpec({ max: 1000 }),
        // It may be the description.
        [text]: markupMissing ? richText() : textSpec({ required: true, max: 120 }),
        is_enabled: flag(true),
      },
    }),
    fields: {
      language: { ...languageField(), fixed: singleDialog ? [] : ['edit'] },
      [text]: { label: kind.label ?? 'COMMON_FIELDS.DISPLAY_NAME' },
      ...(kind.hasDescription && { description: { label: 'COMMON_FIELDS.DESCRIPTION' } }),
      is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
      updatedAt: { label: 'COMMON_RECORD_HISTORY.LAST_UPDATED_DATE', in: ['view'], view: { format: 'date' } },
      updated_by: {
        label: 'COMMON_RECORD_HISTORY.LAST_UPDATED_BY',
        in: ['view'],
        view: { text: ({ values }) => listedName(values.updated_by) },
      },
    },
    columns: ({ mode }) => [...phone, ...(kind.hasHistory && mode !== 'create' ? ['updatedAt', 'updated_by'] : [])],
    phone,
    order: markupMissing ? [({ values }) => (values[text] ? undefined : markupMissing)] : [],
    becomes: (entry, before) => ({
      ...entry,
      language_name_value: languageName(entry.language),
      [enabledText]: entry.is_enabled ? 'Yes' : 'No',
      ...(kind.hasCode && { language_code: entry.language.language_code }),
      ...(shownText && { [shownText]: entry[text] }),
      ...(singleDialog &&
        !before && { language: { ...entry.language, language_display_name: languageName(entry.language) } }),
    }),
    duplicate: kind.duplicate,
    ids: singleDialog
      ? { ADD: SINGLE, EDIT: SINGLE, DELETE: SINGLE, VIEW: SINGLE }
      : {
          ADD: { dialog: 'exampleModal1' },
          EDIT: { dialog: 'exampleModal2' },
          DELETE: { dialog: 'exampleModal3' },
          ...(kind.canView && { VIEW: {} }),
        },
  };
}

/** The entry of a kind's `fields` for the translations of its records. */
export const translationTable = <T extends Translated>(name: keyof typeof KINDS): KindField<T> => ({
  ...lineTable(translationLines(name)),
  send: ({ values }) => ({ language_translations: values.language_translations ?? [] }),
});
