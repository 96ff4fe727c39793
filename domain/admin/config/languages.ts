import type { LanguageTranslationEntry } from '../../records/references.ts';

export interface Language {
  readonly language_id: number;
  readonly language_name: string;
  readonly language_display_name: string;
  readonly language_code: string;
}

/** The languages that the app speaks; enterprises choose among them. */
export const LANGUAGES: readonly Language[] = [
  { language_id: 1, language_name: 'ENGLISH', language_display_name: 'English', language_code: 'en' },
  { language_id: 2, language_name: 'HINDI', language_display_name: 'हिन्दी', language_code: 'hd' },
  { language_id: 3, language_name: 'SPANISH', language_display_name: 'Español', language_code: 'sp' },
  { language_id: 4, language_name: 'TELUGU', language_display_name: 'తెలుగు', language_code: 'te' },
];
export const DEFAULT_LANGUAGE = 'en';

const TAGS: Readonly<Record<string, string>> = { hd: 'hi', sp: 'es' };
/** What browsers call a language of the app. */
export const languageTag = (code: string): string => TAGS[code] ?? code;
/** The first of a browser's languages that the app speaks. */
export function spokenLanguage(tags: readonly string[]): string {
  const codes = new Map(LANGUAGES.map(({ language_code }) => [languageTag(language_code), language_code]));
  return tags.map((tag) => codes.get(tag.split('-')[0]!)).find(Boolean) ?? DEFAULT_LANGUAGE;
}

/** A text of a record in one language: its translation there, when it has one in use, else the record's own. */
export function textIn(
  record: { language_translations?: readonly LanguageTranslationEntry[] },
  field: string,
  languageCode: string,
): string {
  const entry = record.language_translations?.find(
    (translation) => translation.is_enabled && translation.language.language_code === languageCode,
  );
  return String(entry?.[field] || (record as Record<string, unknown>)[field] || '');
}

/** A text of a record in all languages. */
export const textsOf = (record: Parameters<typeof textIn>[0], field: string): string[] =>
  LANGUAGES.map(({ language_code }) => textIn(record, field, language_code));

/** A text in the languages other than English, by language code. Where one is missing, the English text is shown. */
export interface Translations {
  readonly hd?: string;
  readonly sp?: string;
  readonly te?: string;
}

/** The entries with which a record carries the translations of one of its texts. An English one would hide a renaming. */
export const translationsOf = (texts: Translations, field: string): LanguageTranslationEntry[] =>
  LANGUAGES.filter(
    ({ language_code }) => language_code !== DEFAULT_LANGUAGE && texts[language_code as keyof Translations],
  ).map(({ language_display_name: _, ...language }) => ({
    _id: language.language_id,
    language,
    [field]: texts[language.language_code as keyof Translations],
    is_enabled: true,
  }));
