/*
 * Shows the entries of one menu as a bar, with the selected entry's drop-down items below. The
 * lists are derived from MenuState, so they follow the address and the open page, while events on
 * the bus may replace the drop-down items for a while. Clicks go through choose() or chooseItem(),
 * which leave modified clicks to the browser and otherwise navigate within the app.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { Router } from '@angular/router';
import { NgTemplateOutlet } from '@angular/common';
import { TranslatePipe } from '@ngx-translate/core';
import { externalUrl } from '../../../domain/admin/config/menu-rules.ts';
import type { DropdownMenuItem, MenuItem, SubmenuItem } from '../../../domain/admin/config/menu.ts';
import {
  isListedBeside,
  itemsOf,
  openItem,
  recordEntries,
  recordItems,
  type Waiting,
  withRecordId,
} from '../../../domain/admin/config/record-entries.ts';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { profileMenuPagesEnum } from '../../../domain/constants/vocabulary.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { MenuNavigation } from '../../core/navigation/menu-navigation.ts';
import { AppRouteReuseStrategy } from '../../core/navigation/route-reuse.ts';
import { session } from '../../core/session/session.ts';
import { PagesBelowTitle } from '../../framework/header/pages-below-title.ts';
import { HeaderState } from '../header/header-state.ts';
import { MenuState } from './menu-state.ts';
import { SignOut } from './sign-out.ts';

/**
 * Bus topic that carries the drop-down items of a clicked entry. Each living instance of this
 * component listens to it, the one that published included.
 */
const OPEN_DROPDOWN = 'selfupdate';
/** The ends of the bar fade where it goes on. */
const FADE = 48;
const { MY_PROFILE, SUBSCRIBE_ENTERPRISES, CHANGE_API_END_POINT } = profileMenuPagesEnum;

/** The entries of the chosen menu, and under the selected one its pages about the open record. */
@Component({
  selector: 'app-sub-menu',
  imports: [NgTemplateOutlet, TranslatePipe],
  templateUrl: './sub-menu.component.html',
  styleUrl: './sub-menu.component.scss',
  host: { '[class.phone]': 'phone()', '[hidden]': 'isEmpty()' },
})
export class SubMenuComponent {
  readonly #state = inject(MenuState);
  readonly #navigation = inject(MenuNavigation);
  readonly #events = inject(EventBusService);
  readonly #kept = inject(AppRouteReuseStrategy);
  readonly #header = inject(HeaderState);
  readonly #signOut = inject(SignOut);
  readonly #router = inject(Router);
  readonly #below = inject(PagesBelowTitle).entries;

  readonly menu = input.required<MenuItem>();
  readonly phone = input(false);
  /** An open sidebar has the menu's entries: only pages of the open record are left that nothing else leads to. */
  readonly besideSidebar = input(false);
  readonly submenuclick = output<string>();
  readonly hideSubMenu = output<void>();

  readonly #chosen = computed(() => this.#state.inSidebar()?.entry);
  /**
   * Reads the address as well as the menu, so the entries are worked out again after each
   * navigation.
   */
  readonly #entries = computed(() => {
    const chosen = this.#chosen();
    const listed = this.#state.bar(this.menu()).filter((entry) => isListedBeside(entry, chosen));
    return recordEntries(listed, chosen, this.#state.address());
  });
  protected readonly subMenuItems = computed(() => {
    if (!this.besideSidebar()) return this.#entries();
    const below = this.#below().map(({ submenu_id }) => submenu_id);
    // Keeps entries that have a parent, carry no state and are not already listed below the title.
    // Entry 12 under parent 5 stays when the title lists 9, and goes when it lists 12.
    return this.#entries().filter(
      ({ parent_submenu_id, submenu_id, class: state }) => parent_submenu_id && !state && !below.includes(submenu_id),
    );
  });
  /**
   * Matched by page and display name instead of object identity, so it still finds the entry if
   * recordEntries() returns copies. The name tells apart two entries that lead to the same page.
   */
  protected readonly selected = computed(() => {
    const chosen = this.#chosen();
    return this.#entries().find(
      (entry) =>
        entry.submenu_page.page_id === chosen?.submenu_page.page_id &&
        entry.submenu_display_name === chosen.submenu_display_name,
    );
  });
  /**
   * Writable, because the bus listeners replace its value. What they set lasts until the selected
   * entry or the address changes, and then the items are derived anew.
   */
  protected readonly dropDownSubMenu = linkedSignal<readonly Waiting<DropdownMenuItem>[]>(() =>
    recordItems(this.selected()?.dropdown_menu ?? [], this.#state.address()),
  );
  protected readonly active = computed(() => openItem(this.dropDownSubMenu(), this.#state.address()));
  protected readonly selectedPages = computed(() =>
    this.dropDownSubMenu().filter((item) => !this.besideSidebar() || !item.class),
  );
  /**
   * Hides the host element. Without a sidebar beside it the bar stays, even with nothing to list.
   */
  protected readonly isEmpty = computed(
    () => this.besideSidebar() && !this.subMenuItems().length && !this.selectedPages().length,
  );

  constructor() {
    const listeners = [
      this.#events.subscribe(eventTopicsEnum.sidebarUpdate, () => this.dropDownSubMenu.set([])),
      this.#events.subscribe<Waiting<DropdownMenuItem>[]>(OPEN_DROPDOWN, (items) => this.dropDownSubMenu.set(items)),
    ];
    // The subscriptions belong to the bus and not to this component, so they must be ended here,
    // or a destroyed bar would go on receiving items.
    inject(DestroyRef).onDestroy(() => listeners.forEach((listener) => listener.unsubscribe()));

    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      // The value is not used. Reading it makes the effect run again when the selection changes.
      this.selected();
      // Only the bar scrolls: scrollIntoView would move the page too.
      const [bar, current] = [host.querySelector('ul'), host.querySelector('[aria-current]')];
      if (!bar || !current) return;
      const [outer, inner] = [bar.getBoundingClientRect(), current.getBoundingClientRect()];
      // At most one of the two terms moves the bar if the entry and its fades fit in it. In a bar
      // from 0 to 300, an entry from 280 to 340 scrolls by 340 + 48 - 300 = 88, and one from 20 to
      // 80 by 20 - 48 = -28.
      bar.scrollLeft += Math.max(0, inner.right + FADE - outer.right) + Math.min(0, inner.left - FADE - outer.left);
    });
  }

  /**
   * Drop-down items without a submenu_id take that of the selected entry, so MenuState finds the
   * entry they belong to by the query. External addresses are returned without these parameters.
   */
  protected href(entry: { navigation_path: string; default_view: string; submenu_id?: number }): string {
    const queryParams = {
      default_view: entry.default_view,
      selectedMenuId: this.menu()._id,
      selectedSubMenuId: entry.submenu_id ?? this.selected()?.submenu_id,
    };
    return (
      externalUrl(entry.navigation_path) ??
      this.#router.createUrlTree([entry.navigation_path], { queryParams }).toString()
    );
  }

  /** Disabled entries ignore clicks. */
  protected choose(event: MouseEvent, entry: Waiting<SubmenuItem>): void {
    // Returns before preventDefault(), so that the browser can open the link's href in a new tab
    // or window.
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    if (entry.class !== 'disabled') void this.subMenuNavigation(entry);
  }

  protected chooseItem(event: MouseEvent, item: Waiting<DropdownMenuItem>): void {
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    if (item.class === 'disabled') return;
    this.hideSubMenu.emit();
    // The same address as in the link, so a plain click and a new tab lead to the same page. If
    // opensOutside() returns true, the router stays out of it.
    if (!this.#navigation.opensOutside(item.navigation_path)) void this.#router.navigateByUrl(this.href(item));
  }

  async subMenuNavigation(entry: SubmenuItem): Promise<void> {
    // An outside link ends here: no entry is stored, no drop-down items are published and
    // submenuclick is not emitted.
    if (this.#navigation.opensOutside(entry.navigation_path)) return this.hideSubMenu.emit();
    LocalStorageUtils.storeValue(storageKeysEnum.MENU_CLICK_ITEM, entry);
    // Sent before the navigation, so the items of the clicked entry show at once. The listener in
    // the constructor puts them into dropDownSubMenu.
    this.#events.publish(OPEN_DROPDOWN, itemsOf(entry));
    this.hideSubMenu.emit();
    // Shared by the cases that open a page. Signing out and changing the end point don't emit
    // submenuclick, since they don't go through it.
    const open = (path: string) => {
      this.submenuclick.emit(entry.submenu_display_name);
      return this.#navigation.openPage(path, this.menu()._id, entry, true);
    };
    switch (entry.submenu_page.page_name) {
      case MY_PROFILE:
        // Drops the kept profile page first, so that the route is built again instead of being
        // taken from the cache. The path then gets the id of the signed-in person.
        this.#kept.clearModuleRouteCache('myprofile');
        return open(withRecordId(entry.navigation_path, session.me));
      case 'LOGOUT':
        return this.#signOut.ask();
      case SUBSCRIBE_ENTERPRISES:
        return;
      case CHANGE_API_END_POINT:
        return this.#header.changeApiEndPoint();
      default:
        return open(entry.navigation_path);
    }
  }
}
