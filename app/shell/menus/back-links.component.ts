import { Component, inject, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { HomeNavigation } from './home-navigation.ts';

/** The entries that lead out of the enterprise's own pages. */
@Component({
  selector: 'app-back-links',
  imports: [TranslatePipe],
  template: `
    @if (homeNavigation.industriesPageEnable) {
      <button
        type="button"
        [title]="'COMMON_PAGE_TITLES.BACK_TO_HOME' | translate"
        (click)="homeNavigation.backToHome(); opened.emit()"
      >
        <i class="fas fa-house" aria-hidden="true"></i> {{ 'COMMON_PAGE_TITLES.BACK_TO_HOME' | translate }}
      </button>
    }
    @if (homeNavigation.isDemoEnterprisesEnabled) {
      <button
        type="button"
        [title]="'COMMON_PAGE_TITLES.BACK_TO_DEMO_ENTERPRISES' | translate"
        (click)="homeNavigation.redirectToDemoEnterprises(); opened.emit()"
      >
        <i class="fas fa-arrow-right-arrow-left" aria-hidden="true"></i>
        {{ 'COMMON_PAGE_TITLES.BACK_TO_DEMO_ENTERPRISES' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-top: 8px;
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: var(--touch);
      padding: 8px 12px;
      border: 0;
      border-radius: var(--radius);
      background: none;
      color: var(--muted-text-color);
      text-align: start;
      cursor: pointer;
    }
    button:hover {
      background: color-mix(in srgb, currentcolor 10%, transparent);
    }
    i {
      width: 20px;
      text-align: center;
    }
  `,
})
export class BackLinksComponent {
  protected readonly homeNavigation = inject(HomeNavigation);
  readonly opened = output<void>();
}
