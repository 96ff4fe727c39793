import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored } from '../../core/local-storage.ts';
import { tellParentWindow } from '../../core/navigation/parent-window.ts';
import { Platform } from '../../core/platform/platform.ts';
import { MenuState } from '../menus/menu-state.ts';
import { SubMenuComponent } from '../menus/sub-menu.component.ts';
import { DropPanelComponent } from './drop-panel.component.ts';
import { EnterpriseSwitch } from './enterprise-switch.ts';
import { HeaderActionsComponent } from './header-actions.component.ts';
import { HeaderState } from './header-state.ts';
import { PageSearchComponent } from './page-search.component.ts';
import { ProfileMenuComponent } from './profile-menu.component.ts';
import { SignedInPerson } from './signed-in-person.ts';

/** The sidebar's width, with and without its labels. */
const SIDEBAR_WIDTH = { mini: 40, full: 154 };

/** The bar of phones and small tablets. Its title opens the other pages of the same menu. */
@Component({
  selector: 'app-header-mob',
  imports: [
    DropPanelComponent,
    HeaderActionsComponent,
    PageSearchComponent,
    ProfileMenuComponent,
    SubMenuComponent,
    TranslatePipe,
  ],
  template: `
    <div class="bar" [class.ios]="IsiOS">
      <button
        type="button"
        class="menu"
        [attr.aria-label]="'SHELL.MENU' | translate"
        aria-haspopup="dialog"
        [attr.aria-expanded]="toggled()"
        (click)="sidebarToggle()"
      >
        <i class="fas fa-bars" aria-hidden="true"></i>
      </button>
      @if (state.barMenu(); as menu) {
        <app-drop-panel class="title" [label]="title()" #pages>
          <strong>{{ title() }}</strong> <i class="fas fa-chevron-down" aria-hidden="true"></i>
          <ng-template #panel>
            <app-sub-menu [menu]="menu" [phone]="true" (hideSubMenu)="pages.close()" />
          </ng-template>
        </app-drop-panel>
      } @else {
        <strong class="title">{{ title() }}</strong>
      }
      @if (!toggled()) {
        <app-page-search />
      }
      <app-header-actions />
      @if (!person.isGuestUser) {
        <app-profile-menu />
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      margin-inline: calc(-1 * env(safe-area-inset-left)) calc(-1 * env(safe-area-inset-right));
      padding: env(safe-area-inset-top) env(safe-area-inset-right) 0 env(safe-area-inset-left);
      color: var(--header-text-color);
      box-shadow: 0 1px 0 var(--line-color);
      background:
        linear-gradient(color-mix(in srgb, var(--header-bg-color) 94%, transparent) 0 0),
        var(--picture) center / cover,
        var(--header-bg-color);
    }
    .bar {
      position: relative;
      display: flex;
      align-items: center;
      height: 52px;
      padding: 0 4px;
    }
    .menu {
      width: 44px;
      height: 44px;
      border: 0;
      border-radius: var(--radius);
      background: none;
      color: inherit;
      font-size: min(1.125rem, 22px);
      cursor: pointer;
    }
    .menu:focus-visible {
      outline-color: currentcolor;
      outline-offset: -2px;
    }
    .title {
      /* Large letters still fit the bar. */
      font-size: min(var(--header-title-text-size), max(12px, 15vw - 42px));
      flex: 1;
      min-width: 0;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    strong.title {
      padding-inline-start: 8px;
    }
    .title strong {
      overflow: hidden;
      text-overflow: ellipsis;
    }
    .title i {
      font-size: min(0.6875rem, 14px);
    }
    .ios .title {
      text-align: center;
    }
  `,
  host: { '[style.--picture]': 'header.background' },
})
export class HeaderMobComponent {
  protected readonly header = inject(HeaderState);
  protected readonly person = inject(SignedInPerson);
  protected readonly state = inject(MenuState);
  readonly #enterprises = inject(EnterpriseSwitch);
  protected readonly IsiOS = inject(Platform).is('ios');
  readonly navbarTitle = input('');
  /** The sidebar is open. */
  readonly toggled = input(false);
  readonly toggle = output<void>();

  protected readonly title = computed(() => this.navbarTitle() || this.#enterprises.naventerpriseShortName());

  protected sidebarToggle(): void {
    this.menuhideshow();
    this.toggle.emit();
  }

  /** Embedding pages use this to make room for the sidebar. */
  menuhideshow(): void {
    tellParentWindow('menuhideshow');
    const isMini = document.body.classList.toggle('sidebar-mini');
    const footer = document.getElementById('footer-width');
    const width = Number(stored(storageKeysEnum.INNER_WIDTH) ?? window.innerWidth);
    if (footer) footer.style.width = `${width - (isMini ? SIDEBAR_WIDTH.mini : SIDEBAR_WIDTH.full)}px`;
  }
}
