import { Component, computed, DestroyRef, inject, input, linkedSignal, resource } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { whereaboutsOf } from '../../../domain/facilities/sites/floors-data.ts';
import { iconClassOf } from '../../../domain/facilities/sites/ui-icon.ts';
import { pageSizeFor, type TripCartEntry } from '../../../domain/facilities/trips/trip.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';
import { NearViewDirective } from '../../framework/table/near-view.directive.ts';
import { TripPageState } from './trip-page-state.ts';

const LOAD_MORE_MS = 500;
/** The page size on a screen too wide for the rule. */
const WIDE_SIZES = { list: 20, picker: 80, trip: Infinity };

/** Facilities as rows or tiles, a screenful at a time, each with its place in the trip. */
@Component({
  selector: 'app-facility-tiles',
  imports: [ImageTransformPipe, MatButtonModule, MatCheckboxModule, NearViewDirective, TranslatePipe],
  templateUrl: './facility-tiles.component.html',
  styleUrl: './facility-tiles.component.scss',
})
export class FacilityTilesComponent {
  readonly facilities = input.required<readonly TripCartEntry[]>();
  readonly #sheet = inject(ActionSheet);
  readonly #cache = inject(PageCacheSettings);
  #timer?: ReturnType<typeof setTimeout>;

  protected readonly state = inject(TripPageState);
  protected readonly look = this.state.look;
  protected readonly iconClassOf = iconClassOf;
  protected readonly whereaboutsOf = whereaboutsOf;
  protected readonly sync = resource({
    loader: () => this.#cache.getCacheSettings('FACILITIES').catch(() => undefined),
  });
  readonly #recordsCount =
    (this.state.page !== 'trip' && pageSizeFor(this.look.isGrid, innerWidth, innerHeight)) ||
    WIDE_SIZES[this.state.page];
  protected readonly shownCount = linkedSignal({ source: this.facilities, computation: () => this.#recordsCount });
  protected readonly rows = computed(() => this.facilities().slice(0, this.shownCount()));

  /** A tap picks the facility where that is what the page is for, and opens it otherwise. */
  protected readonly picksOnTap = this.state.page === 'picker' || (this.state.page === 'list' && this.look.isGrid);
  /** Of a tile with a picture. The picker can show the picture alone. */
  protected readonly caption = this.look.showFleetName
    ? 'below'
    : this.look.showGridName
      ? 'name'
      : this.state.page === 'picker'
        ? 'none'
        : 'over';

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.#timer));
  }

  protected doInfinite(): void {
    this.#timer = setTimeout(() => this.shownCount.update((count) => count + this.#recordsCount), LOAD_MORE_MS);
  }

  protected tap(one: TripCartEntry): void {
    if (this.picksOnTap) this.state.addOrRemoveAsset(one);
    else this.state.assetDetailsPage(one);
  }

  /** A locked box says why it is. */
  protected tellIfFull(one: TripCartEntry): void {
    if (!this.state.cart.has(one) && this.state.isFull()) this.state.addOrRemoveAsset(one);
  }

  protected openOptions(one: TripCartEntry, press?: Event): void {
    press?.preventDefault();
    const { state } = this;
    const trip = state.cart.has(one)
      ? { text: 'TRIP_PLANNER.REMOVE', icon: 'circle-minus' }
      : { text: 'TRIP_PLANNER.ADD', icon: 'circle-plus' };
    const locate = { text: 'NOTIFICATIONS.LOCATE', icon: 'location-dot', handler: () => state.locateReserve(one) };
    void this.#sheet.present(
      [
        { text: 'COMMON_BUTTONS.BUTTON_VIEW', icon: 'eye', handler: () => state.assetDetailsPage(one) },
        ...(one.locate ? [] : [locate]),
        { ...trip, handler: () => state.addOrRemoveAsset(one) },
      ],
      one.facilityName,
    );
  }
}
