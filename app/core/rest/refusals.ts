import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { parseApiError } from './api-error.ts';
import { errorText, type ErrorText } from '../../../domain/records/error-text.ts';

/** A field whose label is not at hand goes by its name. */
export const plainName = (field: string) => field.split('.').at(-1)!.replaceAll('_', ' ');

/** Turns the server's refusals into messages. */
@Injectable({ providedIn: 'root' })
export class Refusals {
  readonly #translate = inject(TranslateService);
  readonly #notices = inject(UiUtilsService);

  /**
   * The text for the form's error line, or the page's `own` one; a refusal that has none is shown as a notice instead.
   * `labelOf` finds the translation key of a field's label.
   */
  explain(failure: unknown, own?: string, labelOf?: (field: string) => string | undefined): string {
    if (own !== undefined) return this.#written({ line: own, value: errorText(parseApiError(failure)).value });
    const found = this.#found(failure);
    if (found.warning) this.#notices.displayWarningMessage(found.warning);
    return this.#written(found, labelOf);
  }
  /** The reason of a refusal that stays in sight, where it needs no notice. */
  reason(failure: unknown): string {
    const found = this.#found(failure);
    return found.warning ?? this.#written(found);
  }

  #found(failure: unknown): ErrorText {
    const found = errorText(parseApiError(failure));
    return found.otherwise && this.#translate.instant(found.line!) === found.line ? found.otherwise : found;
  }
  #written({ line, value, values, field }: ErrorText, labelOf?: (field: string) => string | undefined): string {
    if (!line) return '';
    if (value === undefined && !values && !field) return line;
    const text = (this.#translate.instant(line, { ...values, ARD: value }) as string).replaceAll(
      '&&ARD&&',
      () => value ?? '',
    );
    return field ? `${this.#translate.instant(labelOf?.(field) ?? plainName(field))}: ${text}` : text;
  }

  /** Shows a refusal where there is no error line. */
  show(failure: unknown, labelOf?: (field: string) => string | undefined): void {
    this.#notices.displayWarningMessage(this.explain(failure, undefined, labelOf));
  }
}
