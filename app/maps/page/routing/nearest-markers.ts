import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import { latLngOf, type MapFeature } from '../../../../domain/maps/map-features.ts';
import { currentPosition } from '../current-position.ts';
import { isVisible } from '../layer/facility-markers.ts';
import { showNearest } from '../layer/marker-visibility.ts';
import { page } from '../page-state.ts';
import { keys, mark, store, storedObject } from '../storage.ts';

/** Leaves only the markers nearest to where a route is entered and to its destination. */
export function nearestFleets(destination: LatLng | undefined): void {
  const from = storedObject<MapFeature>(keys.FROM_ASSET);
  store(keys.PATH_LAT, destination?.[0] ?? null);
  store(keys.PATH_LNG, destination?.[1] ?? null);
  showNearest([destination, currentPosition() ?? (from?.geometry ? latLngOf(from) : page.start)]);
  if (page.thisGeoArea.markers.some(isVisible)) mark(keys.FROM_NAV_PATH);
}
