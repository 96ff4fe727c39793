import type { LatLng } from '../../../domain/facilities/sites/floor-files.ts';
import { latLngOf, STAIRS_GROUP, TRIP_GROUP } from '../../../domain/maps/map-features.ts';
import { legOn } from '../../../domain/maps/routing/floor-crossing.ts';
import { arrivalOn } from './arrival.ts';
import { prepareRouter } from './controls/map-controls.ts';
import { showNotice } from './dom.ts';
import { routing } from './hooks.ts';
import { currentPosition } from './current-position.ts';
import { setOpactiyOnMap } from './layer/marker-visibility.ts';
import { page } from './page-state.ts';
import {
  forget,
  getAllUrlParams,
  inTrip,
  isOn,
  keys,
  label,
  mark,
  store,
  stored,
  storedObject,
  tourFloors,
} from './storage.ts';

const GROUP_TOUR_MS = 1900;
const NEXT_FLOOR_MS = 2000;
const KIOSK_TOUR_MS = 3000;

/** The tour's stops on the shown floor; where it has none, the staircases. */
export function tourStops(): LatLng[] {
  const groups = page.thisGeoArea.specialPOIs;
  const name = getAllUrlParams().pn === 'cartaddedassets' ? TRIP_GROUP : stored(keys.ROUTE_NAMES);
  return groups[name ?? ''] ?? groups[STAIRS_GROUP] ?? [];
}

export const showTour = (start: LatLng | undefined, stops: LatLng[], highlight: boolean): unknown =>
  start &&
  routing.showIndoorShortestMultiplePOIRoute?.(start, stops, highlight, page.thisGeoArea.gaShowFloorPathNetwork);

async function groupTour(): Promise<void> {
  const [floors, position, stops] = [tourFloors(), currentPosition(), tourStops()];
  const start = position ?? arrivalOn(floors[0] ?? '');
  page.groupAnimationpathMove = true;
  await showTour(start, stops, false);
  if (!start || floors.length < 2) return;

  const ownFloor = position && stored(keys.FROM_FLOOR);
  const towards = page.building?.floorsData[ownFloor ? 0 : 1]?.features[0];
  Object.assign(page.multiFloorNav, {
    fromBuildingName: page.thisGeoArea.gaName,
    fromFloorId: ownFloor ?? floors[0],
    fromLatLng: storedObject<LatLng>(keys.PATH_ENDING_POINTS) ?? stops.at(-1) ?? start,
    toBuildingName: page.thisGeoArea.gaName,
    toFloorId: ownFloor ? floors.find((floor) => floor !== ownFloor) : floors[1],
    toLatLng: towards && latLngOf(towards),
  });
  routing.groupLocateMultifloorNavigation?.(start);
}

/** The tour through a trip's stops, or along a predefined route. */
export function startGroupTour(): void {
  page.nearFleets = true;
  page.nearSpecialPath = false;
  store(keys.UPDATE_MAP, false);
  forget(keys.PATH_ENDING_POINTS, keys.NEAREST_STAIRS);
  setTimeout(() => void groupTour(), GROUP_TOUR_MS);
}

let nextFloorTimer: ReturnType<typeof setTimeout> | undefined;

/** After a change of floor, a tour goes on from the staircase; on its first floor, from the entry. */
export function continueTourLater(): void {
  clearTimeout(nextFloorTimer);
  nextFloorTimer = setTimeout(() => {
    const [[first], { floorToShow, specialPOIs }] = [tourFloors(), page.thisGeoArea];
    if (first === undefined || !inTrip() || !isOn(keys.UPDATE_MAP) || !Object.keys(specialPOIs).length) return;
    // A leg of the route across floors has been drawn with the floor.
    if (legOn(floorToShow, page.multiFloorNav)) return;
    prepareRouter();
    const isFirst = floorToShow === (page.multiFloorNav.fromFloorId ?? first);
    showTour(isFirst ? arrivalOn(first) : storedObject<LatLng>(keys.NEAREST_STAIRS), tourStops(), false);
  }, NEXT_FLOOR_MS);
}

/** From where people come onto the floor to the nearest facilities of the type that was chosen at the kiosk. */
export function startKioskTour(): void {
  const [layer, type] = [page.thisGeoArea, stored(keys.KIOSK_MENU_TYPE)];
  const entry = arrivalOn(stored(keys.F_CURRENT_FLOOR_NAME) ?? '');
  forget(keys.FROM_NAV_PATH);
  mark(keys.SHOW_ALL);
  setOpactiyOnMap(layer);
  layer.enabledspecial = type ?? false;
  setTimeout(() => {
    const stops = layer.specialPOIs[type ?? ''];
    if (stops) showTour(entry, stops, true);
    else {
      layer.enabledspecial = false;
      showNotice(label('otherfloor'));
    }
    forget(keys.KIOSK_MENU_TYPE, keys.MAP_URL);
  }, KIOSK_TOUR_MS);
}
