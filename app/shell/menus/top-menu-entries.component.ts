/*
 * Lists one menu's entries as links and, under the entry of the open page, its drop-down items.
 * The parent passes the menu in, and MenuState tells which entry is open. From that entry the
 * drop-down items are derived, and from these the active one, so all three follow each navigation
 * without any event.
 */
import { Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { externalUrl, type ShownMenu } from '../../../domain/admin/config/menu-rules.ts';
import { openItem, recordItems } from '../../../domain/admin/config/record-entries.ts';
import { MenuLinkDirective } from './menu-link.ts';
import { MenuState } from './menu-state.ts';

/** The entries of one menu in a panel of the top menu; the open page's entry also lists its drop-down entries. */
@Component({
  selector: 'app-top-menu-entries',
  imports: [MenuLinkDirective, RouterLink],
  template: `
    @let menu = shown().menu;
    <ul>
      @for (entry of shown().entries; track entry.submenu_id) {
        <li>
          <a [appMenuLink]="entry" [menu]="menu" tap="topMenu">
            {{ shown().entries.length > 1 ? entry.submenu_display_name : menu.menu_display_name }}
          </a>
          @if (entry === current() && dropDownSubMenu().length) {
            <ul [id]="'collapseExample' + entry.submenu_page.page_id">
              @for (item of dropDownSubMenu(); track item.dropdown_menu_name.page_id) {
                <li>
                  @if (item.external && !item.class) {
                    <a [href]="item.external" target="_blank" rel="noopener">{{ item.dropdown_menu_display_name }}</a>
                  } @else {
                    <a
                      role="link"
                      [routerLink]="item.class ? null : item.navigation_path"
                      [queryParams]="{ selectedMenuId: menu._id, selectedSubMenuId: entry.submenu_id }"
                      [attr.aria-disabled]="item.class ? true : null"
                      [class.active]="item === active()"
                      >{{ item.dropdown_menu_display_name }}</a
                    >
                  }
                </li>
              }
            </ul>
          }
        </li>
      }
    </ul>
  `,
  styles: `
    ul {
      margin: 0;
      padding: 4px;
      list-style: none;
    }
    ul ul {
      padding: 0 0 0 16px;
    }
    a {
      display: block;
      padding: 10px 12px;
      overflow: hidden;
      border-radius: var(--radius-small);
      color: var(--body-text-color);
      text-decoration: none;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    a[href]:hover {
      background: var(--quiet-color);
    }
    a[aria-disabled] {
      color: var(--muted-text-color);
    }
    a.active {
      background: var(--sidebar-menu-link-active-bg-color);
      color: var(--sidebar-menu-link-active-color);
      font-weight: 600;
    }
  `,
})
export class TopMenuEntriesComponent {
  readonly #state = inject(MenuState);
  readonly shown = input.required<ShownMenu>();

  /**
   * Undefined unless the open page belongs to this very menu, so in the other panels no drop-down
   * items unfold. The template compares entries with it by identity, which works because it is
   * taken from the same list.
   */
  protected readonly current = computed(() => {
    const match = this.#state.inSidebar();
    const { menu, entries } = this.shown();
    // The menu must match too: with entry 7 of menu 3 open, an entry 7 in the panel of menu 4 is
    // not taken. Without a match the first comparison fails, and match.entry is not read.
    return entries.find((entry) => match?.menu._id === menu._id && entry.submenu_id === match.entry.submenu_id);
  });
  /**
   * Copies each item and adds its outside address, if there is one, so the template can choose the
   * kind of link. An item with a class gets no target and is marked as disabled, even if its
   * address is external.
   */
  protected readonly dropDownSubMenu = computed(() =>
    recordItems(this.current()?.dropdown_menu ?? [], this.#state.address()).map((item) => ({
      ...item,
      external: externalUrl(item.navigation_path),
    })),
  );
  /**
   * Searches the copies made above and not the menu's own items, because the template marks the
   * active item by comparing objects. An item from the original list would equal none of them.
   */
  protected readonly active = computed(() => openItem(this.dropDownSubMenu(), this.#state.address()));
}
