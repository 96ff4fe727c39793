import { Component, computed, inject, resource } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { TripCartEntry } from '../../../domain/facilities/trips/trip.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { AssetsService } from './assets-service.ts';
import { FacilityTilesComponent } from './facility-tiles.component.ts';
import { provideTripPage, TripPageState } from './trip-page-state.ts';

const byName = (a: TripCartEntry, b: TripCartEntry) =>
  a.properties.facilityName.toLowerCase().localeCompare(b.properties.facilityName.toLowerCase());

/** All of the building's facilities, to pick the stops of a trip from. */
@Component({
  selector: 'app-trip-planner-picker',
  imports: [
    FacilityTilesComponent,
    ListNoticeComponent,
    MatButtonModule,
    PageheaderComponent,
    RouterLink,
    TranslatePipe,
  ],
  providers: [provideTripPage('picker')],
  template: `
    <app-pageheader [pageTitle]="titles">
      @if (state.count(); as count) {
        <a besideTitle matButton="filled" routerLink="/mytrip/list">
          {{ 'TRIP_PLANNER.MY_TRIP' | translate }} ({{ count }})
        </a>
      }
    </app-pageheader>
    @if (facilities.error()) {
      <app-list-notice reason="failed" (retried)="facilities.reload()" />
    } @else if (facilities.isLoading()) {
      <div class="card skeleton" aria-busy="true"></div>
    } @else if (offered().length) {
      <app-facility-tiles [facilities]="offered()" />
    } @else {
      <app-list-notice reason="empty" emptyText="TRIP_PLANNER.NO_PLACES" />
    }
  `,
  styleUrl: './trip-pages.scss',
})
export class TripPlannerPickerComponent {
  readonly #assets = inject(AssetsService);
  readonly #logger = inject(LoggerService);

  protected readonly state = inject(TripPageState);
  protected readonly titles = [{ key: 'TRIP_PLANNER.SELECT_FACILITIES' }];
  protected readonly facilities = resource({ loader: () => this.#getmessagelist() });
  protected readonly offered = computed(() => this.facilities.value() ?? []);

  async #getmessagelist(): Promise<TripCartEntry[]> {
    const floors = await this.#assets.getFloors().catch((error: unknown) => {
      this.#logger.setLoggerError('TripPlannerPickerComponent', 'getmessagelist', error);
      return [];
    });
    if (!floors[0]?.length) return this.#assetFromAPI();
    return floors.flat().toSorted(byName);
  }

  #assetFromAPI(): Promise<TripCartEntry[]> {
    return this.#assets.getAssetsList().catch((error: unknown) => {
      this.#logger.setLoggerError('TripPlannerPickerComponent', 'assetFromAPI', error);
      throw error;
    });
  }
}
