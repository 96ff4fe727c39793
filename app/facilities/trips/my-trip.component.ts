import { Component, computed, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { PageActionsComponent } from '../../framework/header/page-actions.component.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import type { PageActionItem } from '../../framework/header/page-header-items.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { AssetsService } from './assets-service.ts';
import { FacilityTilesComponent } from './facility-tiles.component.ts';
import { provideTripPage, TripPageState } from './trip-page-state.ts';

const PICKER = '/tripplanner/list';

/** The stops of the trip, in the order in which they were picked. */
@Component({
  selector: 'app-my-trip',
  imports: [
    FacilityTilesComponent,
    ListNoticeComponent,
    MatButtonModule,
    PageActionsComponent,
    PageheaderComponent,
    TranslatePipe,
  ],
  providers: [provideTripPage('trip')],
  template: `
    <app-pageheader [pageTitle]="titles">
      <app-page-actions besideTitle [actionsList]="addStops" (selectedAction)="displayAssetsList()" />
    </app-pageheader>
    @if (state.count()) {
      <div
        class="bar"
        [style.--mat-button-filled-container-color]="state.settings.application_color"
        [style.--mat-button-filled-label-text-color]="state.settings.button_text_color"
      >
        <button matButton="filled" type="button" (click)="goBackToPreviousPage()">
          {{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}
        </button>
        <button matButton="filled" type="button" (click)="state.cart.clearSelectedAssetsList()">
          {{ 'COMMON_BUTTONS.BUTTON_CLEAR_ALL' | translate }}
        </button>
        <button matButton="filled" type="button" (click)="state.locateTrip()">
          {{ 'NOTIFICATIONS.LOCATE' | translate }}
        </button>
      </div>
      <app-facility-tiles [facilities]="stops()" />
    } @else {
      <app-list-notice reason="empty" emptyText="TRIP_PLANNER.EMPTY" />
    }
    <app-page-actions isFabDisplay [actionsList]="addStops" (selectedAction)="displayAssetsList()" />
  `,
  styleUrl: './trip-pages.scss',
})
export class MyTripComponent {
  readonly #assets = inject(AssetsService);
  readonly #navigation = inject(PageNavigation);
  readonly #router = inject(Router);

  protected readonly state = inject(TripPageState);
  protected readonly titles = [{ key: 'TRIP_PLANNER.MY_TRIP' }];
  protected readonly addStops = [
    { actionName: 'ADD', displayName: 'TRIP_PLANNER.ADD_STOPS', iconClass: 'fas fa-plus' } as PageActionItem,
  ];
  /** Named anew, since the language may have changed since they were picked. */
  protected readonly stops = computed(() => this.state.cart.entries().map((one) => this.#assets.named(one)));

  protected goBackToPreviousPage(): void {
    void this.#navigation.returnOr(PICKER);
  }
  protected displayAssetsList(): void {
    void this.#router.navigateByUrl(PICKER);
  }
}
