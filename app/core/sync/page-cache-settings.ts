import { inject, Injectable } from '@angular/core';
import { syncSetting } from '../../../domain/admin/config/sync-setting.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { grants, type RoleRightsByPageJson } from '../../../domain/admin/users/page-rights.ts';
import { ConfigOptionsService } from '../configuration/config-options-service.ts';
import {
  ConfigurationService,
  type ModuleManagerListJson,
  type PublishedPage,
} from '../configuration/configuration-service.ts';
import { PublishedFiles } from '../configuration/published-files.ts';
import { LocalStorageUtils, storedObject } from '../local-storage.ts';
import { Collections } from '../rest/collections.ts';
import { session } from '../session/session.ts';

const STANDARD_SECONDS = 600;

/** How a page may use its caches; an empty object when it may not. */
export interface CacheSettings {
  /** When the page's data last changed on the server. */
  storageSyncDate?: string;
  /** Something has changed since the page was asked for last. */
  forceRefresh: boolean;
  syncEnabled: boolean;
  cacheEnabled: boolean;
  /** Seconds that cached data may be used. */
  syncFreq: number;
  /** Pictures may come from the device's copy. */
  publishEnabled: boolean;
}
export type SyncFlags = Pick<CacheSettings, 'forceRefresh' | 'syncEnabled' | 'syncFreq' | 'publishEnabled'>;

/** The server's sync record of one page. */
interface SyncSetting {
  page?: { page_name?: string };
  is_syncable?: boolean;
  last_synced_date?: string;
  sync_frequency?: number;
  is_publishable?: boolean;
}

const frequencyOf = (page: PublishedPage) =>
  page.page_configurations?.cache_config?.cache_frequency || STANDARD_SECONDS;
const pageIn = <T extends { module: { page_name: string } }>(pages: readonly T[], name: string) =>
  pages.find((page) => page.module?.page_name === name);
const rowIn = (rows: readonly SyncSetting[], name: string) => rows.find((row) => row.page?.page_name === name);
const asList = <T>(value: unknown): T[] => (Array.isArray(value) ? (value as T[]) : []);

@Injectable({ providedIn: 'root' })
export class PageCacheSettings {
  readonly #files = inject(PublishedFiles);
  readonly #configuration = inject(ConfigurationService);
  readonly #options = inject(ConfigOptionsService);
  readonly #syncSettings = inject(Collections).of(syncSetting);

  async getCacheSettings(pageName: string): Promise<Partial<CacheSettings>> {
    const before = storedObject<Partial<CacheSettings>>(storageKeysEnum.SYNC_SETTINGS)?.storageSyncDate;
    const rights = storedObject<RoleRightsByPageJson>(storageKeysEnum.ROLE_BY_PAGE_JSON) ?? {};
    const settings = await this.#files.getDynamicJson<ModuleManagerListJson>(
      session.selectedEnterpriseId,
      'module_manager',
      'list',
    );
    const page = pageIn(await this.#configuration.getAllPagesFromModuleManagerJSON(settings), pageName);
    const mayCache = rights[pageName]?.enabled === true && grants(rights, pageName, 'is_enabled', 'cache_settings');
    const result = page && mayCache ? cacheSettingsOf(page, before) : {};
    LocalStorageUtils.storeValue(storageKeysEnum.SYNC_SETTINGS, result);
    return result;
  }

  /** Whether the records of a page have changed since a moment on this device's clock. */
  async hasChangedSince(pageName: string, enterpriseId: number | string, moment: number): Promise<boolean> {
    const query = [
      ['page_name', pageName],
      ['enterprise.enterprise_id', enterpriseId],
    ] as const;
    const { age_ms } = await this.#syncSettings.special<{ age_ms: number }>('lastchange', query, true);
    return Date.now() - age_ms > moment;
  }

  /** Keeps what pages need to know without a connection. The whole list would fill the storage. */
  keepSyncFlags(pages: readonly PublishedPage[]): void {
    const kept = pages.map(({ module: { page_name }, sync_settings, page_configurations }) => ({
      module: { page_name },
      sync_settings,
      page_configurations: { cache_config: page_configurations?.cache_config },
    }));
    LocalStorageUtils.storeValue(storageKeysEnum.SYNC_SETTINGS_JSON, kept);
  }

  /** The flags as they were when the device last synced. */
  getSyncSettingsForOffileApk(pageName: string): SyncFlags {
    const page = pageIn(asList<PublishedPage>(storedObject(storageKeysEnum.SYNC_SETTINGS_JSON)), pageName);
    return {
      syncEnabled: page?.sync_settings?.['is_enabled'] ?? false,
      syncFreq: page ? frequencyOf(page) : STANDARD_SECONDS,
      forceRefresh: false,
      publishEnabled: page?.sync_settings?.['is_publishable'] ?? false,
    };
  }

  /** The flags of the server's sync records, of which the app holds a copy. */
  async getSyncSettings(pageName: string): Promise<SyncFlags> {
    const rows = asList<SyncSetting>(storedObject(storageKeysEnum.SYNC_SETTINGS));
    const row = rowIn(rows, pageName);
    const flags: SyncFlags = {
      syncEnabled: row?.is_syncable ?? false,
      syncFreq: row ? row.sync_frequency! : STANDARD_SECONDS,
      forceRefresh: false,
      publishEnabled: row?.is_publishable ?? false,
    };
    const current = await this.#getSyncSetting(pageName).catch(() => undefined);
    if (!row || !isLater(current?.last_synced_date, row.last_synced_date)) return flags;
    row.last_synced_date = current!.last_synced_date;
    LocalStorageUtils.storeValue(storageKeysEnum.SYNC_SETTINGS, rows);
    return { ...flags, forceRefresh: true };
  }

  async #getSyncSetting(pageName: string): Promise<SyncSetting | undefined> {
    const { rows } = await this.#options.getsyncSettingsData(session.selectedEnterpriseId);
    return rowIn(rows, pageName);
  }
}

/** The dates share one format, so they compare as strings. */
const isLater = (date: string | undefined, before: string | undefined) => !!date && date > (before ?? '');

function cacheSettingsOf(page: PublishedPage, before: string | undefined): CacheSettings {
  const storageSyncDate = page.page_configurations?.sync_config?.last_synced_date;
  return {
    storageSyncDate,
    forceRefresh: !before || isLater(storageSyncDate, before),
    syncEnabled: page.sync_settings?.['is_enabled'] ?? false,
    cacheEnabled: page.cache_settings?.['is_enabled'] ?? false,
    syncFreq: frequencyOf(page),
    publishEnabled: page.sync_settings?.['is_publishable'] ?? false,
  };
}
