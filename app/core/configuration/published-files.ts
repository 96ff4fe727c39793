import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpClient } from '@angular/common/http';
import { LoggerService } from '../logger.ts';
import { Platform } from '../platform/platform.ts';
import { AuthService } from '../rest/auth-service.ts';
import { session } from '../session/session.ts';
import { SyncService } from '../sync/sync-service.ts';

export const enterpriseFolder = (enterpriseId: string | number) => `assets/enterprises/${enterpriseId}/`;

/** The large files that every page asks for, and the collections that they are made from. */
const CACHED = /\/(menu|module)_manager\//;
const SOURCES = ['menus', 'modulesettings', 'applicationmanager', 'enterprises', 'dataversions'];
const CACHE_MS = 60_000;

const isEmpty = (content: unknown) =>
  content === '' ||
  content === null ||
  content === undefined ||
  (typeof content === 'object' && !Object.keys(content).length);

/**
 * The JSON files that the server publishes per enterprise: from the asset bucket in a browser; on a device from the
 * synced copy, else from the files that were packaged with the app, else from the bucket, too.
 */
@Injectable({ providedIn: 'root' })
export class PublishedFiles {
  readonly #rest = inject(AuthService);
  readonly #http = inject(HttpClient);
  readonly #platform = inject(Platform);
  readonly #sync = inject(SyncService);
  readonly #logger = inject(LoggerService);
  readonly #cache = new Map<string, { readAt: number; content: Promise<unknown> }>();

  getStaticApiCall<T>(filePath: string, folderPath: string, fileName: string, kind = ''): Promise<T> {
    return this.#read(filePath, folderPath, fileName, kind);
  }

  getStaticApiCallAsync<T>(filePath: string, folderPath: string, fileName: string, kind = ''): Promise<T> {
    return this.#read(filePath, folderPath, fileName, kind);
  }

  /** The synced copy's content, or an empty text when there is none that can be read. */
  async checkLocalMobileData(_filePath: string, folderPath: string, fileName: string, kind = ''): Promise<unknown> {
    try {
      if (!(await this.#sync.checkMobileAssetsFileExist(folderPath, fileName))) return '';
      const content = await this.#sync.getMobileAssetsData(folderPath, fileName, kind);
      return kind === 'image' ? content : JSON.parse(String(content));
    } catch {
      return '';
    }
  }

  getAppAssetsData<T>(path: string): Promise<T> {
    return firstValueFrom(this.#http.get<T>(`/${path}`));
  }

  /** A file of an enterprise in the person's language; an empty list when it can't be read. */
  getDynamicJson<T = unknown>(
    enterpriseId: string | number,
    folder: string,
    level = '',
    fromBucket = false,
  ): Promise<T> {
    const folderPath = `${enterpriseFolder(enterpriseId)}${folder}/${level ? `${level}/` : ''}`;
    return this.getDynamicJsonByPath(folderPath, `${this.language()}.json`, fromBucket);
  }

  async getDynamicJsonByPath<T = unknown>(folderPath: string, fileName: string, fromBucket = false): Promise<T> {
    const path = folderPath + fileName;
    try {
      return fromBucket ? await this.#cached<T>(path) : await this.getStaticApiCallAsync<T>(path, folderPath, fileName);
    } catch (error) {
      this.#logger.setLoggerError('PublishedFiles', 'getDynamicJson', error);
      return [] as T;
    }
  }

  language(): string {
    return session.language;
  }

  /**
   * One request serves all readers for a minute, or until this window changes a source; without a connection, the last
   * one does. Each reader gets its own copy.
   */
  async #cached<T>(path: string): Promise<T> {
    const read = () => this.#rest.file<T>(path);
    if (!CACHED.test(path)) return read();
    let entry = this.#cache.get(path);
    const isStale = (readAt: number) =>
      navigator.onLine &&
      (Date.now() - readAt > CACHE_MS || SOURCES.some((source) => this.#rest.lastWrite(source) >= readAt));
    if (!entry || isStale(entry.readAt)) {
      entry = { readAt: Date.now(), content: read() };
      this.#cache.set(path, entry);
      entry.content.catch(() => this.#cache.delete(path));
    }
    return structuredClone(await entry.content) as T;
  }

  async #read<T>(filePath: string, folderPath: string, fileName: string, kind: string): Promise<T> {
    await this.#platform.ready();
    if (this.#platform.isBrowserApp()) return this.#cached(filePath);
    const synced = await this.checkLocalMobileData(filePath, folderPath, fileName, kind);
    if (!isEmpty(synced)) return synced as T;
    // The app is packaged with the files of some enterprises only.
    return this.getAppAssetsData<T>(filePath).catch(() => this.#cached<T>(filePath));
  }
}
