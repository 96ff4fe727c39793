import { Directive, inject, signal } from '@angular/core';
import { BasePageComponent } from '../../core/base-page.ts';
import { LoggerService } from '../../core/logger.ts';
import { parseApiError } from '../../core/rest/api-error.ts';

/** Base class of pages that submit something: tracks the busy state and shows refusals in the error line. */
@Directive()
export abstract class SendingPage extends BasePageComponent {
  readonly #logger = inject(LoggerService);
  protected readonly busy = signal(false);

  protected async send(operation: string, request: () => Promise<unknown>): Promise<void> {
    if (this.busy()) return;
    this.error.set('');
    this.busy.set(true);
    try {
      await request();
    } catch (failure) {
      this.#logger.setLoggerError('SendingPage', operation, failure);
      this.commonErrorCodes(parseApiError(failure));
    }
    this.busy.set(false);
  }
}
