import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import type { FloorsData } from '../../../domain/facilities/sites/floors-data.ts';
import { floorsOf, groupLocateQuery, type TripCartEntry } from '../../../domain/facilities/trips/trip.ts';
import { LocalStorageUtils, stored, storedObject } from '../../core/local-storage.ts';
import { FacilitiesService } from '../sites/facilities-service.ts';
import { Locator } from '../sites/locator.ts';
import { currentBuilding } from './trip-settings.ts';

const WAIT_MS = 500;
const STEP_MS = 100;
/** A position that is less exact, in metres, would start the route in the wrong room. */
const COARSEST = 10;

/** Hands a whole trip to the map page. */
@Injectable({ providedIn: 'root' })
export class GroupLocate {
  readonly #facilities = inject(FacilitiesService);
  readonly #locator = inject(Locator);
  readonly #router = inject(Router);

  /** Outside the building's floor plans, the way to the trip's first stop is shown. */
  async cartAddedAssetsLocateOffline(trip: readonly TripCartEntry[]): Promise<void> {
    const [first, started] = [trip[0]!, Date.now()];
    const { enterpriseId, buildingCode } = currentBuilding();
    const building = buildingCode && (await this.#facilities.getStaticContentJson(enterpriseId, buildingCode));
    const floorIndex = building ? building.floorsData.findIndex(({ _id }) => _id === first.floor_plan_facilityObj) : -1;
    if (!building || floorIndex < 0) return this.#locator.locate(first.facilityId);
    await this.setMapDataForGrouplocate(building, first, floorIndex, started, floorsOf(trip));
  }

  /** Waits briefly for the floor that the person is on; without it, the route starts on the first facility's. */
  async setMapDataForGrouplocate(
    building: FloorsData,
    first: TripCartEntry,
    floorIndex: number,
    started: number,
    floors: readonly string[],
  ): Promise<void> {
    const query = groupLocateQuery(building, first, floorIndex, currentBuilding().enterpriseId);
    while (!stored(keys.FROM_FLOOR) && Date.now() < started + WAIT_MS)
      await new Promise((resolve) => setTimeout(resolve, STEP_MS));
    const fromFloor = stored(keys.FROM_FLOOR);
    const { storeValue, removeValue } = LocalStorageUtils;
    storeValue(keys.LOCAL_ENDPOINT, 'assets/enterprises/');
    storeValue(keys.LC_SINGLE_FLEET, building);
    storeValue(keys.F_CURRENT_FLOOR_NAME, fromFloor ?? first.properties.level);
    const accuracy = storedObject<{ accuracy?: number | string }>(keys.CURRENT_POSITION)?.accuracy;
    if (!fromFloor && Number.parseInt(String(accuracy), 10) > COARSEST) removeValue(keys.CURRENT_POSITION);
    storeValue(keys.MULTI_FLOOR_SELECTED_ASSETS, floors);
    storeValue(keys.MAP_URL, query);
    await this.#router.navigate(['/maps/maps/list'], { info: 'trip' });
  }
}
