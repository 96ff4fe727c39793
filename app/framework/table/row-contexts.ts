/*
 * Supplies the row-action rules with who is asking, for which enterprise, when, and with which
 * rights. The session is read afresh at each request, while the voice-calling flag is worked out
 * once per service instance and kept in a signal.
 */
import { inject, Injectable, signal } from '@angular/core';
import type { RowContext } from '../../../domain/row-actions/row-context.ts';
import { ConfigurationService, type GeneralSettings } from '../../core/configuration/configuration-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';

/**
 * A missing setting becomes NaN and so counts as off; both 1 and "1" count as on.
 */
const canCall = (settings: GeneralSettings | undefined): boolean =>
  Number(settings?.rows[0]?.configoption_json?.generalConfigOptions?.['voice_calling']) === 1;

/** Builds the context for the row-action rules from the session. */
@Injectable({ providedIn: 'root' })
export class RowContexts {
  readonly #rights = inject(RightsService);
  readonly #configuration = inject(ConfigurationService);
  readonly #logger = inject(LoggerService);
  readonly #voiceCalling = signal(false);

  constructor() {
    const settings = session.generalSettings;
    // Without settings in the session they are read in the background, and voice calling counts as
    // off until they arrive.
    if (settings) this.#voiceCalling.set(canCall(settings));
    else void this.#readSettings();
  }

  now(): RowContext {
    return {
      me: session.me,
      role: session.role,
      enterpriseId: session.enterpriseId,
      selectedEnterpriseId: session.selectedEnterpriseId,
      now: new Date(),
      voiceCalling: this.#voiceCalling(),
      // Rights are looked up when a rule asks, not when the context is built.
      can: (page, right) => this.#rights.can(page, right),
    };
  }

  async #readSettings(): Promise<void> {
    try {
      const settings = await this.#configuration.getgeneralsettings(session.selectedEnterpriseId);
      this.#voiceCalling.set(canCall(settings));
    } catch (error) {
      // After a failed read the flag stays false.
      this.#logger.setLoggerError('RowContexts', 'getgeneralsettingsJson', error);
    }
  }
}
