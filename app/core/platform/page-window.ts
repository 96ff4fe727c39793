import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { PAGE_WINDOW } from '../../../domain/constants/channels.ts';

/** The installed app's window for a page of others, which has no access to the app. */
@Injectable({ providedIn: 'root' })
export class PageWindow {
  readonly #texts = inject(TranslateService);

  /** Closes at an address that ends the visit, which gives true; the person can close it before. */
  async visit(url: string, isEnd: (url: string) => boolean): Promise<boolean> {
    const { DefaultWebViewOptions: standard, InAppBrowser: browser } = await import('@capacitor/inappbrowser');
    const closeButtonText = this.#texts.instant('COMMON_BUTTONS.BUTTON_CLOSE') as string;
    // The cookies are the app's own, too. A process of its own could leave the app's asleep when the visit ends.
    const android = { ...standard.android, isIsolated: false };
    const customWebViewUserAgent = `${navigator.userAgent} ${PAGE_WINDOW}`;
    const caches = { clearCache: false, clearSessionCache: false };
    const options = { ...standard, ...caches, android, closeButtonText, customWebViewUserAgent };
    try {
      return await new Promise((resolve, reject) => {
        void browser.addListener('browserClosed', () => resolve(false));
        void browser.addListener('browserPageNavigationCompleted', ({ url: shown = '' }) => {
          if (!isEnd(shown)) return;
          // First, since closing it tells "browserClosed", too.
          resolve(true);
          browser.close().catch(reject);
        });
        browser.openInWebView({ url, options }).catch(reject);
      });
    } finally {
      browser.removeAllListeners();
    }
  }
}
