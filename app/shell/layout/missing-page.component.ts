import { Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { NavigationService } from '../../core/navigation/navigation-service.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';

/** Says that an address leads to no page of the app. */
@Component({
  selector: 'app-missing-page',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    <i class="fas fa-signs-post" aria-hidden="true"></i>
    <h1>{{ 'SHELL.MISSING_PAGE' | translate }}</h1>
    <p>{{ 'SHELL.MISSING_PAGE_TEXT' | translate }}</p>
    @if (hasPrevious) {
      <button matButton="outlined" type="button" (click)="navigation.redirectToPreviousUrl()">
        {{ 'COMMON_BUTTONS.BUTTON_BACK' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      place-items: center;
      align-content: center;
      gap: 8px;
      min-height: 56dvh;
      text-align: center;
    }
    i {
      margin-bottom: 8px;
      color: var(--muted-text-color);
      font-size: 2rem;
    }
    h1 {
      font-size: 1.25rem;
    }
    p {
      max-width: 44ch;
      margin-bottom: 8px;
      color: var(--muted-text-color);
    }
  `,
})
export class MissingPageComponent {
  protected readonly navigation = inject(PageNavigation);
  protected readonly hasPrevious = inject(NavigationService).getPreviousUrl() !== '';
}
