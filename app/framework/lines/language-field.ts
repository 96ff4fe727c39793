import { inject } from '@angular/core';
import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import type { LanguageTranslationEntry } from '../../../domain/records/references.ts';
import type { KindField } from '../forms/form-declaration.ts';
import { TranslationLanguages } from './translation-languages.ts';

type Translated = Pick<LanguageTranslationEntry, 'language'>;

export const languageName = (language: Translated['language'] | null | undefined): string | undefined =>
  LANGUAGES.find((one) => one.language_code === language?.language_code)?.language_display_name ??
  language?.language_name;

/** The language of a line in a table of translations. */
export const languageField = <Line extends Translated>(): KindField<Line> => ({
  label: 'PREFERENCES.LANGUAGE',
  control: 'search',
  required: true,
  async options({ enterprise }) {
    const languages = inject(TranslationLanguages);
    await languages.getLanguagesfromJson(enterprise.enterprise_id);
    return languages.getLanguagesList(enterprise.enterprise_id);
  },
  store(option) {
    const { language_id, language_name, language_code } = option as typeof option & Translated['language'];
    return { language_id, language_name, language_code };
  },
  view: { text: ({ values }) => languageName(values.language) },
});
