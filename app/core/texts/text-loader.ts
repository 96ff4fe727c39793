import { HttpClient, type HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { retry, throwError, timer, type Observable } from 'rxjs';

const RETRY_MS = 3000;

/** One file per language, put together from the texts of all areas. */
@Injectable()
export class TextLoader implements TranslateLoader {
  readonly #http = inject(HttpClient);

  getTranslation(language: string): Observable<TranslationObject> {
    // Without them the app would show the keys. Only a language that isn't there won't come later.
    const delay = (failure: HttpErrorResponse) =>
      failure.status === 404 ? throwError(() => failure) : timer(RETRY_MS);
    return this.#http.get<TranslationObject>(`assets/i18n/${language}.json`).pipe(retry({ delay }));
  }
}
