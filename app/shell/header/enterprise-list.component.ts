import { Component, inject } from '@angular/core';
import { EnterpriseSwitch } from './enterprise-switch.ts';

/** The enterprises that the person can switch to. */
@Component({
  selector: 'app-enterprise-list',
  template: `
    @for (option of enterprises.enterpriseOptions(); track option.ID) {
      @let isCurrent = option.ID === enterprises.defaultenterpriseId();
      <button
        type="button"
        [attr.aria-current]="isCurrent"
        [class.current]="isCurrent"
        (click)="enterprises.switchTo(option.ID)"
      >
        {{ option.NAME }}
        @if (isCurrent) {
          <i class="fas fa-check" aria-hidden="true"></i>
        }
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 4px;
    }
    button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      width: 100%;
      min-height: 44px;
      padding: 8px 12px;
      border: 0;
      border-radius: var(--radius-small);
      background: none;
      color: inherit;
      text-align: start;
      cursor: pointer;
    }
    button:hover {
      background: var(--quiet-color);
    }
    .current {
      color: var(--sidebar-menu-link-active-color);
      font-weight: 600;
    }
  `,
})
export class EnterpriseListComponent {
  protected readonly enterprises = inject(EnterpriseSwitch);
}
