import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { parseApiError } from './api-error.ts';
import { errorText } from './error-text.ts';

/** Turns the server's refusals into messages. */
@Injectable({ providedIn: 'root' })
export class Refusals {
  readonly #translate = inject(TranslateService);
  readonly #notices = inject(UiUtilsService);

  /** The text for the form's error line, or the page's `own` one; a refusal that has none is shown as a notice instead. */
  explain(failure: unknown, own?: string): string {
    const found = errorText(parseApiError(failure));
    const { line, value, warning } = own === undefined ? found : { ...found, line: own, warning: undefined };
    if (warning) this.#notices.displayWarningMessage(warning);
    if (!line) return '';
    return value === undefined ? line : (this.#translate.instant(line) as string).replaceAll('&&ARD&&', () => value);
  }
}
