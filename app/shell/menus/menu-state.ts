import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type ActivatedRouteSnapshot, NavigationEnd, Router, RoutesRecognized } from '@angular/router';
import { filter } from 'rxjs';
import { openItem } from '../../../domain/admin/config/record-entries.ts';
import { matchPage, matchRoute, matchRules, type MenuMatch } from '../../../domain/admin/config/menu-routes.ts';
import {
  joinedEntries,
  menuRules,
  menusOfType,
  type MenuRights,
  type MenuRule,
  type ShownMenu,
  visibleEntries,
} from '../../../domain/admin/config/menu-rules.ts';
import type { MenuItem, SubmenuItem } from '../../../domain/admin/config/menu.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { profileMenuPagesEnum } from '../../../domain/constants/vocabulary.ts';
import { MenuService } from '../../core/configuration/menu-service.ts';
import { ConnectionService } from '../../core/connection.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { MenuNavigation } from '../../core/navigation/menu-navigation.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import { session } from '../../core/session/session.ts';
import { SharedService } from '../../core/shared-service.ts';

/** Entries that open no page of their own. */
const WITHOUT_PAGE: readonly string[] = [profileMenuPagesEnum.LOGIN, profileMenuPagesEnum.CHANGE_API_END_POINT];

/** The footer tab with this path opens the heart-rate list instead of a page. */
export const HEART_RATE = '/iot/publish';

/** The page whose records the open route shows, and the page that it belongs to when the menus don't have it. */
function pagesAt(route: ActivatedRouteSnapshot): readonly (string | undefined)[] {
  const { kind } = route.data as { readonly kind?: { readonly page: string; readonly rightsPage?: string } };
  return route.firstChild ? pagesAt(route.firstChild) : [kind?.page, kind?.rightsPage];
}

const isDrawer = (menu: MenuItem) => menu.menu_type.at(-1)?.lookup_name === 'DRAWER';

/** The enterprise's menus as the signed-in person sees them, and where among them the open page is. */
@Injectable()
export class MenuState {
  readonly #service = inject(MenuService);
  readonly #navigation = inject(MenuNavigation);
  readonly #roleRights = inject(RightsService);
  readonly #screen = inject(Screen);
  readonly #notifier = inject(SharedService);
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);
  /** At first those of the last visit, so that the page keeps its place while they are read again. */
  readonly #menus = signal(session.menus);
  #isRead = false;
  readonly #rights: MenuRights = {
    path: (path, pageName) => this.#roleRights.getRoleFlagFromJson(path, pageName),
    entry: (menuId, submenuId) => this.#roleRights.getRoleBasedMenuFlagFromJson(menuId, submenuId),
  };

  /** The menus have been read, or can't be. */
  readonly ready = signal(false);
  readonly address = signal(this.#router.currentNavigation()?.finalUrl?.toString() ?? this.#router.url);
  readonly #pages = signal(pagesAt(this.#router.routerState.snapshot.root));
  readonly #device = computed(() => (this.#screen.phoneFrame() ? menuRules.phone : menuRules.web));
  /** Without the pages about one record, which only the sub-menu bar can open. */
  readonly drawers = computed(() =>
    this.#shown(menusOfType(this.#menus(), 'DRAWER'), this.#device())
      .map(({ menu, entries }) => ({ menu, entries: entries.filter((entry) => !entry.parent_submenu_id) }))
      .filter(({ entries }) => entries.length),
  );
  /** Of several, the web header shows the first and the phone header the last. */
  readonly profile = computed(() =>
    joinedEntries(
      this.#shown(menusOfType(this.#menus(), 'HEADER'), menuRules.profile),
      'HEADER',
      this.#screen.phoneFrame() ? -1 : 0,
    ),
  );
  readonly footer = computed(() =>
    joinedEntries(this.#shown(menusOfType(this.#menus(), 'FOOTER'), menuRules.footer), 'FOOTER'),
  );

  /** The entry that the open page belongs to. */
  readonly current = computed(() => this.#entryOf(this.address(), this.#menus()));
  readonly title = computed(() => {
    const match = this.current();
    if (!match) return '';
    return isDrawer(match.menu) ? match.menu.menu_display_name : match.entry.submenu_display_name;
  });

  constructor() {
    void this.read();
    // The page that is about to be built reads its menu entry's name.
    this.#remember(this.address());
    const back = inject(ConnectionService)
      .monitor()
      .pipe(filter((online) => online && !this.#isRead));
    back.pipe(takeUntilDestroyed()).subscribe(() => void this.read());
    // Anyone who edits menus or pages sees the result at once, and anyone who gets another user type.
    const edited = inject(PageNavigation).currentEvent.pipe(
      filter((module) => module === 'configoptions' || module === 'usertypes'),
    );
    edited.pipe(takeUntilDestroyed()).subscribe(() => void this.read());
    this.#router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof RoutesRecognized) {
        this.#pages.set(pagesAt(event.state.root));
        this.#remember(event.urlAfterRedirects);
      }
      if (event instanceof NavigationEnd) this.address.set(event.urlAfterRedirects);
    });
  }

  async read(): Promise<void> {
    const isPlatform = session.enterpriseId === 0;
    try {
      const menus = await this.#service.serverMenuJsonFromAssets(isPlatform ? 0 : session.selectedEnterpriseId);
      LocalStorageUtils.storeValue(storageKeysEnum.MENU_DATA, menus);
      await this.#roleRights.catchUp();
      this.#menus.set(menus);
      this.#isRead = true;
    } catch (error) {
      this.#logger.setLoggerError('MenuState', 'getMenu', error);
    }
    this.ready.set(true);
  }

  /** The same page in the sidebars, also when it was opened from a tab. */
  readonly inSidebar = computed(() => {
    const match = this.current();
    return match && isDrawer(match.menu)
      ? match
      : this.#entryOf(this.address().split('?')[0]!, this.#menus().filter(isDrawer));
  });
  /** The sidebar menu of the open page, when there is more to choose from in it. */
  readonly barMenu = computed(() => {
    const menu = this.inSidebar()?.menu;
    return menu && this.bar(menu).length > 1 ? menu : undefined;
  });

  /** What the sub-menu bar lists of a menu. */
  bar(menu: MenuItem): readonly SubmenuItem[] {
    return this.#shown([menu], this.#screen.phoneFrame() ? menuRules.phoneBar : menuRules.web)[0]!.entries;
  }

  /** Stores the current menu entry for pages and other menus, however the page was reached. */
  #remember(url: string): void {
    const match = this.#entryOf(url, this.#menus());
    // A page without an entry must not take the name of the last one.
    const item = match && openItem(match.entry.dropdown_menu ?? [], url);
    this.#notifier.setSubMenuDisplayName(item?.dropdown_menu_display_name ?? match?.entry.submenu_display_name ?? '');
    if (match) this.#navigation.remember(match.menu, match.entry);
  }

  /** The query names the chosen entry, since several may lead to the same page. */
  #entryOf(url: string, menus: readonly MenuItem[]): MenuMatch | undefined {
    const { queryParams } = this.#router.parseUrl(url);
    const menu = menus.find(({ _id }) => String(_id) === queryParams['selectedMenuId']);
    const entry = menu?.submenu.find(({ submenu_id }) => String(submenu_id) === queryParams['selectedSubMenuId']);
    if (menu && entry) return { menu, entry };
    const rule = this.#screen.phoneFrame() ? matchRules.phoneTitle : matchRules.webTitle;
    return matchRoute(menus, url, rule) ?? matchPage(menus, this.#pages(), rule);
  }

  #shown(menus: readonly MenuItem[], rule: MenuRule): ShownMenu[] {
    const acts = ({ submenu_page, navigation_path }: SubmenuItem) =>
      WITHOUT_PAGE.includes(submenu_page.page_name) || (rule === menuRules.footer && navigation_path === HEART_RATE);
    return menus.map((menu) => ({
      menu,
      entries: visibleEntries(menu, rule, this.#rights).filter(
        (entry) => acts(entry) || this.#navigation.leads(entry.navigation_path),
      ),
    }));
  }
}
