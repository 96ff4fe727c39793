import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import { isTourStop, latLngOf } from '../../../../domain/maps/map-features.ts';
import { isTour, locatedIdOf } from '../../../../domain/maps/map-url-params.ts';
import { isShown, nearestAround } from '../../../../domain/maps/marker-visibility.ts';
import { arrivalOn } from '../arrival.ts';
import { routing } from '../hooks.ts';
import { currentPosition } from '../current-position.ts';
import { page } from '../page-state.ts';
import { getAllUrlParams, isMarked, isOn, keys, langcode, store, stored, storedPoint, tourFloors } from '../storage.ts';
import { setVisible, type FacilityMarker } from './facility-markers.ts';
import type { GeoAreaLayer } from './geo-area-layer.ts';

/** How many markers show around a point when the setting is a switch, not a count. */
const USUAL_NEAREST = 5;

export const searchProperty = (): string => stored(keys.SEARCH_WITH) ?? 'facilityName';
/** A name or a code stands for one facility, any other property for a type. */
export const searchFindsOne = (): boolean => ['facilityName', 'facilityId'].includes(searchProperty());

/** Hides all markers but those nearest to the centres, and those that are always shown. */
export function showNearest(
  centres: (LatLng | undefined)[],
  isAlwaysShown?: (marker: FacilityMarker) => boolean,
): void {
  const markers = page.thisGeoArea.markers;
  const count = isOn(keys.SHOW_FLEETS) ? USUAL_NEAREST : Number(stored(keys.SHOW_FLEETS));
  const side = Number(stored(keys.RADIUS_METERS));
  const nearest = nearestAround(markers, ({ feature }) => latLngOf(feature), centres, side, count);
  for (const marker of markers) setVisible(marker, nearest.has(marker) || !!isAlwaysShown?.(marker));
}

/** A tour shows its stops, and what is nearest to where it is entered, begins and ends. */
export function groupLocateFleets(first: LatLng | undefined, last: LatLng | undefined): void {
  if (isMarked(keys.SHOW_ALL)) return;
  store(keys.START_BOUND_LAT, first?.[0] ?? null);
  store(keys.START_BOUND_LNG, first?.[1] ?? null);
  store(keys.END_BOUND_LAT, last?.[0] ?? null);
  store(keys.END_BOUND_LNG, last?.[1] ?? null);
  const { specialPOIs, enabledspecial } = page.thisGeoArea;
  if (!Object.keys(specialPOIs).length) return showNearest([]);
  const entry = currentPosition() ?? arrivalOn(tourFloors()[0] ?? '') ?? first;
  showNearest(
    [entry, first, last],
    ({ properties }) =>
      isTourStop(properties) || properties.fleetType === enabledspecial || properties.routeName === enabledspecial,
  );
}

/** Decides anew which markers are visible. */
export function setOpactiyOnMap(layer: GeoAreaLayer): void {
  if (isMarked(keys.FROM_NAV_PATH)) return routing.nearestFleets?.(storedPoint(keys.PATH_LAT, keys.PATH_LNG));
  const params = getAllUrlParams();
  const rules = {
    chosenType: layer.enabledspecial,
    language: langcode,
    locatedId: locatedIdOf(params),
    searchedId: Number(stored(keys.SEARCHED_ID)),
    searchesNames: searchFindsOne(),
  };
  for (const marker of layer.markers) setVisible(marker, isShown(marker.feature, rules));
  const hasStops = layer.markers.some(({ properties }) => properties.special === 'true' && isTourStop(properties));
  if (layer.enabledspecial !== false) routing.clearMultiFloorNavData?.();
  else if (hasStops && !isMarked(keys.SHOW_ALL)) page.nearFleets = true;
  if (page.nearFleets && isTour(params))
    groupLocateFleets(
      storedPoint(keys.START_BOUND_LAT, keys.START_BOUND_LNG),
      storedPoint(keys.END_BOUND_LAT, keys.END_BOUND_LNG),
    );
}
