/*
 * Runs the indoor context menu and the bar's list of special facility types, with the routes that
 * start from them. The menu's two direction items each put one end into the shared
 * `page.multiFloorNav`; when both are known the route across floors starts, and until then a lone
 * end is shown, unless an outdoor start or the person's position can serve. A tour by type leads
 * from the person's position, or else from a given point, to facilities of that type. `showAll`
 * ends routes and tours and brings the markers back.
 */
import L from 'leaflet';
import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import type { FloorsData } from '../../../../domain/facilities/sites/floors-data.ts';
import { iconClassOf } from '../../../../domain/facilities/sites/ui-icon.ts';
import { TRIP_GROUP } from '../../../../domain/maps/map-features.ts';
import { isTour } from '../../../../domain/maps/map-url-params.ts';
import { pairOf } from '../../../../domain/maps/routing/geometry.ts';
import { specialLabelOf } from '../../../../domain/maps/routing/tour.ts';
import { session } from '../../../core/session/session.ts';
import { tellApp } from '../app-window.ts';
import { arrivalOn } from '../arrival.ts';
import { hideFacilitiesBox } from '../controls/map-controls.ts';
import { menuItem, SEPARATOR } from '../create-map.ts';
import { button, byId, element, escaped, glyph } from '../dom.ts';
import { removeIndoorRouteAndEnds } from '../hooks.ts';
import { currentPosition } from '../current-position.ts';
import type { GeoAreaLayer } from '../layer/geo-area-layer.ts';
import { setOpactiyOnMap } from '../layer/marker-visibility.ts';
import { page } from '../page-state.ts';
import { bucket, readJson } from '../requests.ts';
import { forget, getAllUrlParams, inTrip, keys, label, langcode, mark, store, stored } from '../storage.ts';
import { routeOnFloor, showIndoorRoute } from './indoor-route.ts';
import { clearCrossing, clearMultiFloorNavData, doMultiFloorNavigation } from './multi-floor.ts';
import { cancelNavigation, shownFloor, timeoutFunction } from './navigation.ts';
import { walkIn } from './outdoor-legs.ts';
import { openOutdoorStart, removeOutdoorRoute } from './outdoor-route.ts';
import { showIndoorShortestMultiplePOIRoute } from './poi-routes.ts';

type Click = Parameters<NonNullable<L.ContextMenuItem['callback']>>[0];

/**
 * The same object that the other modules read through `page`, so an end is set by changing its
 * fields, not by replacing it.
 */
const nav = page.multiFloorNav;

/** A marker stands for its point, wherever its icon was hit. */
const pointOf = ({ latlng, relatedTarget }: Click): LatLng =>
  pairOf(relatedTarget instanceof L.Marker ? relatedTarget.getLatLng() : latlng);

/** Until both ends are known all markers stay, since the other end is picked among them. */
function setEnd(end: Partial<typeof nav>): boolean {
  cancelNavigation();
  page.controlBookmark?.remove();
  page.thisGeoArea.enabledspecial = false;
  clearCrossing();
  // Only the fields of the given end are overwritten; the other end stays as `nav` holds it at
  // this moment.
  const { fromLatLng, toLatLng } = Object.assign(nav, end);
  // False tells the caller that no route has started, so that it can show the lone end or find
  // another start.
  if (!fromLatLng || !toLatLng) return false;
  // While this mark is set, `setOpactiyOnMap` leaves the choice of markers to
  // `routing.nearestFleets`, so it is set before the route is asked for.
  mark(keys.FROM_NAV_PATH);
  void doMultiFloorNavigation(page.thisGeoArea);
  return true;
}

function setIFromLatLon(click: Click): void {
  const point = pointOf(click);
  // A start picked indoors replaces the outdoor one.
  if (openOutdoorStart()) removeOutdoorRoute();
  if (!setEnd({ fromBuildingName: page.thisGeoArea.gaName, fromFloorId: shownFloor(), fromLatLng: point }))
    void showIndoorRoute(point, undefined);
}

async function setIToLatLon(click: Click): Promise<void> {
  const to = { floor: shownFloor(), point: pointOf(click) };
  // Like the floor and the point above, both are read before the wait below, during which the
  // person may move or change floors.
  const [outdoors, position] = [openOutdoorStart(), currentPosition()];
  // Starts are tried in this order: an open outdoor start, an indoor start set earlier, the
  // person's position. If none of them serves, only the destination is shown.
  if (outdoors && (await walkIn(outdoors, to))) return removeOutdoorRoute();
  if (setEnd({ toBuildingName: page.thisGeoArea.gaName, toFloorId: to.floor, toLatLng: to.point })) return;
  if (!position || outdoors) return showIndoorRoute(undefined, to.point);
  mark(keys.FROM_NAV_PATH);
  store(keys.NAVIGATE, true);
  tellApp('custom-event');
  timeoutFunction(Date.now(), position, to);
}

/** The building as it is without the trip: from its published file, or else from the server. */
async function leaveTrip(layer: GeoAreaLayer): Promise<void> {
  // The building's own code goes before its parent's.
  const code = stored(keys.BUILDING_CODE) ?? stored(keys.PARENT_BUILDING_CODE);
  const building = await readJson<FloorsData>(
    `${bucket()}assets/enterprises/${session.contentEnterpriseId}/facilities/${code}/${langcode}.json`,
  );
  store(keys.CLEAR_PATH, true);
  if (!building) return layer.enableHeatMap(layer.gaFloorIds[layer.floorToShow]);
  // `updateMap` is given no building, so the new one must be in storage before the call.
  store(keys.LC_SINGLE_FLEET, building);
  await layer.updateMap();
}

/** Ends the route, with its instruction box, and shows every facility again. */
function showAll(): void {
  const layer = page.thisGeoArea;
  cancelNavigation();
  forget(keys.FROM_NAV_PATH, keys.SEARCHED_ID);
  mark(keys.SHOW_ALL);
  page.nearFleets = false;
  layer.clearSearch();
  layer.clearBottomSheet();
  clearMultiFloorNavData();
  removeIndoorRouteAndEnds();
  layer.enabledspecial = false;
  // The marks and flags must be settled by now. With FROM_NAV_PATH still set this would show only
  // what is nearest to the route, and without SHOW_ALL a layer with tour stops would raise
  // `nearFleets` again.
  setOpactiyOnMap(layer);
  if (isTour(getAllUrlParams())) void leaveTrip(layer);
}

/** To the nearest facilities of a special type, from where the person is, or else from `start`. */
function tourType(type: string, start: LatLng | undefined): void {
  const layer = page.thisGeoArea;
  cancelNavigation();
  page.theMarker?.remove();
  page.nearSpecialPath = page.nearFleets = page.groupAnimationpathMove = true;
  layer.enabledspecial = type;
  // Either mark would get in the tour's way in `setOpactiyOnMap`: the first makes it return early,
  // the second keeps `groupLocateFleets` from picking the nearest markers.
  forget(keys.FROM_NAV_PATH, keys.SHOW_ALL);
  setOpactiyOnMap(layer);
  const from = currentPosition() ?? start;
  void routeOnFloor(shownFloor());
  // With neither a position nor a start, the markers of the type are shown without a route.
  if (from)
    void showIndoorShortestMultiplePOIRoute(from, layer.specialPOIs[type] ?? [], true, layer.gaShowFloorPathNetwork);
}

export function specialsPath(type: string): void {
  // The bar's list has no clicked point, so the arrival point on the shown floor stands in for it.
  tourType(type, arrivalOn(shownFloor()));
  hideFacilitiesBox();
}

/** They come before the map's own items. */
export function getContextMenuItems({ specialPOIs }: GeoAreaLayer): L.ContextMenuItem[] {
  const tours = Object.keys(specialPOIs)
    .filter((type) => specialLabelOf(type) !== specialLabelOf(TRIP_GROUP))
    .sort((a, b) => (specialLabelOf(a) < specialLabelOf(b) ? -1 : 1))
    .map((type) => ({
      text: escaped(specialLabelOf(type)),
      iconCls: escaped(iconClassOf(specialPOIs[type]!.icontype)),
      callback: (click: Click) => tourType(type, pointOf(click)),
    }));
  // The disabled first item serves as a heading. Seven items are fixed; two tours and their
  // separator make ten, numbered 0 to 9. Numbering copies each item, so the shared SEPARATOR isn't
  // changed.
  return [
    { text: escaped(label('indoors')), disabled: true },
    menuItem('directionsfrom', 'play', setIFromLatLon),
    menuItem('directionsto', 'flag-checkered', (click) => void setIToLatLon(click)),
    menuItem('clear', 'eraser', showAll),
    SEPARATOR,
    menuItem('showall', 'eye', showAll),
    SEPARATOR,
    ...(tours.length ? [...tours, SEPARATOR] : []),
  ].map((item, index) => ({ ...item, index }));
}

function listSpecialTypes({ specialPOIs }: GeoAreaLayer): void {
  const entries = Object.entries(specialPOIs).map(([type, { icontype }]) =>
    element(
      'li',
      '',
      button('search-tip', () => specialsPath(type), glyph(icontype), specialLabelOf(type)),
    ),
  );
  // The list is replaced as a whole, so binding the menu again doesn't repeat its entries.
  byId('bar').replaceChildren(element('ul', 'facilities', ...entries));
  // The flag limits a tour to five stops, which a trip must not be.
  page.nearSpecialPath = entries.length > 0 && !inTrip();
}

/**
 * One constant function: Leaflet ignores a listener that is already there, so binding again
 * doesn't make it run twice.
 */
const prepareShownFloor = () => void routeOnFloor(shownFloor());

function bindMenu(targets: readonly L.Layer[], layer: GeoAreaLayer): void {
  // The items are worked out once, at binding, and shared by the targets. When the layer's special
  // types change, the menu must be bound again.
  const menu = { contextmenu: true, contextmenuInheritItems: true, contextmenuItems: getContextMenuItems(layer) };
  // The former menu is taken off first, so that the new one replaces it.
  for (const target of targets) target.unbindContextMenu().bindContextMenu(menu).on('contextmenu', prepareShownFloor);
  listSpecialTypes(layer);
}

export const bindIndNavContextMenu = (target: L.Layer, layer: GeoAreaLayer): void => bindMenu([target], layer);
/**
 * The menu hangs on the marker objects, so markers made later need another call.
 */
export const enableContextMenuOnMarker = (layer: GeoAreaLayer): void => bindMenu(layer.markers, layer);
