import { Clipboard } from '@angular/cdk/clipboard';
import { inject, Injectable } from '@angular/core';
import { linkInto } from '../../../domain/notifications/enterprise-links.ts';
import { appConfig } from '../environment.ts';
import { ShareSheet } from '../platform/share-sheet.ts';
import { UiUtilsService } from './ui-utils.ts';

/** Passes the address of a page on, by the device's own sheet or else the clipboard. */
@Injectable({ providedIn: 'root' })
export class PageSharing {
  readonly #clipboard = inject(Clipboard);
  readonly #notices = inject(UiUtilsService);
  readonly #sheet = inject(ShareSheet);

  /** The link names the page's enterprise, since its readers may be in another one or have no account. */
  async share(enterpriseId: number, route: string, about: ShareData = {}): Promise<boolean> {
    const url = new URL(linkInto(enterpriseId, route), appConfig.domainUrl).href;
    if (this.#sheet.isThere) return this.#sheet.shareLink(url, about);
    // Closing the sheet rejects.
    if ('share' in navigator)
      return navigator.share({ ...about, url }).then(
        () => true,
        () => false,
      );
    const isCopied = this.#clipboard.copy(url);
    if (isCopied) this.#notices.displaytoastMessage('POSTS.LINK_COPIED');
    return isCopied;
  }
}
