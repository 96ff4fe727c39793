import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { Dialogs } from '../dialogs/dialogs.ts';
import { RightsService } from './rights-service.ts';

/** Guards actions that need an account. */
@Injectable({ providedIn: 'root' })
export class AccountGate {
  readonly #rights = inject(RightsService);
  readonly #dialogs = inject(Dialogs);
  readonly #router = inject(Router);

  /** After signing in, people go on at the given page. */
  async accessDeniedPopup(page = this.#router.url): Promise<void> {
    const { AccessDeniedDialogComponent } = await import('./access-denied-dialog.component.ts');
    await this.#dialogs.open(AccessDeniedDialogComponent, { width: '420px', data: page });
  }

  /** Runs the action for those who have signed in; guests are told how to. */
  requireAccount(action: () => unknown): void {
    if (this.#rights.validateAccess()) void this.accessDeniedPopup();
    else action();
  }
}
