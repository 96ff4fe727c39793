import { NgTemplateOutlet } from '@angular/common';
import { afterRenderEffect, Component, computed, ElementRef, inject, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ShownMenu } from '../../../domain/admin/config/menu-rules.ts';
import type { MenuItem } from '../../../domain/admin/config/menu.ts';
import { MenuCounts } from '../../core/menu-counts.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { MenuLinkDirective } from './menu-link.ts';
import { MenuState } from './menu-state.ts';

/** The menus of a sidebar. One with a single entry opens it; others fold out. */
@Component({
  selector: 'app-menu-list',
  imports: [ImageTransformPipe, MenuLinkDirective, NgTemplateOutlet, TranslatePipe],
  templateUrl: './menu-list.component.html',
  styleUrl: './menu-list.component.scss',
})
export class MenuListComponent {
  readonly #counts = inject(MenuCounts);
  protected readonly state = inject(MenuState);
  /** Which menus are open at first: all, or that of the open page. */
  readonly expanded = input(false);
  readonly device = input.required<'web' | 'phone'>();
  readonly opened = output<void>();

  protected readonly taps = computed(() =>
    this.device() === 'web'
      ? ({ menu: 'sidebarMenu', entry: 'sidebarEntry' } as const)
      : ({ menu: 'phoneMenu', entry: 'phoneEntry' } as const),
  );
  protected readonly currentMenu = computed(() => this.state.inSidebar()?.menu._id);
  /** The open page's menu opens by itself; what the person has opened stays so until all are opened or closed. */
  readonly #open = linkedSignal<{ all: boolean; current?: number }, ReadonlySet<number>>({
    source: () => ({ all: this.expanded(), current: this.currentMenu() }),
    computation: ({ all, current }, before) => {
      const kept =
        before?.source.all === all ? before.value : all ? this.state.drawers().map(({ menu }) => menu._id) : [];
      return new Set([...kept, ...(current === undefined ? [] : [current])]);
    },
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      this.state.inSidebar();
      this.expanded();
      // Only the menu scrolls: scrollIntoView would move the page too.
      const [menu, current] = [host.closest('aside'), host.querySelector('[aria-current]')];
      if (!menu || !current) return;
      const [outer, inner] = [menu.getBoundingClientRect(), current.getBoundingClientRect()];
      menu.scrollTop += Math.max(0, inner.bottom - outer.bottom) + Math.min(0, inner.top - outer.top);
    });
  }

  /** Notifications and missed calls have counts in the header. Beside the chats they would pass for messages. */
  protected unreadCount({ entries }: ShownMenu): number {
    const chats = entries.filter(({ submenu_page }) => submenu_page.page_name === 'MESSAGES');
    return (chats.length ? chats : entries).reduce(
      (sum, entry) => sum + this.#counts.unreadOn(entry.submenu_page.page_name),
      0,
    );
  }

  protected isOpen(menu: MenuItem): boolean {
    return this.#open().has(menu._id);
  }
  protected fold(menu: MenuItem): void {
    this.#open.update(
      (open) => new Set(open.has(menu._id) ? [...open].filter((id) => id !== menu._id) : [...open, menu._id]),
    );
  }
}
