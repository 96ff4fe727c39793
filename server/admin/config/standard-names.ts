import { DEFAULT_LANGUAGE, LANGUAGES, languageTag, type Translations } from '../../../domain/admin/config/languages.ts';

/** Finds the names of countries or currencies in the other languages, by their ISO codes. */
export function standardNames(type: 'region' | 'currency'): (code: string) => Translations {
  const languages = LANGUAGES.filter(({ language_code }) => language_code !== DEFAULT_LANGUAGE).map(
    ({ language_code: language }) => ({
      language,
      names: new Intl.DisplayNames(languageTag(language), { type, fallback: 'none' }),
    }),
  );
  return (code) => Object.fromEntries(languages.map(({ language, names }) => [language, names.of(code)]));
}
