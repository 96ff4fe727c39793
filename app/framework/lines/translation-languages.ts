import { inject, Injectable, signal } from '@angular/core';
import type { ConfigOption } from '../../../domain/config/config-option.ts';
import type { Language } from '../../../domain/config/languages.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { LoggerService } from '../../core/logger.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { queryText } from '../../core/rest/query-text.ts';
import type { Options } from '../forms/form-field.ts';

type Id = number | string;

/** The languages that an enterprise translates its records into, and what they are called. */
@Injectable()
export class TranslationLanguages {
  readonly #rest = inject(AuthService);
  readonly #files = inject(PublishedFiles);
  readonly #logger = inject(LoggerService);
  readonly #names = signal<ReadonlyMap<string, string>>(new Map());
  #options: Options = [];

  getTranslateLanguages(enterpriseId: Id): Promise<ConfigOption[]> {
    const query = queryText([
      ['type', 'drop'],
      ['enterprise.enterprise_id', enterpriseId],
      ['configoption_name', configOptionNamesEnum.GENERAL_SETTINGS],
    ]);
    return this.#rest.getApiCallAsync(`api/v1/configoptions?${query}`);
  }

  async getLanguagesfromJson(enterpriseId: Id): Promise<void> {
    const languages = await this.#files.getDynamicJsonByPath<Language[]>(enterpriseFolder(enterpriseId), 'languages.json');
    this.#names.set(new Map(languages.map((language) => [language.language_name, language.language_display_name])));
  }

  nameOf(language: string): string {
    return this.#names().get(language) ?? '';
  }

  /** All languages of the enterprise; those that it had before when they can't be read. */
  async getLanguagesList(enterpriseId: Id): Promise<Options> {
    try {
      const [settings] = await this.getTranslateLanguages(enterpriseId);
      const { languages = [] } = (settings?.configoption_json ?? {}) as { languages?: Language[] };
      this.#options = languages.map((language) => ({
        ...language,
        ID: language.language_id,
        NAME: this.nameOf(language.language_name) || language.language_display_name || language.language_name,
      }));
    } catch (error) {
      this.#logger.setLoggerError('translation-lines', 'getLanguagesList', error);
    }
    return this.#options;
  }
}
