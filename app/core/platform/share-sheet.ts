import { inject, Injectable } from '@angular/core';
import { writeParts } from './device-files.ts';
import { Platform } from './platform.ts';

/** The phone's own sheet, which passes something on to other apps. Its answers tell whether it was passed on. */
@Injectable({ providedIn: 'root' })
export class ShareSheet {
  readonly #platform = inject(Platform);

  get isThere(): boolean {
    return this.#platform.isHandheld() && !this.#platform.isBrowserApp();
  }

  shareFile(path: string): Promise<boolean> {
    return this.#open({ title: '', files: [path] });
  }

  /** Other apps may read the file later, so its copy stays until the phone needs the space. */
  async shareData(data: Blob, name: string): Promise<boolean> {
    const { Directory } = await import('@capacitor/filesystem');
    return this.shareFile(await writeParts(data, { directory: Directory.Cache, path: name, recursive: true }));
  }

  shareLink(url: string, { title = '', text }: ShareData): Promise<boolean> {
    return this.#open({ title, text, url });
  }

  async #open(content: { title: string; text?: string; url?: string; files?: string[] }): Promise<boolean> {
    const { Share } = await import('@capacitor/share');
    // Closing the sheet rejects, and so does a second tap while it opens.
    return Share.share(content).then(
      () => true,
      () => false,
    );
  }
}
