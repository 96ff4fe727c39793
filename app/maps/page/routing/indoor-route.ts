import L from 'leaflet';
import type { LatLng, Position } from '../../../../domain/facilities/sites/floor-files.ts';
import { legOn } from '../../../../domain/maps/routing/floor-crossing.ts';
import { pairOf, toLatLng, type Waypoint } from '../../../../domain/maps/routing/geometry.ts';
import type { Route, Router } from '../../../../domain/maps/routing/router.ts';
import { setSpinner } from '../app-window.ts';
import { popups } from '../hooks.ts';
import { page } from '../page-state.ts';
import { keys, label, labelWith, stored } from '../storage.ts';
import { loadNetwork, withRouter } from './floor-router.ts';
import { clearInstructions, instructionData, joinSteps, showInBox } from './instruction-box.ts';
import { nearestFleets } from './nearest-markers.ts';
import { addRouteControl, formatter, type RouteControl, type Strokes } from './route-control.ts';

const HIGHLIGHTED: Strokes = [
  ['white', 1, 4],
  ['#00b3FD', 0.9, 4, '7,12'],
  ['black', 0.15, 7],
];
const NORMAL: Strokes = [
  ['white', 1, 4],
  ['#00b3FD', 0.8, 4, '7,12'],
  ['#3479C3', 0.5, 7],
];

/** In pixels, as in routing.css: on a wider map, the list of turns covers the right edge. */
const [NARROW, LIST_WIDTH] = [820, 332];

let indoorRoutingControl: RouteControl | undefined;
let highlightRoute: boolean | undefined;
let networkDrawing: { remove(): void } | undefined;
let [fromLatLon, toLatLon]: (LatLng | undefined)[] = [];

/** In metres; infinite when the last routing has found nothing. */
export let totalDistance = Infinity;

export function removeIndoorRoute(): void {
  indoorRoutingControl?.remove();
  networkDrawing?.remove();
  indoorRoutingControl = networkDrawing = undefined;
  dropSteps();
}

export function removePrevIndoorCoords(): void {
  fromLatLon = toLatLon = undefined;
}

export function initializeRouter(_map: L.Map, url: string | undefined, onReady?: () => void): Promise<void> {
  if (loadNetwork(url)) {
    removePrevIndoorCoords();
    removeIndoorRoute();
  }
  return withRouter(() => onReady?.());
}

/** Makes the router that of this floor. The whole building has the paths of its first floor. */
export function routeOnFloor(floor: string, onReady?: () => void): Promise<void> {
  const { map, gaFloorPathUrls, gaFloors } = page.thisGeoArea;
  return initializeRouter(map, gaFloorPathUrls[floor || (gaFloors[0] ?? '')], onReady);
}

/** Fits the map to a leg, with room around it. */
export function setBounds(path: readonly Position[] = []): void {
  if (!path.length) return;
  const bounds = L.latLngBounds(path.map(toLatLng));
  const { map } = page;
  const covered = map.getSize().x > NARROW ? L.point(LIST_WIDTH, 0) : L.point(0, 0);
  // A leg of one point fits at any zoom.
  const zoom = path.length > 1 ? map.getBoundsZoom(bounds, false, covered) - 1 : page.zoomfinal;
  const centre = map.unproject(map.project(bounds.getCenter(), zoom).add(covered.divideBy(2)), zoom);
  map.setView(centre, zoom, { animate: false });
}

function dropSteps(): void {
  totalDistance = Infinity;
  Object.assign(page.thisGeoArea, { totaldistance: '', totaltime: '' });
  clearInstructions();
}

async function goOnTo(floor: string): Promise<void> {
  await page.thisGeoArea.changeFloorTo(floor);
  await withRouter(
    () => page.thisGeoArea.floorToShow === floor && showInBox(labelWith('reached', floor), 'fas fa-stairs'),
  );
}

function recordSteps({ instructions, coordinates, summary }: Route): void {
  const [length, time] = [formatter.formatDistance(summary.totalDistance), formatter.formatTime(summary.totalTime)];
  clearInstructions();
  for (const step of instructions) {
    const distance = step.distance ? formatter.formatDistance(step.distance) : '';
    instructionData(
      formatter.formatInstruction(step),
      distance,
      coordinates[step.index]!,
      formatter.getIconName(step),
      length,
      time,
    );
  }
  const leg = legOn(page.thisGeoArea.floorToShow, page.multiFloorNav);
  if (leg) joinSteps(leg, goOnTo);
  showInBox(label('stepbystep'), 'fas fa-person-walking');
  if (page.awaitsSummary || document.getElementById('stepsMoreBtn')?.offsetParent) popups.getDirections?.();
}

function routeFound(router: Router, waypoints: readonly Waypoint[], route: Route): void {
  recordSteps(route);
  totalDistance = route.summary.totalDistance;
  if (stored(keys.FROM_NAV_PATH)) nearestFleets(pairOf(waypoints[1]!.latLng));
  // Fitting each leg of a tour in turn would leave the last one in view as well.
  const [from, to] = waypoints.slice(page.groupAnimationpathMove ? -2 : 0);
  setBounds(router.pathBetween(from!.latLng, to!.latLng)?.path);
}

function offerNetwork({ _pathFinder }: Router): { remove(): void } {
  const look = { weight: 1, opacity: 0.4, interactive: false, renderer: L.canvas() };
  const lines = L.featureGroup(_pathFinder.compacted().map((ends) => L.polyline(ends.map(toLatLng), look)));
  const control = L.control.layers(undefined, { 'Routing Network': lines }, { position: 'bottomleft' }).addTo(page.map);
  return { remove: () => [control, lines, look.renderer].forEach((part) => part.remove()) };
}

function initializeRoutingControl(router: Router, highlight: boolean, showNetwork: boolean): RouteControl {
  if (showNetwork) networkDrawing = offerNetwork(router);
  return addRouteControl(page.map, {
    className: 'indoor-route',
    router,
    title: label('inddirections') || 'Directions',
    firstNumber: 0,
    dragIntervalMs: 100,
    line: highlight ? HIGHLIGHTED : NORMAL,
    fitsMap: false,
    onArrow: () => popups.toggledirections?.(),
  })
    .on('routesfound', ({ waypoints, routes }) => routeFound(router, waypoints, routes[0]!))
    .on('routingerror', dropSteps);
}

export function setIndoorWaypoints(
  waypoints: readonly (LatLng | undefined)[],
  highlight: boolean,
  showNetwork: boolean,
): Promise<void> {
  return withRouter((router) => {
    if (highlight !== highlightRoute) removeIndoorRoute();
    highlightRoute = highlight;
    dropSteps();
    indoorRoutingControl ??= initializeRoutingControl(router, highlight, showNetwork);
    indoorRoutingControl.setWaypoints(waypoints);
    setSpinner(false);
  });
}

/** An end that is left out, or has a coordinate of 0, is the one given before. */
export function showIndoorRoute(
  from: LatLng | undefined,
  to: LatLng | undefined,
  highlight = false,
  showNetwork = page.thisGeoArea.gaShowFloorPathNetwork,
): Promise<void> {
  if (from?.every(Boolean)) fromLatLon = from;
  if (to?.every(Boolean)) toLatLon = to;
  return setIndoorWaypoints(fromLatLon && toLatLon ? [fromLatLon, toLatLon] : [from, to], highlight, showNetwork);
}
