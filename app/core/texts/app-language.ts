import { inject, Injectable, linkedSignal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { DEFAULT_LANGUAGE, languageTag } from '../../../domain/admin/config/languages.ts';
import { dateLocale } from '../../../domain/dates/date-locale.ts';
import { session } from '../session/session.ts';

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
    this.show(session.language);
  }

  show(language = DEFAULT_LANGUAGE): void {
    document.documentElement.lang = languageTag(language);
    dayjs.locale(dateLocale(language));
    if (language !== this.#texts.getCurrentLang()) this.#texts.use(language);
  }
}
