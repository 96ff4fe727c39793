/*
 * Shows a switch that starts from the value in local storage. A click flips the signal, stores the
 * new value and then tells the parent, in that order, because the sidebar that listens reads the
 * storage again.
 */
import { Component, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocalStorageUtils } from '../../core/local-storage.ts';

/** Where the sidebar remembers whether all its menus are open. */
export const EXPAND_ALL_KEY = 'isMenuExpandAll';

/** Opens or closes all menus of the sidebar, now and at the next start. */
@Component({
  selector: 'app-sidebar-menu-toggle',
  imports: [TranslatePipe],
  template: `
    <button type="button" role="switch" [attr.aria-checked]="value()" (click)="toggle()">
      <i class="fas fa-{{ value() ? 'angles-up' : 'angles-down' }}" aria-hidden="true"></i>
      {{ 'SHELL.EXPAND_ALL' | translate }}
    </button>
  `,
  styles: `
    button {
      display: inline-flex;
      align-items: center;
      gap: 8px;
      height: var(--touch-dense);
      padding: 0 12px;
      border: 0;
      border-radius: var(--radius);
      background: none;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
      cursor: pointer;
    }
    button:hover {
      background: color-mix(in srgb, currentcolor 10%, transparent);
    }
    [aria-checked='true'] {
      color: var(--sidebar-menu-link-active-color);
    }
  `,
})
export class SidebarMenuToggleComponent {
  readonly valueChange = output<{ value: boolean }>();
  /**
   * Only the text 'true' turns the switch on. When nothing or anything else is stored, it starts
   * off.
   */
  protected readonly value = signal(LocalStorageUtils.getValue(EXPAND_ALL_KEY) === 'true');

  protected toggle(): void {
    this.value.update((on) => !on);
    // Must come before the emit: the sidebar prefers the stored value to the emitted one and would
    // otherwise apply the previous state.
    LocalStorageUtils.storeValue(EXPAND_ALL_KEY, this.value());
    this.valueChange.emit({ value: this.value() });
  }
}
