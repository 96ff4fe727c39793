import { inject, Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import { Platform } from './platform.ts';

interface DevicePhotoViewer {
  show(options: {
    readonly url: string;
    readonly title: string;
    readonly share: boolean;
    readonly closeButton: boolean;
    readonly copyToReference: boolean;
  }): Promise<void>;
}

/** Shows a picture on the whole screen and lets it be shared: something that only Android devices offer. */
@Injectable({ providedIn: 'root' })
export class PhotoViewer {
  readonly #platform = inject(Platform);

  get isThere(): boolean {
    return this.#platform.is('android') && !this.#platform.isBrowserApp();
  }

  async show(url: string, title: string): Promise<void> {
    await this.#platform.ready();
    if (!url || !this.isThere) return;
    await registerPlugin<DevicePhotoViewer>('PhotoViewer').show({
      url,
      title,
      share: true,
      closeButton: true,
      copyToReference: true,
    });
  }
}
