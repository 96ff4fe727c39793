import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { SyncedFiles } from '../../../domain/admin/config/synced-files.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { pageSyncKeysEnum } from '../../../domain/constants/vocabulary.ts';
import type { PublishedPage } from '../configuration/configuration-service.ts';
import { LocalStorageUtils, stored } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { DeviceFiles } from '../platform/device-files.ts';
import { Platform } from '../platform/platform.ts';
import { AuthService } from '../rest/auth-service.ts';
import { queryText } from '../rest/query-text.ts';
import { showFromBucket } from './missing-pictures.ts';

/** What the sync reads of a page's published settings. */
export type SyncedPage = Pick<
  PublishedPage,
  'module' | 'file_path' | 'last_published_date' | 'sync_settings' | 'page_configurations'
>;

const DOWNLOADS_AT_ONCE = 4;

const folderAndName = (path: string) => {
  const end = path.lastIndexOf('/');
  return { folder: path.slice(0, end), name: path.slice(end + 1) };
};

/** "YYYY-MM-DD HH:mm:ss" in UTC, independent of the device's time zone. */
const dateText = (date: string | undefined): string => {
  const read = new Date(date ?? '');
  return Number.isNaN(read.getTime()) ? '' : read.toISOString().slice(0, 19).replace('T', ' ');
};

/** Each state of a page's folder has a date of its last update and one of its last publication. */
function datesOf(enterpriseId: string | number, { module, page_configurations, last_published_date }: SyncedPage) {
  const key = `${enterpriseId}${module.page_name}`;
  return [
    [pageSyncKeysEnum.PAGE_SYNC_LAST_UPDATED_DATE + key, dateText(page_configurations?.sync_config?.last_upadted_date)],
    [pageSyncKeysEnum.PAGE_SYNC_LAST_PUBLISHED_DATE + key, dateText(last_published_date)],
  ] as const;
}

async function fewAtOnce<T>(items: readonly T[], run: (item: T) => Promise<void>): Promise<void> {
  for (let start = 0; start < items.length; start += DOWNLOADS_AT_ONCE)
    await Promise.all(items.slice(start, start + DOWNLOADS_AT_ONCE).map(run));
}

/** The device's copy of an enterprise's published folders. It is below the data folder under the same paths. */
@Injectable({ providedIn: 'root' })
export class SyncService {
  readonly #files = inject(DeviceFiles);
  readonly #platform = inject(Platform);
  readonly #rest = inject(AuthService);
  readonly #http = inject(HttpClient);
  readonly #logger = inject(LoggerService);
  readonly fileDownloadDirectory = 'enterprises';
  /** The device data folder, ending in "/"; none in a browser. */
  fileDirectory = '';
  /** Resolves when the data folder is known; the stored one may be that of an earlier version of the app. */
  readonly #started: Promise<void> = Promise.resolve();
  #running = false;

  constructor() {
    if (!this.isPlatform(this.#platform)) return;
    document.addEventListener('error', showFromBucket, true);
    this.#started = this.#files.dataFolder().then(
      (folder) => this.#useFolder(folder),
      (error: unknown) => this.#logger.setLoggerError('SyncService', 'constructor', error),
    );
  }

  isPlatform(platform: Platform): boolean {
    return !platform.isBrowserApp();
  }
  isAndroidDevice(platform: Platform): boolean {
    return this.isPlatform(platform) && platform.is('android');
  }

  async checkMobileAssetsFileExist(folderPath: string, fileName: string): Promise<boolean> {
    if (!this.isPlatform(this.#platform)) return false;
    await this.#started;
    const folder = this.#folder();
    if (!folder) return false;
    try {
      return await this.#files.exists(folder + pathOf(folderPath, fileName));
    } catch (error) {
      this.#logger.setLoggerError('SyncService', 'checkMobileAssetsFileExist', error);
      return false;
    }
  }

  /** The file's text, or for the type "image" an address of the picture. */
  async getMobileAssetsData(folderPath: string, fileName: string, type = ''): Promise<string> {
    await this.#started;
    const folder = this.#folder();
    if (!this.isPlatform(this.#platform) || !folder) throw new Error('No synced copy');
    const path = folder + pathOf(folderPath, fileName);
    return type === 'image' ? this.#files.imageUrl(path) : this.#files.readText(path);
  }

  /** Takes a path of the asset bucket or a whole address. */
  httpSyncDataApiCall(url: string, type: 'image'): Promise<Blob>;
  httpSyncDataApiCall(url: string, type?: 'html' | 'image/svg+xml'): Promise<string>;
  httpSyncDataApiCall(url: string, type?: 'image' | 'html' | 'image/svg+xml'): Promise<unknown> {
    if (!/^https?:/.test(url)) return this.#rest.file(url, { as: type === 'image' ? 'blob' : type ? 'text' : 'json' });
    return firstValueFrom(this.#http.get(url, { responseType: (type === 'image' ? 'blob' : 'text') as 'text' }));
  }

  async writeFile(content: string | Blob, fileName: string): Promise<void> {
    await this.#started;
    await this.#files.write(this.#folder() + fileName, content);
  }

  /**
   * Syncs the copy. It counts as complete, and its pictures are used, once every synced page's folder is in place. A
   * call during a running sync is ignored.
   */
  async setIntialFolders(
    dataFolder: string,
    enterpriseId: string | number,
    enabled: boolean,
    pages: readonly SyncedPage[],
  ): Promise<void> {
    // Every enterprise has pages, so an empty list means that the settings could not be read.
    if (this.#running || (enabled && !pages.length)) return;
    this.#running = true;
    try {
      this.#useFolder(dataFolder);
      let complete = enabled;
      for (const page of enabled ? pages.filter(({ sync_settings }) => sync_settings?.['is_enabled']) : [])
        complete = (await this.#syncPage(enterpriseId, page)) && complete;
      LocalStorageUtils.storeValue(storageKeysEnum.SYNC_COMPLETED, complete);
    } finally {
      this.#running = false;
    }
  }

  /** Replaces a page's folder by the one that was downloaded; tells whether that went well. */
  async moveTmpDirToAsset(enterpriseId: string | number, page: SyncedPage): Promise<boolean> {
    try {
      const { folder, name } = folderAndName(page.file_path);
      const place = `${this.#folder()}${folder}/${name}`;
      // On the first sync there is nothing to remove.
      await this.#files.removeFolder(place).catch(() => undefined);
      await this.#files.moveFolder(this.#draftOf(enterpriseId, name), place);
      for (const [key, date] of datesOf(enterpriseId, page)) LocalStorageUtils.storeValue(key, date);
      return true;
    } catch (error) {
      this.#logger.setLoggerError('SyncService', 'moveTmpDirToAsset', error);
      return false;
    }
  }

  /** Whether the page's folder exists afterwards, even in an older version. */
  async #syncPage(enterpriseId: string | number, page: SyncedPage): Promise<boolean> {
    const exists = await this.#files.exists(this.#folder() + page.file_path);
    if (exists && this.#isCurrent(enterpriseId, page)) return true;
    try {
      await this.#download(enterpriseId, page);
    } catch (error) {
      this.#logger.setLoggerError('SyncService', 'setIntialFolders', error);
      return exists;
    }
    return this.moveTmpDirToAsset(enterpriseId, page);
  }

  /** A page without dates can't be compared, so it is fetched anew. */
  #isCurrent(enterpriseId: string | number, page: SyncedPage): boolean {
    const dates = datesOf(enterpriseId, page);
    return dates.some(([, date]) => date) && dates.every(([key, date]) => (stored(key) ?? '') === date);
  }

  async #download(enterpriseId: string | number, page: SyncedPage): Promise<void> {
    const query = queryText([
      ['page', page.module.page_name],
      ['enterprise.enterprise_id', enterpriseId],
    ]);
    const { files, media } = await this.#rest.read<SyncedFiles>(`api/v1/syncedfiles?${query}`, { quiet: true });
    for (const [folder, names] of Object.entries(media)) await this.#syncPictures(folder, names);
    const draft = this.#draftOf(enterpriseId, folderAndName(page.file_path).name);
    await this.#files.removeFolder(draft).catch(() => undefined);
    const places = files.map((path) => ({ path, place: draft + path.slice(page.file_path.length) }));
    const folders = new Set([draft, ...places.map(({ place }) => folderAndName(place).folder)]);
    for (const folder of folders) await this.#files.makeFolder(folder);
    // The kind "html" gives the text as it is.
    await fewAtOnce(places, async ({ path, place }) =>
      this.#files.write(place, await this.httpSyncDataApiCall(path, 'html')),
    );
  }

  /**
   * A picture's name changes with its content, so only new ones are fetched and stale ones removed. A failed picture
   * does not fail the page.
   */
  async #syncPictures(folder: string, names: readonly string[]): Promise<void> {
    const place = `${this.#folder()}${folder}`;
    await this.#files.makeFolder(place);
    const held = new Set(await this.#files.names(place));
    await fewAtOnce(
      names.filter((name) => !held.has(name)),
      async (name) => {
        const picture = await this.httpSyncDataApiCall(`${folder}/${name}`, 'image').catch(() => undefined);
        if (picture) await this.#files.write(`${place}/${name}`, picture);
      },
    );
    const wanted = new Set(names);
    for (const name of held) if (!wanted.has(name)) await this.#files.removeFile(`${place}/${name}`);
  }

  #draftOf(enterpriseId: string | number, name: string): string {
    return `${this.#folder()}${this.fileDownloadDirectory}/${enterpriseId}/${name}`;
  }
  #folder(): string {
    return this.fileDirectory || (stored(storageKeysEnum.FILE_DIRECTORY_PATH) ?? '');
  }
  #useFolder(folder: string): void {
    this.fileDirectory = folder;
    LocalStorageUtils.storeValue(storageKeysEnum.FILE_DIRECTORY_PATH, folder);
  }
}

/** Callers give folders with and without a "/" at the end. */
const pathOf = (folderPath: string, fileName: string) => `${folderPath.replace(/\/+$/, '')}/${fileName}`;
