import { inject, Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';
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

const PLUGIN = 'PhotoViewer';

/** Shows a picture on the whole screen and lets it be shared: something that only Android devices offer, with a plug-in. */
@Injectable({ providedIn: 'root' })
export class PhotoViewer {
  readonly #platform = inject(Platform);

  get isThere(): boolean {
    return this.#platform.is('android') && !this.#platform.isBrowserApp() && Capacitor.isPluginAvailable(PLUGIN);
  }

  async show(url: string, title: string): Promise<void> {
    await this.#platform.ready();
    if (!url || !this.isThere) return;
    await registerPlugin<DevicePhotoViewer>(PLUGIN).show({
      url,
      title,
      share: true,
      closeButton: true,
      copyToReference: true,
    });
  }
}
