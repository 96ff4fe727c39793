import { inject, Injectable } from '@angular/core';
import { type Params, Router, type Routes, UrlSegment, UrlSegmentGroup } from '@angular/router';
import { stepsOf } from '../../../domain/admin/config/menu-routes.ts';
import { externalUrl } from '../../../domain/admin/config/menu-rules.ts';
import type { MenuItem, SubmenuItem } from '../../../domain/admin/config/menu.ts';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { EventBusService } from '../event-bus.ts';
import { LocalStorageUtils } from '../local-storage.ts';
import { SharedService } from '../shared-service.ts';
import { isWideChat } from './chat-opener.ts';
import { PageNavigation } from './page-navigation.ts';

const { removeValue, storeValue } = LocalStorageUtils;

const MESSAGES = '/messages/messages/list';

/** What menus do with a tap, apart from opening the page. */
export const menuTaps = {
  topMenu: { stores: true, summary: false },
  sidebarMenu: { stores: true, summary: false },
  sidebarEntry: { stores: false, summary: false },
  phoneMenu: { stores: true, summary: true },
  phoneEntry: { stores: false, summary: true },
} as const;
export type MenuTap = keyof typeof menuTaps;

const knows = (routes: Routes, steps: UrlSegment[]): boolean =>
  routes.some((route) => {
    // A redirect does not count as a page.
    if (route.redirectTo !== undefined) return false;
    if (route.matcher) return route.matcher(steps, new UrlSegmentGroup(steps, {}), route) !== null;
    return route.path === '' ? knows(route.children ?? [], steps) : route.path?.split('/')[0] === steps[0]?.path;
  });

/** Opens menu entries, and stores the selection for pages and other menus. */
@Injectable({ providedIn: 'root' })
export class MenuNavigation {
  readonly #router = inject(Router);
  readonly #pages = inject(PageNavigation);
  readonly #events = inject(EventBusService);
  readonly #notifier = inject(SharedService);

  async openEntry(menu: MenuItem, entry: SubmenuItem, tap: MenuTap): Promise<void> {
    if (this.opensOutside(entry.navigation_path)) return;
    if (menuTaps[tap].stores) this.storeSelectedMemuData(menu, entry);
    const summary = menuTaps[tap].summary && entry.navigation_path === MESSAGES && !isWideChat();
    if (summary) this.#pages.changeMessage('Messages');
    await this.openPage(summary ? '/messages/chatsummary' : entry.navigation_path, menu._id, entry);
  }

  /** Opens an address outside the app in a window of its own, and tells whether it was one. The selection stays. */
  opensOutside(path: string): boolean {
    const url = externalUrl(path);
    if (url) window.open(url, '_blank', 'noopener');
    return !!url;
  }

  /** Opens a page as the entry's: its header shows the entry's name, and the query says where it was opened from. */
  async openPage(
    path: string,
    menuId: number,
    entry: SubmenuItem,
    clearCache = false,
    viewKey = 'default_view',
  ): Promise<void> {
    this.#notifier.setSubMenuDisplayName(entry.submenu_display_name);
    await this.#pages.redirectToUrl(path.split('/'), clearCache, false, this.query(menuId, entry, viewKey));
  }

  query(menuId: number, entry: SubmenuItem, viewKey = 'default_view'): Params {
    return { [viewKey]: entry.default_view, selectedMenuId: menuId, selectedSubMenuId: entry.submenu_id };
  }

  storeSelectedMemuData(menu: MenuItem, entry: SubmenuItem): void {
    this.remember(menu, entry);
    this.#events.publish(eventTopicsEnum.sidebarUpdate, menu);
    this.#events.publish(eventTopicsEnum.facilityTypesUpdate, menu);
    removeValue(storageKeysEnum.SUBMENU_BACK);
  }

  remember({ submenu: _, ...menu }: MenuItem, entry: SubmenuItem): void {
    storeValue(storageKeysEnum.SELECTED_MENU, { ...menu, isTopMenuClicked: true });
    storeValue(storageKeysEnum.MENU_CLICK_ITEM, entry);
  }

  /** Whether this build has a route for the path: an older build can receive entries of newer pages. */
  leads(path: string): boolean {
    if (externalUrl(path)) return true;
    const steps = stepsOf(path).filter(Boolean);
    return (
      steps.length > 0 &&
      knows(
        this.#router.config,
        steps.map((step) => new UrlSegment(step, {})),
      )
    );
  }
}
