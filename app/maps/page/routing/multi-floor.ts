import L from 'leaflet';
import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import {
  chooseCrossing,
  commonStairs,
  legOn,
  staircasesOf,
  type Leg,
  type MultiFloorNav,
  type Staircases,
} from '../../../../domain/maps/routing/floor-crossing.ts';
import { cheapest, coordinateOf, metresBetween } from '../../../../domain/maps/routing/geometry.ts';
import { button, element, showNotice } from '../dom.ts';
import type { GeoAreaLayer } from '../layer/geo-area-layer.ts';
import { page } from '../page-state.ts';
import { keys, label, labelWith, mapSettings, store } from '../storage.ts';
import { tourStops } from '../tours.ts';
import { getNearestPOI } from './floor-router.ts';
import { removeIndoorRoute, routeOnFloor, setIndoorWaypoints, showIndoorRoute } from './indoor-route.ts';
import { isTripAcrossFloors, planTour } from './poi-routes.ts';

const nav = page.multiFloorNav;
let labels: L.Marker[] = [];
/** Where the trip begins, while the route is a trip's. */
let tripStart: LatLng | undefined;

export const getFloorlevelStairCases = (): Staircases => (page.building ? staircasesOf(page.building) : {});

export const findCommonStairsBetweenFloors = (layer: GeoAreaLayer, a: string, b: string): LatLng[] =>
  commonStairs(layer.gaFloorStairs ?? {}, a, b);

export function clearMultiFloorPopups(): void {
  for (const marker of labels) page.thisGeoArea.removeLayer(marker);
  labels = [];
}

/** The ends stay; the way between them is chosen anew. */
export function clearCrossing(): void {
  nav.fromExit = nav.toEntry = nav.transferBuildingName = nav.transferFloorId = tripStart = undefined;
  clearMultiFloorPopups();
}

export function clearMultiFloorNavData(): void {
  clearCrossing();
  for (const field of Object.keys(nav)) delete nav[field as keyof MultiFloorNav];
}

const labelsOf = ({ previous, next }: Leg): [string, string] => [
  previous === undefined ? label('start') : labelWith('fromfloor', previous),
  next === undefined ? label('arrive') : labelWith('tofloor', next),
];

/** Names the floors before and after this one, and leads there. The two labels open away from each other. */
function showMultiFloorNavPopup(layer: GeoAreaLayer, leg: Leg): void {
  const sides = leg.from[1] < leg.to[1] ? (['left', 'right'] as const) : (['right', 'left'] as const);
  const floors = [leg.previous ?? layer.floorToShow, leg.next ?? layer.floorToShow];
  labels = labelsOf(leg).map((text, i) => {
    const icon = L.divIcon({ iconSize: [10, 10], iconAnchor: [5, 10] });
    const direction = sides[i]!;
    return L.marker(i ? leg.to : leg.from, { icon, opacity: 0, keyboard: false })
      .bindTooltip(
        button('', () => layer.changeFloorTo(floors[i]!), element('p', '', text)),
        {
          permanent: true,
          interactive: true,
          opacity: 0.7,
          direction,
          offset: [direction === 'left' ? -12 : 12, 0],
          className: 'floor-label',
        },
      )
      .addTo(layer);
  });
  if (mapSettings.is_bookmarks_enabled === true) page.controlBookmark?.addTo(page.map);
}

/** A trip's leg takes in the floor's stops, and ends at the last one unless a staircase follows. */
function tripOver({ from, to, previous, next }: Leg, start: LatLng): LatLng[] {
  const first = previous === undefined ? start : from;
  const hasStops = previous === undefined || next === undefined;
  return [first, ...planTour(first, hasStops ? tourStops() : []), ...(next === undefined ? [] : [to])];
}

/** Draws the shown floor's leg and its labels. */
export async function restorePrevMultifloorNavPaths(layer: GeoAreaLayer): Promise<void> {
  const floor = layer.floorToShow;
  if (!legOn(floor, nav)) return;
  await routeOnFloor(floor, () => {
    const leg = layer.floorToShow === floor && legOn(floor, nav);
    if (!leg) return;
    clearMultiFloorPopups();
    const trip = tripStart && isTripAcrossFloors() && tripOver(leg, tripStart);
    if (trip) void setIndoorWaypoints(trip, false, layer.gaShowFloorPathNetwork);
    else void showIndoorRoute(leg.from, leg.to);
    if (nav.fromFloorId === nav.toFloorId) return;
    showMultiFloorNavPopup(layer, trip ? { ...leg, from: trip[0]!, to: trip.at(-1)! } : leg);
  });
}

/** The transfer floor's staircases may lie off the start floor's paths; then the straight line decides. */
function nearestStairs(from: LatLng, stairs: LatLng[]): LatLng | null {
  const distanceTo = (to: LatLng) => metresBetween(coordinateOf(from), coordinateOf(to));
  return getNearestPOI(from, stairs) ?? (from === nav.fromLatLng ? null : cheapest(stairs, distanceTo)!);
}

/** With both ends set: chooses the staircases where the floors differ, and shows one end's floor with its leg. */
export async function doMultiFloorNavigation(
  layer: GeoAreaLayer,
  { startOfTrip, showsEnd = false }: { startOfTrip?: LatLng; showsEnd?: boolean } = {},
): Promise<void> {
  const { fromFloorId: floor, fromLatLng, toFloorId } = nav;
  if (floor === undefined || toFloorId === undefined || !fromLatLng) return;
  clearCrossing();
  tripStart = startOfTrip;
  // The route may be cleared or replaced while the network loads.
  const isCurrent = () => nav.fromLatLng === fromLatLng && nav.toFloorId === toFloorId;
  if (floor !== toFloorId)
    await routeOnFloor(floor, () => {
      if (!isCurrent()) return;
      const crossing = chooseCrossing(layer.gaFloorStairs ?? {}, [floor, fromLatLng], toFloorId, nearestStairs);
      Object.assign(nav, crossing, crossing?.transferFloorId && { transferBuildingName: layer.gaName });
      if (crossing) return;
      removeIndoorRoute();
      showNotice(label('nostairs'));
    });
  if (!isCurrent()) return;
  const shown = showsEnd ? toFloorId : floor;
  if (layer.floorToShow !== shown) await layer.changeFloorTo(shown);
  else await restorePrevMultifloorNavPaths(layer);
}

/** A trip over two floors, whose ends are set. Each floor's stops are known only while it is shown. */
export async function groupLocateMultifloorNavigation(start: LatLng): Promise<void> {
  await doMultiFloorNavigation(page.thisGeoArea, { startOfTrip: start });
  if (nav.fromExit) store(keys.NEAREST_STAIRS, nav.fromExit);
}
