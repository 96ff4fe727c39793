import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationError, Router } from '@angular/router';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { isMissingCode } from './missing-code.ts';

/**
 * Handles lazy chunks that fail to load: offline it shows a notice, after an update it reloads. The layouts inject it,
 * so that its own code is already loaded. Before there is one, `interrupted-start.ts` does.
 */
@Injectable({ providedIn: 'root' })
export class MissingPageCode {
  readonly #notices = inject(UiUtilsService);

  constructor() {
    inject(Router)
      .events.pipe(takeUntilDestroyed())
      .subscribe((event) => {
        if (event instanceof NavigationError && isMissingCode(event.error)) void this.#explain(event.url);
      });
  }

  async #explain(url: string): Promise<void> {
    const isReachable = await fetch(url, { method: 'HEAD', cache: 'no-store' }).then(
      ({ ok }) => ok,
      () => false,
    );
    if (isReachable) location.assign(url);
    else this.#notices.displayWarningMessage('COMMON_VALIDATION_MESSAGES.VALID_INTERNET_CONNECTION_FAILED');
  }
}
