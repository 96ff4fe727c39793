import { inject, Injectable } from '@angular/core';
import { Dialogs } from '../../../core/dialogs/dialogs.ts';
import { AccountGate } from '../../../core/rights/account-gate.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import type { Reported } from './reported.ts';

/** Lets someone report a post, a person or a chat message to the moderators. */
@Injectable({ providedIn: 'root' })
export class ReportPopup {
  readonly #dialogs = inject(Dialogs);
  readonly #rights = inject(RightsService);
  readonly #gate = inject(AccountGate);

  /** True when a report has been sent. */
  async open(data: Reported): Promise<boolean> {
    if (this.#rights.validateAccess()) {
      await this.#gate.accessDeniedPopup();
      return false;
    }
    const { ReportPopupComponent } = await import('./report-popup.component.ts');
    const panelClass = 'userdata' in data ? 'cancelstatuspopup' : 'sharepost';
    const config = { data, panelClass, width: '480px', autoFocus: 'dialog' };
    return (await this.#dialogs.open<boolean>(ReportPopupComponent, config)) === true;
  }
}
