import { Component, inject } from '@angular/core';
import { EnterpriseSwitch } from './enterprise-switch.ts';

/** The enterprises that the person can switch to. */
@Component({
  selector: 'app-enterprise-list',
  template: `
    @for (option of enterprises.enterpriseOptions(); track option.ID) {
      @let isCurrent = option.ID === enterprises.defaultenterpriseId();
      <button type="button" [attr.aria-current]="isCurrent" (click)="enterprises.switchTo(option.ID)">
        {{ option.NAME }}
        @if (isCurrent) {
          <i class="fas fa-check" aria-hidden="true"></i>
        }
      </button>
    }
  `,
  styleUrl: './choices.scss',
  styles: `
    :host {
      display: block;
      padding: 4px;
    }
  `,
})
export class EnterpriseListComponent {
  protected readonly enterprises = inject(EnterpriseSwitch);
}
