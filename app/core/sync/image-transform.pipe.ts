import { inject, Pipe, type PipeTransform } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored } from '../local-storage.ts';
import { mediaUrl, MediaUrls, type MediaUrl } from './media-urls.ts';

/** The address of a stored picture. `synced` says that the page's pictures may come from the device's copy. */
@Pipe({ name: 'imageTransform' })
export class ImageTransformPipe implements PipeTransform {
  readonly #urls = inject(MediaUrls);
  readonly #base = stored(storageKeysEnum.S3BUCKET_URL) ?? '';

  transform(path: string | null | undefined, fileName?: string | null, synced?: boolean): MediaUrl {
    if (!path) return undefined;
    if (!fileName || !this.#urls.usesCopy(synced)) return mediaUrl(this.#base, path, fileName ?? '');
    return this.#urls.ofDeviceFile(mediaUrl(stored(storageKeysEnum.FILE_DIRECTORY_PATH) ?? '', path, fileName));
  }
}
