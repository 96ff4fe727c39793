/*
 * Shows a web site inside the app, or a message if there is no address for it. The function
 * siteAddresses prepares stored addresses for whoever embeds the frame, and the component passes
 * what it is given through webAddress once more before it binds it.
 */
import { Component, computed, inject, input } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { TranslatePipe } from '@ngx-translate/core';
import { DEMO_STORE, webAddress } from '../../../domain/commerce/store/store-settings.ts';
import { API_END_POINT, IS_LIVE } from '../../core/environment.ts';

/** Turns stored addresses into those of web sites. Call it where `inject()` works. */
export function siteAddresses(): (stored: string | undefined) => string | undefined {
  // Both values are injected now and kept, so the returned function can be called at any later
  // time, even after an await.
  const [server, isLive] = [inject(API_END_POINT), inject(IS_LIVE)];
  // Outside a live system, an address that starts with DEMO_STORE is served by the app's own
  // server: its first character is dropped and the server's address put in front. On a live system
  // the stored address goes to webAddress unchanged.
  return (stored) => webAddress(stored?.startsWith(DEMO_STORE) && !isLive ? server + stored.slice(1) : stored);
}

/** Somebody else's site. It can't navigate the app's window, and is not told the app's address. */
@Component({
  selector: 'app-store-frame',
  imports: [TranslatePipe],
  template: `
    <!-- A new frame for each address, so that the browser's history gets no second entry. -->
    @for (site of sites(); track site) {
      <iframe
        [src]="site"
        [title]="name() | translate"
        referrerpolicy="no-referrer"
        sandbox="allow-scripts allow-same-origin allow-forms allow-popups allow-popups-to-escape-sandbox allow-downloads"
      ></iframe>
    } @empty {
      <p role="status">{{ 'ESTORE.NOT_SET_UP' | translate }}</p>
    }
  `,
  styles: `
    :host,
    iframe {
      display: block;
    }
    :host {
      border-radius: var(--surface-radius);
      overflow: hidden;
    }
    iframe {
      width: 100%;
      height: 100%;
      border: 0;
      /* A site that sets no background expects white, whatever the theme. */
      background: #fff;
    }
    p {
      padding: 40px 16px;
      color: var(--muted-text-color);
      text-align: center;
    }
  `,
})
export class StoreFrameComponent {
  readonly address = input<string>();
  readonly name = input.required<string>();
  readonly #sanitizer = inject(DomSanitizer);

  /**
   * A list of one address or none, because the template's loop makes a new iframe for each new
   * entry and shows the message for an empty list. The value is wrapped since Angular refuses a
   * plain string as an iframe's source. Each wrapping makes a new object, but a computed value is
   * kept until the address changes, so the frame isn't rebuilt in between.
   */
  protected readonly sites = computed(() => {
    const address = webAddress(this.address());
    return address ? [this.#sanitizer.bypassSecurityTrustResourceUrl(address)] : [];
  });
}
