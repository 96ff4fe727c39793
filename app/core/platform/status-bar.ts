import { inject, Injectable } from '@angular/core';
import { session } from '../session/session.ts';
import { Platform } from './platform.ts';

const STANDARD_COLOUR = '#0057b2';

/** The native status bar, in the enterprise's colour. */
@Injectable({ providedIn: 'root' })
export class StatusBar {
  readonly #platform = inject(Platform);

  statusBarColor(): void {
    if (this.#platform.isHandheld() && !this.#platform.isBrowserApp()) void this.#colour();
  }

  async #colour(): Promise<void> {
    const { StatusBar: bar, Style } = await import('@capacitor/status-bar');
    await bar.setOverlaysWebView({ overlay: false });
    const settings = session.uiSettings;
    if (settings) await bar.setBackgroundColor({ color: settings.header_bg_color || STANDARD_COLOUR });
    else await bar.setStyle({ style: this.#platform.is('ios') ? Style.Default : Style.Dark });
  }
}
