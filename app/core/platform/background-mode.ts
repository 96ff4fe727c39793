import { inject, Injectable } from '@angular/core';
import { Platform } from './platform.ts';

/** The native background-mode plug-in, where the installed app has one. */
interface DeviceBackgroundMode {
  enable(): void;
  disableWebViewOptimizations(): void;
  on(event: 'activate' | 'deactivate' | 'enable' | 'disable', handler: () => void): void;
}

/** Keeps connected devices reporting while the app is in the background. Not available in browsers. */
@Injectable({ providedIn: 'root' })
export class BackgroundMode {
  readonly #platform = inject(Platform);

  get #device(): DeviceBackgroundMode | undefined {
    const { plugins } =
      (globalThis as { cordova?: { plugins?: { backgroundMode?: DeviceBackgroundMode } } }).cordova ?? {};
    return this.#platform.isBrowserApp() ? undefined : plugins?.backgroundMode;
  }

  enable(): void {
    this.#device?.enable();
  }
  disableWebViewOptimizations(): void {
    this.#device?.disableWebViewOptimizations();
  }
  listen(handler: (state: string) => void): void {
    for (const state of ['activate', 'deactivate', 'enable', 'disable'] as const)
      this.#device?.on(state, () => handler(state));
  }
}
