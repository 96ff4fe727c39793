import { inject, Injectable, signal } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { RowContext } from '../../../domain/row-actions/row-context.ts';
import { ConfigurationService, type GeneralSettings } from '../../core/configuration/configuration-service.ts';
import { stored, storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { RightsService } from '../../core/rights/rights-service.ts';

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
    const settings = storedObject<GeneralSettings>(storageKeysEnum.GENERAL_SETTINGS);
    if (settings) this.#voiceCalling.set(canCall(settings));
    else void this.#readSettings();
  }

  now(): RowContext {
    return {
      me: Number.parseInt(stored(storageKeysEnum.LOG_IN_USER_ID) ?? '', 10),
      role: stored(storageKeysEnum.LOGIN_USER_ROLE) ?? '',
      enterpriseId: Number(stored(storageKeysEnum.LOG_IN_ENTERPRISE_ID) ?? NaN),
      selectedEnterpriseId: Number(stored(storageKeysEnum.SELECTED_ENTERPRISE) ?? NaN),
      now: new Date(),
      voiceCalling: this.#voiceCalling(),
      can: (page, right) => this.#rights.can(page, right),
    };
  }

  async #readSettings(): Promise<void> {
    try {
      const settings = await this.#configuration.getgeneralsettings(stored(storageKeysEnum.SELECTED_ENTERPRISE) ?? '0');
      this.#voiceCalling.set(canCall(settings));
    } catch (error) {
      this.#logger.setLoggerError('DatatableComponent', 'getgeneralsettingsJson', error);
    }
  }
}
