import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import { lengthOf, pairOf, toLatLng, type Waypoint } from '../../../../domain/maps/routing/geometry.ts';
import { NO_ROUTE, type Route, type Router } from '../../../../domain/maps/routing/router.ts';
import { _getInstructions } from '../../../../domain/maps/routing/turn-instructions.ts';
import { page } from '../page-state.ts';
import { label } from '../storage.ts';
import { addRouteControl, type RouteControl } from './route-control.ts';
import { fetchWalks, type Walk } from './route-service.ts';

/** In metres per second, for a walk that comes without its time. */
const WALKING_PACE = 1.25;

let routingControl: RouteControl | undefined;
let [fromLatLon, toLatLon]: (LatLng | undefined)[] = [];

function routeOf({ points, time }: Walk, waypoints: readonly Waypoint[]): Route {
  const coordinates = points.coordinates.map(toLatLng);
  const totalDistance = lengthOf(coordinates);
  const summary = { totalDistance, totalTime: time ? time / 1000 : totalDistance / WALKING_PACE };
  const instructions = _getInstructions(coordinates, waypoints);
  return { name: '', waypoints, inputWaypoints: waypoints, summary, coordinates, instructions };
}

/** Counts requests and removals, so that a late reply draws nothing. */
let turn = 0;

const router: Pick<Router, 'route'> = {
  async route(waypoints, callback, context) {
    const own = ++turn;
    // A dragged marker has moved its end.
    [fromLatLon, toLatLon] = waypoints.map(({ latLng }) => pairOf(latLng));
    const routes = (await fetchWalks(fromLatLon!, toLatLon!)).map((walk) => routeOf(walk, waypoints));
    if (own === turn) callback.call(context, routes.length ? null : NO_ROUTE, routes);
  },
};

/** An end that is left out stays where it was. */
export function showRoute(from: LatLng | undefined, to: LatLng | undefined): void {
  [fromLatLon, toLatLon] = [from ?? fromLatLon, to ?? toLatLon];
  if (!fromLatLon) return;
  routingControl ??= addRouteControl(page.map, {
    className: 'outdoor-route',
    router,
    title: label('outdirections'),
    firstNumber: 1,
    dragIntervalMs: 250,
    line: [
      ['white', 1, 4],
      ['#3479C3', 0.9, 4, '7,12'],
      ['black', 0.15, 7],
    ],
    alternative: [
      ['black', 0.15, 9],
      ['white', 0.8, 6],
      ['blue', 0.5, 2],
    ],
    fitsMap: true,
  });
  routingControl.setWaypoints([fromLatLon, toLatLon]);
}

export function removeOutdoorRoute(): void {
  turn++;
  routingControl?.remove();
  routingControl = fromLatLon = toLatLon = undefined;
}

/** The start that was picked outdoors, while it waits for its end. */
export const openOutdoorStart = (): LatLng | undefined => (toLatLon ? undefined : fromLatLon);
