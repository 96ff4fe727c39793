import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';

/** Stands in for the application manager's list outside the platform. */
@Component({
  selector: 'app-not-authorised',
  imports: [PageheaderComponent, TranslatePipe],
  template: `
    <app-pageheader [pageTitle]="[{ key: 'COMMON_PAGE_TITLES.APPLICATION_MANAGER', value: '' }]" [showBack]="false" />
    <div role="status">
      <i class="fas fa-lock" aria-hidden="true"></i>
      <strong>{{ 'RECORDS.NO_ACCESS' | translate }}</strong>
      <p>{{ 'MODULES.PLATFORM_ONLY' | translate }}</p>
    </div>
  `,
  styles: `
    div {
      display: grid;
      justify-items: center;
      gap: 8px;
      padding: 40px 16px;
      text-align: center;
    }
    i,
    p {
      color: var(--muted-text-color);
    }
    i {
      font-size: 1.5rem;
    }
  `,
})
export class NotAuthorisedComponent {}
