import { inject, Injectable, linkedSignal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { DEFAULT_LANGUAGE, languageTag } from '../../../domain/admin/config/languages.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { dateLocale } from '../../../domain/dates/date-locale.ts';
import { stored } from '../local-storage.ts';

/** The language that all texts of the app are in: a person's own from the sign-in to the sign-out. */
@Injectable({ providedIn: 'root' })
export class AppLanguage {
  readonly #texts = inject(TranslateService);
  /** Stays true while another language loads: only the first page has nothing to show until then. */
  readonly hasTexts = linkedSignal<boolean, boolean>({
    source: () => !this.#texts.isLoading(),
    computation: (isLoaded, previous) => isLoaded || !!previous?.value,
  }).asReadonly();

  applyStored(): void {
    this.show(stored(storageKeysEnum.LOGIN_USER_LANGUAGE));
  }

  show(language = DEFAULT_LANGUAGE): void {
    document.documentElement.lang = languageTag(language);
    dayjs.locale(dateLocale(language));
    if (language !== this.#texts.getCurrentLang()) this.#texts.use(language);
  }
}
