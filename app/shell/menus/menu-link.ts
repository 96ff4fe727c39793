import { computed, Directive, inject, input, output } from '@angular/core';
import { Router } from '@angular/router';
import { externalUrl } from '../../../domain/admin/config/menu-rules.ts';
import type { MenuItem, SubmenuItem } from '../../../domain/admin/config/menu.ts';
import { MenuNavigation, type MenuTap } from '../../core/navigation/menu-navigation.ts';
import { MenuState } from './menu-state.ts';

/** A link to the page of a menu entry, which can also be opened in a tab of its own. */
@Directive({
  selector: 'a[appMenuLink]',
  host: {
    '[attr.href]': 'address()',
    '[attr.target]': 'external() ? "_blank" : null',
    '[attr.rel]': 'external() ? "noopener" : null',
    '[attr.aria-current]': 'isCurrent() ? "page" : null',
    '[class.active]': 'isCurrent() || isAbove()',
    '(click)': 'open($event)',
  },
})
export class MenuLinkDirective {
  readonly #navigation = inject(MenuNavigation);
  readonly #router = inject(Router);
  readonly #state = inject(MenuState);

  readonly appMenuLink = input.required<SubmenuItem>();
  readonly menu = input.required<MenuItem>();
  readonly tap = input.required<MenuTap>();
  /** The page opens in this window. */
  readonly opened = output<void>();

  protected readonly external = computed(() => externalUrl(this.appMenuLink().navigation_path));
  protected readonly address = computed(() => {
    const entry = this.appMenuLink();
    const queryParams = this.#navigation.query(this.menu()._id, entry);
    return this.external() ?? this.#router.createUrlTree([entry.navigation_path], { queryParams }).toString();
  });
  readonly #open = computed(() => {
    const current = this.#state.inSidebar();
    return current?.menu._id === this.menu()._id ? current.entry : undefined;
  });
  protected readonly isCurrent = computed(() => this.#open()?.submenu_id === this.appMenuLink().submenu_id);
  /** The open page is about a record of this entry's list. */
  protected readonly isAbove = computed(() => this.#open()?.parent_submenu_id === this.appMenuLink().submenu_id);

  protected open(event: MouseEvent): void {
    if (this.external() || event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    void this.#navigation.openEntry(this.menu(), this.appMenuLink(), this.tap());
    this.opened.emit();
  }
}
