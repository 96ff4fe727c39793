import { computed, inject, Injectable, InjectionToken, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import type { TripCartEntry } from '../../../domain/facilities/trips/trip.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { GENERAL_WARNING } from '../../../domain/records/error-text.ts';
import { Locator } from '../sites/locator.ts';
import { GroupLocate } from './group-locate.ts';
import { TripCart, type TripPage } from './trip-cart.ts';
import { copyMapSettings, lookOf } from './trip-settings.ts';

const TRIP_PAGE = new InjectionToken<TripPage>('trip page');

/** What the three pages of a trip have in common: the enterprise's look, and what can be done with a facility. */
@Injectable()
export class TripPageState {
  readonly #router = inject(Router);
  readonly #name = inject(ActivatedRoute).snapshot.paramMap.get('name');
  readonly #locator = inject(Locator);
  readonly #group = inject(GroupLocate);
  readonly #logger = inject(LoggerService);
  readonly #notices = inject(UiUtilsService);
  readonly #hasAdded = signal(false);

  readonly page = inject(TRIP_PAGE);
  readonly cart = inject(TripCart);
  readonly settings: Partial<DefaultUiSettings> = inject(EnterpriseLook).storedSettings() ?? {};
  readonly look = lookOf(this.settings, this.page);
  readonly count = computed(() => this.cart.entries().length);
  /** The picker always has tick boxes; the other pages from their first addition on. */
  readonly showCheckbox = computed(() => this.page === 'picker' || (this.#hasAdded() && this.count() > 0));
  readonly isFull = computed(() => this.count() > 0 && this.count() >= this.cart.limitOn(this.page));

  constructor() {
    copyMapSettings(this.settings, this.page);
  }

  addOrRemoveAsset(one: TripCartEntry): void {
    if (this.cart.has(one)) return this.cart.deleteAssetToCart(one);
    this.#hasAdded.set(true);
    this.cart.addAssetToCart(one, this.page);
  }

  selectAllFleets(listed: readonly TripCartEntry[]): void {
    this.#hasAdded.set(true);
    this.cart.selectAllFleets(listed);
  }

  assetDetailsPage(one: TripCartEntry): void {
    LocalStorageUtils.storeValue(keys.FLEET_DETAILS, one);
    const name = (this.#name ?? one.properties.facilityTypeDisplayName).replace(/\s+/g, '~');
    void this.#router.navigate(['/facilitiesui/facilitiesui', name, 'view']);
  }

  locateReserve(one: TripCartEntry): Promise<void> {
    return this.#reported('locateReserve', this.#locator.locate(one.facilityId));
  }

  locateTrip(): Promise<void> {
    return this.#reported('setMapDataForGrouplocate', this.#group.cartAddedAssetsLocateOffline(this.cart.entries()));
  }

  #reported(operation: string, locating: Promise<void>): Promise<void> {
    return locating.catch((error: unknown) => {
      this.#logger.setLoggerError('TripPageState', operation, error);
      this.#notices.displayWarningMessage(GENERAL_WARNING);
    });
  }
}

/** Each page reads the stored trip anew when it starts. */
export const provideTripPage = (page: TripPage) => [{ provide: TRIP_PAGE, useValue: page }, TripCart, TripPageState];
