import { Component, computed, DestroyRef, inject, resource, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { MenuFacilityType } from '../../../domain/admin/config/menu.ts';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { trackViewNamesEnum, type TrackView } from '../../../domain/constants/track-views.ts';
import { typeWordOf } from '../../../domain/facilities/sites/facility-type.ts';
import { Analytics } from '../../core/analytics.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { plain } from '../../framework/controls/option.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { FoundCountComponent } from '../../framework/table/found-count.component.ts';
import { AssetsService } from './assets-service.ts';
import { FacilityTilesComponent } from './facility-tiles.component.ts';
import { provideTripPage, TripPageState } from './trip-page-state.ts';

interface Typed {
  readonly facility_types?: readonly MenuFacilityType[];
  readonly submenu?: readonly Typed[];
}

const typesOf = (entry: Typed) =>
  ((entry.submenu?.[0] ?? entry).facility_types ?? []).map((one) => one.facility_type_name);

/** The building's facilities of the types that the menu entry, or the link's `type`, names; all where none is named. */
@Component({
  selector: 'app-facilities-ui-list',
  imports: [
    FoundCountComponent,
    FacilityTilesComponent,
    InputComponent,
    ListNoticeComponent,
    MatButtonModule,
    PageheaderComponent,
    TranslatePipe,
  ],
  providers: [provideTripPage('list')],
  template: `
    <app-pageheader [pageTitle]="titles" />
    <app-input label="COMMON_BUTTONS.BUTTON_SEARCH" (valueChange)="search.set($event.value ?? '')" />
    <app-found-count [count]="(search() && matches().length) || undefined" />
    @if (building.error()) {
      <app-list-notice reason="failed" (retried)="building.reload()" />
    } @else if (building.isLoading()) {
      <div class="card skeleton" aria-busy="true"></div>
    } @else if (matches().length) {
      <div class="bar">
        <button matButton="outlined" type="button" [disabled]="selectall()" (click)="state.selectAllFleets(matches())">
          {{ 'TRIP_PLANNER.SELECT_ALL' | translate }}
        </button>
        @if (state.count(); as count) {
          <button matButton="filled" type="button" (click)="state.locateTrip()">
            {{ 'TRIP_PLANNER.LOCATE_TRIP' | translate: { count } }}
          </button>
        }
      </div>
      <app-facility-tiles [facilities]="matches()" />
    } @else {
      <app-list-notice [reason]="search() ? 'unmatched' : 'empty'" emptyText="TRIP_PLANNER.NO_PLACES" />
    }
  `,
  styleUrl: './trip-pages.scss',
})
export class FacilitiesUiListComponent {
  readonly #assets = inject(AssetsService);
  readonly #logger = inject(LoggerService);
  readonly #route = inject(ActivatedRoute).snapshot;
  readonly #linkedType = this.#route.queryParamMap.get('type');
  readonly #types = signal<readonly string[]>([]);

  protected readonly state = inject(TripPageState);
  protected readonly titles = [
    this.#linkedType
      ? { value: typeWordOf(this.#linkedType) }
      : { key: 'COMMON_PAGE_TITLES.FACILITIES', showSubMenuDisplayName: true },
  ];
  protected readonly search = signal('');
  protected readonly building = resource({ loader: () => this.#getmessagelist() });
  protected readonly matches = computed(() => {
    const [types, wanted] = [this.#types(), plain(this.search().trim())];
    return (this.building.value() ?? []).filter(
      ({ facilityName, properties }) =>
        (!types.length || types.includes(properties.facilityType)) &&
        [facilityName, properties.facilityName].some((name) => plain(name).includes(wanted)),
    );
  });
  protected readonly selectall = computed(() => this.matches().every((one) => this.state.cart.has(one)));

  constructor() {
    const name = this.#route.paramMap.get('name') as TrackView | null;
    inject(Analytics).trackView(name ?? trackViewNamesEnum.FACILITIES_UI);
    const entry = storedObject<Typed>(storageKeysEnum.MENU_CLICK_ITEM);
    if (this.#linkedType) this.#types.set([this.#linkedType]);
    else if (entry) this.#types.set(typesOf(entry));
    else {
      const updates = inject(EventBusService).subscribe<Typed>(eventTopicsEnum.facilityTypesUpdate, (clicked) =>
        this.#types.set(typesOf(clicked)),
      );
      inject(DestroyRef).onDestroy(() => updates.unsubscribe());
    }
  }

  async #getmessagelist() {
    try {
      const onFloors = (await this.#assets.getFloors()).flat();
      return onFloors.length ? onFloors : await this.#assets.getAssetsList();
    } catch (error) {
      this.#logger.setLoggerError('FacilitiesUiListComponent', 'getmessagelist', error);
      throw error;
    }
  }
}
