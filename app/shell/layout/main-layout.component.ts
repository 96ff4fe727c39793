import { A11yModule } from '@angular/cdk/a11y';
import { Component, computed, DestroyRef, effect, inject, signal } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { stepsOf } from '../../../domain/admin/config/menu-routes.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { CHAT_BOT } from '../../core/environment.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { MissingPageCode } from '../../core/navigation/missing-page-code.ts';
import { Screen } from '../../core/screen.ts';
import { SessionWatch } from '../../core/session/session-watch.ts';
import { UiSettingsInUse } from '../../core/session/ui-settings-in-use.ts';
import { FooterComponent } from '../footer/footer.component.ts';
import { EnterpriseSwitch } from '../header/enterprise-switch.ts';
import { HeaderCounts } from '../header/header-counts.ts';
import { HeaderMobComponent } from '../header/header-mob.component.ts';
import { HeaderState } from '../header/header-state.ts';
import { HeaderWebComponent } from '../header/header-web.component.ts';
import { SignedInPerson } from '../header/signed-in-person.ts';
import { MenuState } from '../menus/menu-state.ts';
import { SidebarMenuMobComponent } from '../menus/sidebar-menu-mob.component.ts';
import { SidebarMenuWebComponent } from '../menus/sidebar-menu-web.component.ts';
import { SubMenuComponent } from '../menus/sub-menu.component.ts';
import { ChatBotComponent } from './chat-bot.component.ts';
import { NotificationToastComponent } from './notification-toast.component.ts';
import { PageMotion } from './page-motion.ts';
import { ScrollVanish } from './scroll-vanish.ts';

/** A viewport that shrinks by more than this has the keyboard open, not a browser bar. */
const KEYBOARD_HEIGHT = 150;

/** The frame around all pages that need a session. It changes between its phone and its web form with the window. */
@Component({
  selector: 'app-main-layout',
  imports: [
    A11yModule,
    ChatBotComponent,
    FooterComponent,
    HeaderMobComponent,
    HeaderWebComponent,
    NotificationToastComponent,
    RouterOutlet,
    SidebarMenuMobComponent,
    SidebarMenuWebComponent,
    SubMenuComponent,
    TranslatePipe,
  ],
  providers: [EnterpriseSwitch, HeaderCounts, HeaderState, MenuState, PageMotion, ScrollVanish, SignedInPerson],
  templateUrl: './main-layout.component.html',
  styleUrl: './main-layout.component.scss',
  host: {
    '[class.phone]': 'mobileWindow()',
    '[style.--picture]': 'backGroundImageDisplay()',
    '(document:click)': 'events.publish("TOGGLE")',
    '(window:custom-event)': 'followSideMenu()',
    '(document:keydown.escape)': 'closeSidebar()',
  },
})
export class MainLayoutComponent {
  protected readonly state = inject(MenuState);
  protected readonly events = inject(EventBusService);
  protected readonly vanish = inject(ScrollVanish);
  protected readonly motion = inject(PageMotion);
  protected readonly mobileWindow = inject(Screen).phoneFrame;
  protected readonly isChatbotEnabled = inject(CHAT_BOT) !== undefined;
  readonly #look = inject(EnterpriseLook);
  protected readonly backGroundImageDisplay = computed(() => `url("${this.#look.getBackGroundImage()}")`);
  readonly #menus = computed(() => this.#look.storedSettings()?.menu_display_settings);
  protected readonly isSidebarMenuEnabled = computed(() => this.#menus()?.is_sidebar_menu_enabled === true);
  protected readonly isTopMenuEnabled = computed(() => this.#menus()?.is_top_menu_enabled === true);
  /** A page that takes the whole width says so in the storage, and fires "custom-event". */
  protected readonly isSideMenuHidden = signal(false);
  /** The phone sidebar is open. */
  protected readonly toggled = signal(false);

  /** On phones one conversation takes the whole screen. */
  protected readonly ischardetailspage = computed(
    () => this.mobileWindow() && stepsOf(this.state.address())[2] === 'chatdetails',
  );

  protected readonly hasSidebar = computed(() => this.isSidebarMenuEnabled() && !this.isSideMenuHidden());

  constructor() {
    // Left behind by a window that was closed on a page without the sidebar.
    LocalStorageUtils.removeValue(storageKeysEnum.SIDEMENU);
    const { classList } = document.body;
    if (['iPhone', 'iPad'].includes(stored(storageKeysEnum.DEVICE_NAME) ?? '')) classList.add('ios-popup');
    classList.add('perfect-scrollbar-on');
    inject(MissingPageCode);
    void inject(UiSettingsInUse).catchUp();
    const watch = inject(SessionWatch).start();
    // Some keyboards shrink the window, others only what can be seen of it.
    let [width, tallest] = [innerWidth, innerHeight];
    const keyboard = () => {
      const seen = visualViewport!.height * visualViewport!.scale;
      tallest = innerWidth === width ? Math.max(tallest, innerHeight) : innerHeight;
      width = innerWidth;
      const isTyping = document.activeElement?.matches('input, textarea, [contenteditable]');
      const full = isTyping ? tallest : innerHeight;
      classList.toggle('keyboard-is-open', this.mobileWindow() && full - seen > KEYBOARD_HEIGHT);
    };
    visualViewport?.addEventListener('resize', keyboard);
    effect(() => {
      if (!this.mobileWindow()) this.toggled.set(false);
      LocalStorageUtils.storeValue(storageKeysEnum.INNER_WIDTH, window.innerWidth);
    });
    effect(() => classList.toggle('nav-open', this.toggled()));
    inject(DestroyRef).onDestroy(() => {
      watch.unsubscribe();
      visualViewport?.removeEventListener('resize', keyboard);
      classList.remove('ios-popup', 'perfect-scrollbar-on', 'keyboard-is-open', 'nav-open', 'sidebar-mini');
    });
  }

  protected followSideMenu(): void {
    this.isSideMenuHidden.set(stored(storageKeysEnum.SIDEMENU) === 'hide');
  }

  protected closeSidebar(): void {
    this.toggled.set(false);
  }

  /** Focuses the content without changing the URL. */
  protected skip(event: Event, content: HTMLElement): void {
    event.preventDefault();
    content.focus();
  }
}
