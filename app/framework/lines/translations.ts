import { listedName } from '../../../domain/records/person.ts';
import type { LanguageTranslationEntry } from '../../../domain/records/references.ts';
import type { Options, Values } from '../forms/form-field.ts';
import type { LineAction, LineDialogIds, LineTable } from './line-table.ts';

export interface TranslationKind {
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
export const translationKinds = {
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

export interface TranslationTexts {
  /** The display name of a language by its key; empty while the names are not there. */
  readonly languageName: (language: string) => string;
  readonly languages: () => Promise<Options>;
  readonly date: (instant: string) => string;
}

type Entry = LanguageTranslationEntry;
type Language = Entry['language'] & { readonly language_display_name?: string; readonly ID?: number };

const yesNo = (on: boolean) => (on ? 'Yes' : 'No');
const SINGLE: LineDialogIds = { dialog: 'languaageTranslationsModal' };
const column = (header: string, field: string) => ({ header, field, headersort: 'disableth' });

/** The texts of a record in other languages, at most one entry for each. */
export function translationLines(kind: TranslationKind, texts: TranslationTexts, isNew: boolean): LineTable<Entry> {
  const { text, label = 'COMMON_FIELDS.DISPLAY_NAME', enabledText = 'is_enabled_value', singleDialog = false } = kind;
  const languageName = ({ language_name, language_display_name }: Language) =>
    texts.languageName(language_name) || language_display_name;
  const history = [
    column('COMMON_RECORD_HISTORY.LAST_UPDATED_DATE', 'updatedAt'),
    column('COMMON_RECORD_HISTORY.LAST_UPDATED_BY', 'updated_by_value'),
  ];
  const { markupMissing } = kind;
  const hasMarkup = ({ values }: { values: object }) => ((values as Values)[text] ? undefined : markupMissing);
  const checked = (action: LineAction) =>
    markupMissing
      ? [hasMarkup, 'language']
      : action === 'ADD' || singleDialog
        ? ['language', text]
        : kind.textNeeded
          ? [text]
          : [];
  return {
    columns: [
      column('PREFERENCES.LANGUAGE', 'language_name_value'),
      ...(markupMissing ? [] : [column(label, kind.shownText ?? text)]),
      column('COMMON_FIELDS.ENABLED', enabledText),
      ...(kind.hasHistory && !isNew ? history : []),
    ],
    phone: [
      ['PREFERENCES.LANGUAGE', 'language_name_value'],
      ...(markupMissing ? [] : [[label, text] as const]),
      ['COMMON_FIELDS.ENABLED', enabledText],
    ],
    row: (entry) => ({
      language_name_value: languageName(entry.language) || entry['language_name_value'] || entry.language.language_name,
      [enabledText]: !!entry.is_enabled,
      updatedAt: entry.updatedAt ? texts.date(entry.updatedAt) : '',
      updated_by_value: entry.updated_by ? listedName(entry.updated_by) : '',
      ...(kind.shownText && { [kind.shownText]: entry[kind.shownText] ?? entry[text] }),
    }),
    fields: [
      {
        name: 'language',
        label: 'PREFERENCES.LANGUAGE',
        control: 'search',
        required: true,
        options: texts.languages,
        store: (option) => {
          const { language_id, language_name, language_code, language_display_name, ID } =
            option as unknown as Language;
          return {
            language_id: language_id ?? ID,
            language_name,
            language_code,
            ...(singleDialog && { language_display_name }),
          };
        },
      },
      markupMissing
        ? { name: text, label, control: 'richtext' }
        : { name: text, label, control: 'text', required: true, max: 120 },
      ...(kind.hasDescription
        ? [{ name: 'description', label: 'COMMON_FIELDS.DESCRIPTION', control: 'textarea', max: 1000 } as const]
        : []),
      { name: 'is_enabled', label: 'COMMON_FIELDS.ENABLED', control: 'check' },
    ],
    lockedOnEdit: singleDialog ? [] : ['language'],
    order: checked,
    values: (entry) => entry ?? { is_enabled: true },
    entry: (values) => {
      const {
        language,
        language_name_value: _,
        [text]: display,
        description,
        is_enabled,
        ...others
      } = values as Entry & Values;
      return {
        language,
        language_name_value: language && (languageName(language) || language.language_name),
        [text]: display,
        ...(kind.hasDescription && { description }),
        is_enabled: !!is_enabled,
        ...others,
        [enabledText]: yesNo(!!is_enabled),
        ...(kind.hasCode && { language_code: language?.language_code }),
        ...(kind.shownText && { [kind.shownText]: display }),
      };
    },
    same: (a, b) => String(a.language?.language_id) === String(b.language?.language_id),
    sameOnEdit: singleDialog,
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
