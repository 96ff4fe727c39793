import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import type { Observable } from 'rxjs';

/** One file per language, put together from the texts of all areas. */
@Injectable()
export class TextLoader implements TranslateLoader {
  readonly #http = inject(HttpClient);

  getTranslation(language: string): Observable<TranslationObject> {
    return this.#http.get<TranslationObject>(`assets/i18n/${language}.json`);
  }
}
