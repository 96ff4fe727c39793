/*
 * Draws the phone's navigation drawer: a top button for the person's accounts, the menu list with
 * shop and back links, and a footer. What the button shows is read from shared header services,
 * while the shop address is fetched by the component itself when it is built. The drawer does not
 * close itself. It emits opened whenever the list, the back links or the top button report a
 * choice, and leaves the reaction to its parent.
 */
import { Component, inject, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type StoreSettings, webAddress } from '../../../domain/commerce/store/store-settings.ts';
import { firstValueFrom } from 'rxjs';
import { ConfigOptionsService } from '../../core/configuration/config-options-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { session } from '../../core/session/session.ts';
import { EnterpriseSwitch } from '../header/enterprise-switch.ts';
import { HeaderState } from '../header/header-state.ts';
import { PersonPictureComponent } from '../header/person-picture.component.ts';
import { SignedInPerson } from '../header/signed-in-person.ts';
import { AppVersionComponent } from '../footer/app-version.component.ts';
import { MenuListComponent } from './menu-list.component.ts';
import { BackLinksComponent } from './back-links.component.ts';

/** The phone's navigation drawer. */
@Component({
  selector: 'app-sidebar-menu-mob',
  imports: [AppVersionComponent, MenuListComponent, PersonPictureComponent, TranslatePipe, BackLinksComponent],
  template: `
    <button type="button" class="top" [disabled]="person.isGuestUser" (click)="openAccounts()">
      <img [src]="header.sidebarTopImage()" alt="" />
      <span class="names">
        <strong>{{ enterprises.naventerpriseShortName() }}</strong>
        @if (!person.isGuestUser) {
          <span>{{ person.loginUserFullName() }}</span>
        }
      </span>
      @if (!person.isGuestUser) {
        <app-person-picture />
      }
    </button>
    <nav [attr.aria-label]="'SHELL.MENU' | translate">
      <app-menu-list device="phone" (opened)="opened.emit()" />
      @if (getEntEstoreurl(); as url) {
        <a class="store" [href]="url" target="_blank" rel="noopener">
          <i class="fas fa-store" aria-hidden="true"></i> {{ 'COMMON_PAGE_TITLES.ESTORE' | translate }}
        </a>
      }
      <app-back-links (opened)="opened.emit()" />
    </nav>
    <footer>
      © {{ currentYear }} {{ 'COMMON_BLOCK_TITLES.COPYRIGHT_COMPANY' | translate }}
      <div><app-version /></div>
    </footer>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 100%;
    }
    .top {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      padding: calc(12px + env(safe-area-inset-top)) 16px 12px;
      border: 0;
      background: var(--header-bg-color);
      color: var(--header-text-color);
      text-align: start;
      cursor: pointer;
    }
    .top:focus-visible {
      outline-color: currentcolor;
      outline-offset: -4px;
    }
    .top:disabled {
      cursor: default;
    }
    img {
      width: 40px;
      height: 40px;
      object-fit: contain;
    }
    .names {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-width: 0;
    }
    .names > * {
      overflow-wrap: anywhere;
    }
    .names span {
      font-size: 0.8125rem;
    }
    nav {
      flex: 1;
      padding: 8px;
    }
    .store {
      display: flex;
      align-items: center;
      gap: 12px;
      min-height: 44px;
      padding: 8px 12px;
      color: var(--sidebar-menu-link-color);
      text-decoration: none;
    }
    .store i {
      width: 20px;
      text-align: center;
    }
    footer {
      padding: 12px 16px calc(12px + env(safe-area-inset-bottom));
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
  `,
})
export class SidebarMenuMobComponent {
  protected readonly header = inject(HeaderState);
  protected readonly person = inject(SignedInPerson);
  protected readonly enterprises = inject(EnterpriseSwitch);
  readonly #options = inject(ConfigOptionsService);
  readonly #logger = inject(LoggerService);
  /**
   * Passed on from the menu list and the back links, and emitted by openAccounts(). The shop link
   * does not emit it, since that opens in a new tab and the app stays where it is.
   */
  readonly opened = output<void>();
  /**
   * Read once when the component is built, so a drawer that lives past New Year keeps the old
   * year.
   */
  protected readonly currentYear = new Date().getFullYear();
  /**
   * Written only by getUrl(). The template tests it before it draws the shop link, so the link
   * appears by itself once the settings have arrived.
   */
  protected readonly getEntEstoreurl = signal('');

  constructor() {
    // A constructor can't wait for the request. Dropping the promise leaves no unhandled
    // rejection, because getUrl() catches its own errors.
    void this.getUrl();
  }

  /**
   * Tells the parent first and then asks for the popup, whose promise goes back to the caller. The
   * template disables the button for guests, so they don't get here by a click.
   */
  openAccounts(): Promise<void> {
    this.opened.emit();
    return this.header.presentStatusPopup();
  }

  /** The enterprise's own shop, when it has one. */
  async getUrl(): Promise<void> {
    try {
      // The enterprise is read at the moment of the call, and nothing here repeats the call when
      // another one is selected. firstValueFrom rejects if the stream completes without a value,
      // which also ends in the catch below.
      const { rows } = await firstValueFrom(this.#options.getAll('estoreSettings', session.selectedEnterpriseId));
      // The last row counts: of two rows the second is used. With no rows at(-1) gives undefined,
      // and the optional chaining carries that through to the fallback. Partial, because the
      // stored JSON may lack parts.
      const settings = rows.at(-1)?.configoption_json as Partial<StoreSettings> | undefined;
      this.getEntEstoreurl.set(webAddress(settings?.estoreConfigOptions?.enterprise_estore_url) ?? '');
    } catch (error) {
      // Only logged: the signal keeps its value and the rest of the drawer works without the shop.
      this.#logger.setLoggerError('SidebarMenuMobComponent', 'getUrl', error);
    }
  }
}
