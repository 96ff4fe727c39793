import { inject, Injectable, signal } from '@angular/core';
import type { Language } from '../../../domain/admin/config/languages.ts';
import { ConfigOptionsService } from '../../core/configuration/config-options-service.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import type { Options } from '../forms/form-field.ts';

type Id = number | string;

/** The languages that an enterprise translates its records into, and what they are called. */
@Injectable({ providedIn: 'root' })
export class TranslationLanguages {
  readonly #settings = inject(ConfigOptionsService);
  readonly #files = inject(PublishedFiles);
  readonly #names = signal<ReadonlyMap<string, string>>(new Map());

  async getLanguagesfromJson(enterpriseId: Id): Promise<void> {
    const languages = await this.#files.getDynamicJsonByPath<Language[]>(
      enterpriseFolder(enterpriseId),
      'languages.json',
    );
    this.#names.set(new Map(languages.map((language) => [language.language_name, language.language_display_name])));
  }

  nameOf(language: string): string {
    return this.#names().get(language) ?? '';
  }

  /** All languages of the enterprise. Rejects when they can't be read, so that the control says so. */
  async getLanguagesList(enterpriseId: Id): Promise<Options> {
    const [settings] = await this.#settings.getTranslateLanguages(enterpriseId);
    const { languages = [] } = (settings?.configoption_json ?? {}) as { languages?: Language[] };
    return languages.map((language) => ({
      ...language,
      ID: language.language_id,
      NAME: this.nameOf(language.language_name) || language.language_display_name || language.language_name,
    }));
  }
}
