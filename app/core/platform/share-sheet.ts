import { inject, Injectable } from '@angular/core';
import { Platform } from './platform.ts';

/** The phone's own sheet, which passes a file on to other apps. */
@Injectable({ providedIn: 'root' })
export class ShareSheet {
  readonly #platform = inject(Platform);

  get isThere(): boolean {
    return this.#platform.isHandheld() && !this.#platform.isBrowserApp();
  }

  /** Closing the sheet rejects. */
  async shareFile(path: string): Promise<void> {
    const { Share } = await import('@capacitor/share');
    await Share.share({ title: '', text: '', files: [path] });
  }
}
