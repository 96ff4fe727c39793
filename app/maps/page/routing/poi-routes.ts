/*
 * Draws indoor routes from one start towards several points: to the nearest of them, at once or
 * after trying each in turn, or through them as a tour. The drawing itself is left to the indoor
 * route module, whose totalDistance is read back after each trial. Planning a tour also narrows
 * the visible markers and clears the earlier indoor coordinates, so it has to come before the new
 * waypoints are set.
 */
import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import { isTour } from '../../../../domain/maps/map-url-params.ts';
import { nearestNext } from '../../../../domain/maps/routing/tour.ts';
import { groupLocateFleets } from '../layer/marker-visibility.ts';
import { page } from '../page-state.ts';
import { getAllUrlParams, inTrip, isOn, keys, store, storedObject, tourFloors } from '../storage.ts';
import { quickestOf, withRouter } from './floor-router.ts';
import { removePrevIndoorCoords, setIndoorWaypoints, showIndoorRoute, totalDistance } from './indoor-route.ts';

const MOST_SPECIAL_STOPS = 5;
const TRIAL_MS = 1000;

type PoiRoute = (start: LatLng, pois: readonly LatLng[], highlight: boolean, showNetwork: boolean) => Promise<void>;

export const showIndoorNearestPOIRouteNOGUI: PoiRoute = (start, pois, ...look) =>
  withRouter(() => {
    const nearest = quickestOf(start, pois);
    if (nearest) void showIndoorRoute(start, nearest, ...look);
  });

/** Shows the route to each point for a second, and then the shortest. */
export const showIndoorNearestPOIRoute: PoiRoute = async (start, pois, ...look) => {
  const pause = () => new Promise((done) => setTimeout(done, TRIAL_MS));
  // Only a strictly shorter route replaces the best one: with distances of 40, 25 and 25 the
  // second point wins. Without points it stays undefined and nothing is drawn.
  let best = { distance: Infinity, poi: undefined as LatLng | undefined };
  for (const poi of pois) {
    await pause();
    await showIndoorRoute(start, poi, ...look);
    if (totalDistance < best.distance) best = { distance: totalDistance, poi };
  }
  await pause();
  if (best.poi) await showIndoorRoute(start, best.poi, ...look);
};

export const isTripAcrossFloors = (): boolean => inTrip() && tourFloors().length > 1;

/** The order of a tour's stops. A trip shows only the markers near its first and last ones. */
export function planTour(start: LatLng, pois: readonly LatLng[]): LatLng[] {
  const stops = nearestNext(start, pois, page.nearSpecialPath ? MOST_SPECIAL_STOPS : Infinity);
  if (stops.length && page.nearFleets && isTour(getAllUrlParams())) groupLocateFleets(stops[0], stops.at(-1));
  removePrevIndoorCoords();
  return stops;
}

export const showIndoorShortestMultiplePOIRoute: PoiRoute = (start, pois, ...look) =>
  withRouter(() => {
    const waypoints = [start, ...planTour(start, pois)];
    if (isTripAcrossFloors() && !isOn(keys.UPDATE_MAP)) {
      // Stored before the staircase is added, so that the key holds the last stop, or the start
      // when there are no stops.
      store(keys.PATH_ENDING_POINTS, waypoints.at(-1));
      const stairs = storedObject<LatLng>(keys.NEAREST_STAIRS);
      if (stairs && !page.nearSpecialPath) waypoints.push(stairs);
    }
    void setIndoorWaypoints(waypoints, ...look);
    page.groupAnimationpathMove = true;
  });
