import { inject, Injectable } from '@angular/core';
import { DomSanitizer, type SafeUrl } from '@angular/platform-browser';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored } from '../local-storage.ts';
import { Platform } from '../platform/platform.ts';
import { session } from '../session/session.ts';
import { SyncService } from './sync-service.ts';

export type MediaUrl = string | SafeUrl | undefined;

/** A base, which ends in "/" or is empty, and what is below it. */
export const mediaUrl = (base: string, path: string, fileName?: string): string =>
  fileName ? `${base}${path}/${fileName}` : `${base}${path}`;

/** Finds the address of a stored picture: in the device's copy or in the asset bucket. */
@Injectable({ providedIn: 'root' })
export class MediaUrls {
  readonly #platform = inject(Platform);
  readonly #sync = inject(SyncService);
  readonly #sanitizer = inject(DomSanitizer);

  /** Pictures of a page that may be synced come from the copy once that is complete. */
  usesCopy(synced: boolean | undefined): boolean {
    return (
      synced === true &&
      this.#platform.isHandheld() &&
      !this.#platform.isBrowserApp() &&
      stored(storageKeysEnum.SYNC_COMPLETED) === 'true'
    );
  }

  /** The URL of a device file; iOS shows only URLs marked as trusted. */
  ofDeviceFile(path: string): MediaUrl {
    const url = this.#platform.fileUrl(path);
    return url && this.#platform.is('ios') ? this.#sanitizer.bypassSecurityTrustUrl(url) : url;
  }

  imageManipulation(path: string, fileName?: string): string {
    return mediaUrl(session.filesUrl ?? '', path, fileName);
  }

  checkLocalMobileDataImages(path: string, fileName: string, synced?: false): string;
  checkLocalMobileDataImages(path: string, fileName: string, synced: boolean): MediaUrl | Promise<MediaUrl>;
  checkLocalMobileDataImages(path: string, fileName: string, synced = false): MediaUrl | Promise<MediaUrl> {
    const inBucket = this.imageManipulation(path, fileName);
    if (!fileName || !this.usesCopy(synced)) return inBucket;
    return this.#sync
      .checkMobileAssetsFileExist(path, fileName)
      .then((exists) => (exists && this.ofDeviceFile(mediaUrl(this.#sync.fileDirectory, path, fileName))) || inBucket);
  }

  /** The synced copy of the picture; undefined in a browser. */
  async getOfflineMediaFiles(path: string, fileName: string): Promise<SafeUrl | undefined> {
    if (!this.#platform.isHandheld() || this.#platform.isBrowserApp()) return undefined;
    return this.#sanitizer.bypassSecurityTrustUrl(await this.#sync.getMobileAssetsData(path, fileName, 'image'));
  }
}
