import { Component, computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { MenuMatch } from '../../../domain/admin/config/menu-routes.ts';
import type { SubmenuItem } from '../../../domain/admin/config/menu.ts';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { appConfig } from '../../core/environment.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { MenuCounts } from '../../core/menu-counts.ts';
import { MenuNavigation } from '../../core/navigation/menu-navigation.ts';
import { tellParentWindow } from '../../core/navigation/parent-window.ts';
import { Screen } from '../../core/screen.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { HEART_RATE, MenuState } from '../menus/menu-state.ts';
import { AppVersionComponent } from './app-version.component.ts';
import { HeartRateListComponent } from './heart-rate-list.component.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { MapSettingsCopy } from '../../core/configuration/map-settings-copy.ts';

const MESSAGES = '/messages/messages/list';

/** The tab that stands out of a curved bar; there is none in a bar with an even number of tabs. */
export const raisedTab = (tabs: number): number | undefined => ({ 1: 0, 3: 1, 5: 2 })[tabs];

/** The tab bar on phones; the version and copyright line on wide windows. */
@Component({
  selector: 'app-footer',
  imports: [AppVersionComponent, HeartRateListComponent, TranslatePipe],
  templateUrl: './footer.component.html',
  styleUrl: './footer.component.scss',
  host: { '[class.phone]': 'phone()' },
})
export class FooterComponent {
  readonly #state = inject(MenuState);
  readonly #navigation = inject(MenuNavigation);
  readonly #events = inject(EventBusService);
  readonly #urls = inject(MediaUrls);
  protected readonly counts = inject(MenuCounts);
  protected readonly phone = inject(Screen).phoneFrame;

  protected readonly menuDataFooter = computed(() =>
    this.#state.footer().map((match) => ({ ...match, footerImage: this.#imageOf(match.entry) })),
  );
  protected readonly raised = computed(() => raisedTab(this.menuDataFooter().length));
  protected readonly circularFooter = computed(() => this.raised() !== undefined);
  readonly #tapped = signal<string | undefined>(undefined);
  /** The tab whose page is on its way. */
  readonly #opening = signal<string | undefined>(undefined);
  /** The tab of the open page. A page without a tab leaves the one that was tapped last. */
  protected readonly footerMenuHighlight = computed(() =>
    this.show() ? HEART_RATE : (this.#opening() ?? this.#openTab() ?? this.#tapped()),
  );
  readonly #openTab = computed(() => {
    const page = this.#state.current()?.entry.submenu_page.page_name;
    return this.menuDataFooter().find(({ entry }) => entry.submenu_page.page_name === page)?.entry.navigation_path;
  });
  /** The heart-rate list. */
  protected readonly show = signal(false);
  #toggleClicked = false;

  protected readonly currentYear = new Date().getFullYear();
  protected readonly home = appConfig.domainUrl;

  constructor() {
    const [look, mapSettings] = [inject(EnterpriseLook), inject(MapSettingsCopy)];
    effect(() => {
      look.storedSettings();
      untracked(() => void mapSettings.getEnterpriseData());
    });
    const toggles = this.#events.subscribe('TOGGLE', () => {
      if (this.show() && !this.#toggleClicked) this.show.set(false);
      else this.#toggleClicked = false;
    });
    inject(DestroyRef).onDestroy(() => toggles.unsubscribe());
  }

  async navigation({ menu, entry }: MenuMatch): Promise<void> {
    const path = entry.navigation_path;
    if (this.#navigation.opensOutside(path)) return;
    tellParentWindow('displayView');
    LocalStorageUtils.storeValue(storageKeysEnum.SUBMENU_BACK, 'submenuback');
    tellParentWindow('local-event');
    this.#tapped.set(path);
    this.#events.publish(eventTopicsEnum.sidebarUpdate, entry);
    this.#events.publish(eventTopicsEnum.facilityTypesUpdate, entry);
    LocalStorageUtils.storeValue(storageKeysEnum.MENU_CLICK_ITEM, entry);
    if (path === HEART_RATE) {
      this.#toggleClicked = true;
      this.show.update((open) => !open);
      return;
    }
    this.#opening.set(path);
    const page = path === MESSAGES ? '/messages/chatsummary' : path;
    try {
      await this.#navigation.openPage(page, menu._id, entry);
    } finally {
      this.#opening.update((opening) => (opening === path ? undefined : opening));
    }
  }

  #imageOf({ menu_image }: SubmenuItem): string | null {
    return menu_image?.file_path && menu_image.name
      ? this.#urls.checkLocalMobileDataImages(menu_image.file_path, menu_image.name)
      : null;
  }
}
