import { inject, Injectable, signal } from '@angular/core';
import { MatSnackBar } from '@angular/material/snack-bar';
import { TranslateService } from '@ngx-translate/core';
import { tripPlannerEventsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import { isSame, withAll, withEntry, type TripCartEntry } from '../../../domain/facilities/trips/trip.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { LocalStorageUtils, stored, storedObject } from '../../core/local-storage.ts';

export type TripPage = 'list' | 'picker' | 'trip';

/** In force while the enterprise has set none. */
const USUAL_LIMITS: Readonly<Record<TripPage, number>> = { list: 10, picker: 30, trip: 100 };
const TOAST_MS = 2000;

function storedTrip(): readonly TripCartEntry[] {
  const trip = storedObject<TripCartEntry[]>(keys.SELECTED_ASSETS);
  return Array.isArray(trip) ? trip : [];
}

/** The facilities that a person means to visit. They are kept in storage, which the map page reads and may change. */
@Injectable()
export class TripCart {
  readonly #events = inject(EventBusService);
  readonly #toasts = inject(MatSnackBar);
  readonly #texts = inject(TranslateService);
  readonly #entries = signal(storedTrip());

  readonly entries = this.#entries.asReadonly();

  has(one: TripCartEntry): boolean {
    return this.#entries().some((entry) => isSame(entry, one));
  }
  limitOn(page: TripPage): number {
    const limit = Number.parseInt(stored(keys.SELECT_LIMIT) ?? '', 10);
    return Number.isNaN(limit) ? USUAL_LIMITS[page] : limit;
  }

  addAssetToCart(one: TripCartEntry, page: TripPage): void {
    const [before, limit] = [storedTrip(), this.limitOn(page)];
    const after = withEntry(before, one, limit);
    this.#keep(after ?? before);
    if (after) this.#toast(this.#texts.instant('TRIP_PLANNER.ADDED_TO_TRIP_PLANNER') as string);
    else this.#tellLimit(limit);
  }

  deleteAssetToCart(one: TripCartEntry): void {
    this.#keep(storedTrip().filter((entry) => !isSame(entry, one)));
  }

  selectAllFleets(listed: readonly TripCartEntry[]): void {
    if (!listed.length) return;
    const [before, limit] = [storedTrip(), this.limitOn('list')];
    this.#keep(withAll(before, listed, limit));
    if (!listed.every((one) => this.has(one))) this.#tellLimit(limit);
  }

  clearSelectedAssetsList(): void {
    this.#keep([]);
    for (const key of [
      keys.SELECTED_ASSETS,
      keys.GROUP_LOCATE,
      keys.GROUP_LOC_LENGTH,
      keys.GROUP_LOCATE_LENGTH,
      keys.MAP_URL,
    ])
      LocalStorageUtils.removeValue(key);
  }

  #keep(trip: readonly TripCartEntry[]): void {
    this.#entries.set(trip);
    LocalStorageUtils.storeValue(keys.SELECTED_ASSETS, trip);
    LocalStorageUtils.storeValue(keys.TRIP_PLANNER_LOCATE_FACILITY, trip[0] ?? '');
    this.#events.publish(tripPlannerEventsEnum.TRIP_FACILITIES_COUNT, trip.length);
  }

  #tellLimit(limit: number): void {
    this.#toast(`${this.#texts.instant('TRIP_PLANNER.YOU_CAN_SELECT_ONLY') as string} ${limit}`);
  }
  #toast(text: string): void {
    this.#toasts.open(text, undefined, { duration: TOAST_MS, verticalPosition: 'bottom', panelClass: 'customToast' });
  }
}
