/*
 * Lays out the bar of wide windows and leaves the logic to injected services: HeaderState for
 * pictures, EnterpriseSwitch for names and options, SignedInPerson for the guest check. The number
 * of enterprises decides where the name stands, and guests get neither the enterprise panel nor
 * the profile menu. The parent controls only the id and the top menu, through the two inputs.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TopMenuWebComponent } from '../menus/top-menu-web.component.ts';
import { HomeNavigation } from '../menus/home-navigation.ts';
import { DropPanelComponent } from './drop-panel.component.ts';
import { EnterpriseListComponent } from './enterprise-list.component.ts';
import { EnterpriseSwitch } from './enterprise-switch.ts';
import { HeaderActionsComponent } from './header-actions.component.ts';
import { HeaderState } from './header-state.ts';
import { ProfileMenuComponent } from './profile-menu.component.ts';
import { SignedInPerson } from './signed-in-person.ts';

/** The bar of wide windows. */
@Component({
  selector: 'app-header-web',
  imports: [
    DropPanelComponent,
    EnterpriseListComponent,
    HeaderActionsComponent,
    ProfileMenuComponent,
    TopMenuWebComponent,
    TranslatePipe,
  ],
  template: `
    <div class="bar" [id]="'navbar-' + navbarTitle()">
      <button type="button" class="logo" (click)="homeNavigation.imageClick()">
        <img [src]="header.sidebarTopImage()" [alt]="'SHELL.HOME' | translate" />
        @if (enterprises.enterpriseOptions().length < 2) {
          <strong>{{ enterprises.naventerpriseShortName() }}</strong>
        }
      </button>
      @if (!person.isGuestUser && enterprises.enterpriseOptions().length > 1) {
        <app-drop-panel [label]="'SHELL.ENTERPRISE' | translate: { name: enterprises.naventerpriseShortName() }">
          <strong>{{ enterprises.naventerpriseShortName() }}</strong>
          <i class="fas fa-chevron-down" aria-hidden="true"></i>
          <ng-template #panel>
            <app-enterprise-list />
          </ng-template>
        </app-drop-panel>
      }
      @if (isTopMenuEnabled()) {
        <app-top-menu-web />
      }
      <span class="space"></span>
      <app-header-actions />
      @if (!person.isGuestUser) {
        <app-profile-menu />
      }
    </div>
  `,
  styleUrl: './header-web.component.scss',
  host: { '[style.--picture]': 'header.background' },
})
export class HeaderWebComponent {
  /**
   * Its background is bound to the --picture style property of the host, where the stylesheet can
   * pick it up.
   */
  protected readonly header = inject(HeaderState);
  protected readonly person = inject(SignedInPerson);
  /**
   * With one option the short name stands beside the logo, inside the home button. With two, it
   * becomes the label of a drop panel that holds the list, for people who are not guests.
   */
  protected readonly enterprises = inject(EnterpriseSwitch);
  protected readonly homeNavigation = inject(HomeNavigation);
  /**
   * Ends the id of the bar, so 'main' gives 'navbar-main'. Two bars on one page need different
   * titles to keep their ids unique.
   */
  readonly navbarTitle = input('');
  /**
   * While false, the top menu is not created at all, rather than just hidden.
   */
  readonly isTopMenuEnabled = input(false);
}
