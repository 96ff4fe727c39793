import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import { latLngOf, type MapFeature } from '../../../../domain/maps/map-features.ts';
import { showSpinner } from '../app-window.ts';
import { entranceFloor } from '../arrival.ts';
import { currentPosition } from '../current-position.ts';
import { page } from '../page-state.ts';
import { forget, getAllUrlParams, isOn, keys, mark, store, stored, storedObject } from '../storage.ts';
import { routeOnFloor } from './indoor-route.ts';
import { clearMultiFloorNavData, clearMultiFloorPopups, doMultiFloorNavigation } from './multi-floor.ts';
import { nearestFleets } from './nearest-markers.ts';

const ROUTE_MS = 2000;
const LOOK_MS = 500;
const WAIT_MS = 4000;

export interface Place {
  readonly floor: string;
  readonly point: LatLng;
}

/** The whole building's view has the paths of the first floor. */
export const shownFloor = (): string => page.thisGeoArea.floorToShow || entranceFloor();

function storedPlace(key: string): Place | undefined {
  const feature = storedObject<Partial<MapFeature>>(key);
  if (!feature?.geometry) return undefined;
  return { floor: feature.properties?.level ?? shownFloor(), point: latLngOf(feature as MapFeature) };
}

const placeOn = (floor: string, point: LatLng | undefined): Place | undefined => point && { floor, point };
/** Where routes begin when nobody knows where the person is. */
export const entrance = (): Place | undefined => placeOn(entranceFloor(), page.entrycordinates[entranceFloor()]);

let pending: ReturnType<typeof setTimeout> | undefined;

/** A route that is still waiting to be drawn gives way to whatever is asked for next. */
export const cancelNavigation = (): void => clearTimeout(pending);
function later(action: () => unknown, delay: number): void {
  cancelNavigation();
  pending = setTimeout(action, delay);
}

export async function routeBetween(from: Place | undefined, to: Place | undefined, showsEnd = false): Promise<void> {
  if (!from || !to) return;
  const layer = page.thisGeoArea;
  clearMultiFloorNavData();
  Object.assign(page.multiFloorNav, {
    fromBuildingName: layer.gaName,
    fromFloorId: from.floor,
    fromLatLng: from.point,
    toBuildingName: layer.gaName,
    toFloorId: to.floor,
    toLatLng: to.point,
  });
  await doMultiFloorNavigation(layer, { showsEnd });
}

/**
 * To the stored destination: from the stored start, or else from where the person is, or else from the entrance.
 * A place that was located stays in sight: `showsEnd`.
 */
export function navpath(showsEnd = false): void {
  void routeOnFloor(shownFloor());
  page.infopopup?.close();
  clearMultiFloorPopups();
  page.thisGeoArea.enabledspecial = false;
  const [from, to, position] = [storedPlace(keys.FROM_ASSET), storedPlace(keys.TO_ASSET), currentPosition()];
  if (position) store(keys.NAVIGATE, true);
  // The app hears of this, and looks up the person's floor.
  showSpinner();
  if (!to) return;
  const isEvent = getAllUrlParams().pn === 'publicevents';
  const start = isEvent ? placeOn(to.floor, from?.point) : from;
  if (start || !position) later(() => routeBetween(start ?? entrance(), to, showsEnd && !start), ROUTE_MS);
  // By then the app has said on which floor the person is, if it knows.
  else later(() => timeoutFunction(0, position, to, showsEnd), ROUTE_MS);
  nearestFleets(to.point);
}

function takeStoredEnds(): [Place | undefined, Place | undefined] {
  const ends = [storedPlace(keys.FROM_ASSET), storedPlace(keys.TO_ASSET)] as const;
  forget(keys.FROM_LOCATION, keys.TO_ASSET, keys.FROM_ASSET);
  return [...ends];
}

export function kioskFromToAssets(): void {
  mark(keys.KIOSK_FROM_TO);
  void routeOnFloor(shownFloor());
  const [from, to] = takeStoredEnds();
  if (from && to) later(() => routeBetween(from, to), ROUTE_MS);
}

/** Waits for the app to say on which floor the person is. Without an answer, it is the destination's. */
export function timeoutFunction(startedAt: number, start: LatLng, to: Place, showsEnd = false): void {
  const [ownFloor, position] = [stored(keys.FROM_FLOOR), currentPosition()];
  if (!ownFloor && Date.now() - startedAt < WAIT_MS)
    return later(() => timeoutFunction(startedAt, start, to, showsEnd), LOOK_MS);
  forget(keys.FROM_FLOOR);
  // The floor that the app names may be one of another building.
  if (ownFloor && page.thisGeoArea.gaFloors.includes(ownFloor))
    void routeBetween(placeOn(ownFloor, position ?? start), to, showsEnd);
  else if (isOn(keys.FROM_LOCATION)) void routeBetween(...takeStoredEnds());
  else void routeBetween(position ? placeOn(to.floor, start) : entrance(), to, showsEnd);
}
