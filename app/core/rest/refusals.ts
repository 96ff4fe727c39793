import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { parseApiError } from './api-error.ts';
import { errorText } from './error-text.ts';

/** Tells people what the server had against a request. */
@Injectable({ providedIn: 'root' })
export class Refusals {
  readonly #translate = inject(TranslateService);
  readonly #notices = inject(UiUtilsService);

  /** The text for the form's error line; a refusal that has none is shown as a notice instead. */
  explain(failure: unknown): string {
    const { line, value, warning } = errorText(parseApiError(failure));
    if (warning) this.#notices.displayWarningMessage(warning);
    if (!line) return '';
    return value === undefined ? line : (this.#translate.instant(line) as string).replaceAll('&&ARD&&', value);
  }
}
