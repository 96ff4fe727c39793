import { inject, Injectable } from '@angular/core';
import { Dialogs } from '../dialogs/dialogs.ts';
import { RightsService } from './rights-service.ts';

/** Guards actions that need an account. */
@Injectable({ providedIn: 'root' })
export class AccountGate {
  readonly #rights = inject(RightsService);
  readonly #dialogs = inject(Dialogs);

  async accessDeniedPopup(): Promise<void> {
    const { AccessDeniedDialogComponent } = await import('./access-denied-dialog.component.ts');
    await this.#dialogs.open(AccessDeniedDialogComponent, { width: '420px' });
  }

  /** Runs the action for those who have signed in; guests are told how to. */
  requireAccount(action: () => unknown): void {
    if (this.#rights.validateAccess()) void this.accessDeniedPopup();
    else action();
  }
}
