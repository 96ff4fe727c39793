/*
 * Works out whether sync is on, stores the answer with the matching media base, and ten seconds
 * later hands the enterprise's page list to SyncService. Both the immediate and the delayed step
 * go through enterprisesyncEnabled, which keeps endPoint and the two stored values in agreement.
 * The delayed step then reads the module manager list for the content enterprise and passes its
 * pages on.
 */
import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import {
  ConfigurationService,
  type GeneralSettings,
  type ModuleManagerListJson,
} from '../configuration/configuration-service.ts';
import { PublishedFiles } from '../configuration/published-files.ts';
import { BUILD_JSON } from '../environment.ts';
import { LocalStorageUtils, stored } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { DeviceFiles } from '../platform/device-files.ts';
import { Platform } from '../platform/platform.ts';
import { session } from '../session/session.ts';
import { PageCacheSettings } from './page-cache-settings.ts';
import { SyncService } from './sync-service.ts';

const START_DELAY = 10_000;

/** Decides whether and when this device copies the enterprise's published folders. */
@Injectable({ providedIn: 'root' })
export class SyncDecisions {
  readonly #platform = inject(Platform);
  readonly #deviceFiles = inject(DeviceFiles);
  readonly #files = inject(PublishedFiles);
  readonly #configuration = inject(ConfigurationService);
  readonly #settings = inject(PageCacheSettings);
  readonly #sync = inject(SyncService);
  readonly #build = inject(BUILD_JSON);
  readonly #logger = inject(LoggerService);
  /** What pages put in front of media paths. */
  endPoint = stored(storageKeysEnum.S3BUCKET_URL) ?? '';

  /** The enterprise switches it on, or the build of the app does. */
  isOfflineSyncEnabled(settings: GeneralSettings): boolean {
    // Any missing level gives undefined, which the strict comparison with true below counts as not
    // switched on.
    const options = settings.rows?.[0]?.configoption_json?.generalConfigOptions;
    return this.#build.is_sync_enable || options?.['is_offline_sync_enabled'] === true;
  }

  async enterprisesyncEnabled(): Promise<boolean> {
    await this.#platform.ready();
    const settings = session.generalSettings;
    // General settings must be there even when the build switches sync on: without them the result
    // is false.
    const enabled = !!settings && !this.#platform.isBrowserApp() && this.isOfflineSyncEnabled(settings);
    // With "/" media paths start at the root instead of the bucket's address; with no address
    // known the base is empty.
    this.endPoint = enabled ? '/' : (session.filesUrl ?? '');
    LocalStorageUtils.storeValue(storageKeysEnum.IS_SYNC_ENABLED, enabled);
    LocalStorageUtils.storeValue(storageKeysEnum.S3BUCKET_URL, this.endPoint);
    return enabled;
  }

  /** Sync is delayed so that the first screen loads first. */
  startSyncFromAws(): void {
    // Settles the flag and endPoint now, so pages need not wait for the delay.
    void this.enterprisesyncEnabled();
    setTimeout(() => {
      this.#run().catch((error: unknown) => this.#logger.setLoggerError('SyncDecisions', 'startSyncFromAws', error));
    }, START_DELAY);
  }

  async #run(): Promise<void> {
    // Decided again, since the settings may have changed during the delay. A false result does not
    // end the run: setIntialFolders then marks the copy as not complete.
    const enabled = await this.enterprisesyncEnabled();
    if (this.#platform.isBrowserApp()) return;
    const enterprise = session.contentEnterpriseId;
    if (enterprise === undefined) return;
    const folder = await this.#deviceFiles.dataFolder();
    const settings = await this.#files.getDynamicJson<ModuleManagerListJson>(
      enterprise,
      'module_manager',
      'list',
      true,
    );
    const pages = await this.#configuration.getAllPagesFromModuleManagerJSON(settings);
    // Without a connection the list comes back empty.
    if (pages.length) this.#settings.keepSyncFlags(pages);
    await this.#sync.setIntialFolders(folder, enterprise, enabled, pages);
  }
}
