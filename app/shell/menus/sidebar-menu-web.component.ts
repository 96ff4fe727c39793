/*
 * Combines the menu list, the back links and, where it is of use, the switch that opens all menus.
 * The switch and this component share one storage key, from which the list's expanded input is set
 * at the start and after each change.
 */
import { Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { MenuListComponent } from './menu-list.component.ts';
import { MenuState } from './menu-state.ts';
import { EXPAND_ALL_KEY, SidebarMenuToggleComponent } from './sidebar-menu-toggle.component.ts';
import { BackLinksComponent } from './back-links.component.ts';

/** The sidebar of wide windows. */
@Component({
  selector: 'app-sidebar-menu-web',
  imports: [MenuListComponent, SidebarMenuToggleComponent, TranslatePipe, BackLinksComponent],
  template: `
    <nav [attr.aria-label]="'SHELL.MENU' | translate">
      @if (hasFolds()) {
        <app-sidebar-menu-toggle (valueChange)="getMenuExpandAll($event)" />
      }
      <app-menu-list device="web" [expanded]="ariaExpanded()" />
      <app-back-links />
    </nav>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class SidebarMenuWebComponent {
  readonly #state = inject(MenuState);
  protected readonly ariaExpanded = signal(false);

  constructor() {
    // Applies the stored state at the start. The false passed here counts only when nothing is
    // stored.
    this.getMenuExpandAll({ value: false });
  }

  protected hasFolds(): boolean {
    // Menus with 1, 3 and 5 entries give two that fold, so the switch shows. With 1, 1 and 5 there
    // is one, and its own heading is enough.
    return this.#state.drawers().filter(({ entries }) => entries.length > 1).length > 1;
  }

  /** The stored state takes precedence over the switch. */
  getMenuExpandAll({ value }: { value: boolean }): void {
    // A stored 'false' is not nullish, so it wins even over a value of true.
    this.ariaExpanded.set((LocalStorageUtils.getValue(EXPAND_ALL_KEY) ?? String(value)) === 'true');
  }
}
