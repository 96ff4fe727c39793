/*
 * Keeps captured media in a folder per user on the device and publishes its contents as a signal.
 * Copying, removing and loading all pass through #inFolder(), which makes the change and then
 * reads the folder again, so the signal follows what is really stored. Failures are logged and not
 * passed on.
 */
import { inject, Injectable, signal } from '@angular/core';
import type { MediaKind } from '../../../domain/media/media-kind.ts';
import { LoggerService } from '../../core/logger.ts';
import { DeviceFiles } from '../../core/platform/device-files.ts';
import { Platform } from '../../core/platform/platform.ts';
import { session } from '../../core/session/session.ts';
import { KIND_MARKS } from './chat-labels.ts';

const SOURCE = 'MediaCaptureComponent';

/**
 * Judges by the extension alone, and anything unknown counts as audio: "1.PNG" is an image,
 * "1.webm" audio.
 */
function kindOfName(name: string): MediaKind {
  if (/\.(jpe?g|png)$/i.test(name)) return 'IMAGE';
  return /\.(mov|mp4)$/i.test(name) ? 'VIDEO' : 'AUDIO';
}

/** The installed app's copies of what its camera and microphone captured, for each person apart. */
@Injectable({ providedIn: 'root' })
export class CapturedFiles {
  readonly #device = inject(DeviceFiles);
  readonly #platform = inject(Platform);
  readonly #logger = inject(LoggerService);

  readonly isThere = !this.#platform.isBrowserApp();
  readonly files = signal<{ name: string; path: string; url?: string; kind: MediaKind; icon: string }[]>([]);

  copyFileToLocalDir(file: File): Promise<void> {
    return this.#inFolder('copyFileToLocalDir', async (folder) => {
      // The time becomes the name and only the extension survives, stripped of characters unfit
      // for a path: "clip.mp4" is stored as the milliseconds followed by ".mp4".
      await this.#device.write(`${folder}/${Date.now()}.${file.name.split('.').at(-1)!.replace(/\W/g, '')}`, file);
      this.#logger.setLoggerInfo(2, SOURCE, 'copyFileToLocalDir', 'Success');
    });
  }
  remove(path: string): Promise<void> {
    return this.#inFolder('deleteFile', () => this.#device.removeFile(path));
  }
  load(): Promise<void> {
    return this.#inFolder('loadFiles', (folder) => this.#device.makeFolder(folder));
  }

  /**
   * The returned promise fulfils even when the change fails; files then keeps its earlier value.
   */
  async #inFolder(operation: string, change: (folder: string) => Promise<void>): Promise<void> {
    try {
      const folder = `${await this.#device.dataFolder()}chat-media/${session.me}`;
      await change(folder);
      // Names start with the time of capture, so the reversed order puts the newest first.
      const names = (await this.#device.names(folder)).sort().reverse();
      this.files.set(
        names.map((name) => {
          const [path, kind] = [`${folder}/${name}`, kindOfName(name)];
          return { name, path, kind, url: this.#platform.fileUrl(path), icon: KIND_MARKS[kind]!.icon };
        }),
      );
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, operation, error);
    }
  }
}
