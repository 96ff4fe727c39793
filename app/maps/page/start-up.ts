/*
 * Brings the map page up, from the stored state and the URL parameters to a drawn map in the right
 * mode. A building's floors are read first, because the map's centre, zoom and base layer opacity
 * depend on them. Then the map and its facility layer are made, and once the layer is drawn the
 * requested facility is ringed and the tour, kiosk or route mode begins. The steps share their
 * results through the page object, so their order matters.
 */
import L from 'leaflet';
import type { LatLng } from '../../../domain/facilities/sites/floor-files.ts';
import type { FloorsData } from '../../../domain/facilities/sites/floors-data.ts';
import { noFloors, readFloorSet, WHOLE_BUILDING, type FloorSet } from '../../../domain/maps/floor-set.ts';
import { latLngOf, type MapFeature, type Selection } from '../../../domain/maps/map-features.ts';
import { buildingNameOf, isTour, type MapUrlParams } from '../../../domain/maps/map-url-params.ts';
import { ignoreComposedKeys } from '../../core/platform/composed-keys.ts';
import { followAppTheme } from './app-theme.ts';
import { tellApp } from './app-window.ts';
import { initBaseMapLayers } from './base-layers.ts';
import { connectBottomSheet, displayBottomSheet, facilityBadge, facilityLines } from './bottom-sheet.ts';
import { chooseBookmarkControl } from './controls/bookmark-choice.ts';
import { createSearchControl } from './controls/facility-search.ts';
import { addControls, prepareRouter } from './controls/map-controls.ts';
import { flyToLocationAfterDelay, initMap, MAX_ZOOM, setClickEventsToGetMapLatLon } from './create-map.ts';
import { button, hideNotice } from './dom.ts';
import { routing } from './hooks.ts';
import { featureOnMap, kioskAngle, onMap } from './kiosk-rotation.ts';
import { boundsOf } from './layer/floor-plan.ts';
import { GeoAreaLayer } from './layer/geo-area-layer.ts';
import { page } from './page-state.ts';
import { gaPopupCallback } from './popups/marker-clicks.ts';
import { apiBase, bucket, readJson } from './requests.ts';
import {
  forget,
  getAllUrlParams,
  isOn,
  keys,
  label,
  mapSettings,
  store,
  stored,
  storedObject,
  type LabelName,
} from './storage.ts';
import { startGroupTour, startKioskTour } from './tours.ts';

/**
 * The ring takes no clicks, so they still reach the marker inside it.
 */
const RING = { radius: 30, color: '#FFFF00', weight: 5, fill: true, interactive: false, className: 'located' };
const NAME_TAG: L.TooltipOptions = {
  permanent: true,
  direction: 'bottom',
  offset: [0, 28],
  opacity: 1,
  className: 'name-tag',
};

function prepare(): void {
  // Left over from an earlier visit, these would steer the new one.
  forget(keys.FROM_NAV_PATH, keys.SHOW_ALL, keys.KIOSK_FROM_TO);
  // True for a browser whose user agent names no phone or tablet.
  store(keys.DEVICE, !/iphone|ipad|android|tablet|phablet/i.test(navigator.userAgent));
  for (const named of document.querySelectorAll<HTMLElement>('[data-label]'))
    named.ariaLabel = label(named.dataset['label'] as LabelName);
  connectBottomSheet();
  ignoreComposedKeys();
  // On a phone it would cover what is opened next.
  for (const touch of ['pointerdown', 'keydown']) addEventListener(touch, hideNotice, true);
  page.selection = storedObject<Selection>(keys.SELECTED_FLEET);
}

/** Reads the building's floor files, and turns all that is on them as a kiosk shows it. */
async function setUpFloors(building: FloorsData, params: MapUrlParams): Promise<FloorSet> {
  const angle = kioskAngle(params);
  const floors = await readFloorSet(building, { ...params, bucket: bucket(), apiBase: apiBase(), angle }, readJson);
  const corners = floors.corners[WHOLE_BUILDING];
  // Without an angle, or without corners for the whole building, nothing is turned and
  // page.rotation stays unset.
  if (angle && corners) {
    const { lat, lng } = boundsOf(corners).getCenter();
    // One centre, that of the whole building, serves all floors, so that they stay aligned with
    // each other. It is set before the features below go through featureOnMap, and baseMapOpacity
    // reads it later.
    page.rotation = { angle, centre: [lat, lng] };
    for (const key of [keys.FROM_ASSET, keys.TO_ASSET]) {
      const end = storedObject<MapFeature>(key);
      // The stored ends of a route are replaced by their turned copies, so that they match the
      // floor as it is shown.
      if (end?.geometry) store(key, featureOnMap(end));
    }
  }
  const floorsData = building.floorsData.map((floor) => ({ ...floor, features: floor.features.map(featureOnMap) }));
  page.building = { ...building, floorsData };
  page.entrycordinates = floors.entries;
  // Needs at least one floor, which the caller has checked. The first floor's zoom levels count
  // for the whole building, and a missing one keeps the page's value.
  page.zoominit = floorsData[0]!.floor_plan_details.start_zoom ?? page.zoominit;
  page.zoomfinal = floorsData[0]!.floor_plan_details.final_zoom ?? page.zoomfinal;
  return floors;
}

function baseMapOpacity(): number {
  // A turned plan no longer fits the base map, which can't turn with it, so the base map is made
  // invisible; a kiosk screen does without it as well.
  if (page.rotation || isOn(keys.KIOSK_SCREEN)) return 0;
  return page.building ? 0.8 : 1;
}

/** Rings the facility that the app asked for, if it is on the floor. */
function showSelectedFacility(): MapFeature | undefined {
  // Markers exist only once the layer has been drawn, so this must run after that. Without a
  // selection, or without its marker on this floor, nothing is ringed and the result is undefined.
  const marker = page.selection && page.thisGeoArea.markerOf(page.selection.facilityId);
  if (!marker) return undefined;
  page.selectedFleetMarker = L.circleMarker(marker.getLatLng(), RING).addTo(page.map);
  if (page.selection?.person) {
    // The route's summary takes the sheet, so the name stands at the ring.
    const { feature } = marker;
    const name = button('card', () => gaPopupCallback(marker), facilityBadge(feature), facilityLines(feature));
    // Otherwise a click on the name would also count as a click on the map.
    L.DomEvent.disableClickPropagation(name);
    page.selectedFleetMarker.bindTooltip(name, NAME_TAG);
  }
  page.map.setView(marker.getLatLng(), page.zoomfinal, { animate: false });
  displayBottomSheet(marker);
  return marker.feature;
}

/** What the screen that opened the map asks for. */
function startMode(params: MapUrlParams, selected: MapFeature | undefined): void {
  // The modes exclude each other, and the first match returns. Only a map opened for none of them
  // goes on to the route at the end.
  prepareRouter();
  if (isTour(params)) return startGroupTour();
  if (params.pn === 'kioskhomescreen') return startKioskTour();
  if (params.pn === 'home' || params.pn === 'facilities') return forget(keys.TO_ASSET, keys.FROM_ASSET);
  // Anyone who locates a person names only their place; the ends of an earlier route must not count, nor when that
  // place isn't on the map.
  if (page.selection) forget(keys.TO_ASSET, keys.FROM_ASSET);
  if (selected) store(keys.TO_ASSET, selected);
  page.groupAnimationpathMove = false;
  routing.clearInstructions?.();
  // Read after the keys have been settled above: with a selection it is true only if that facility
  // was found on the map, and without one an earlier destination still counts.
  page.awaitsSummary = !!stored(keys.TO_ASSET);
  routing.navpath?.(!!selected);
}

export async function onloadInit(): Promise<void> {
  prepare();
  const params = getAllUrlParams();
  // The parameter holds the storage key of the record, not the record itself. The record is either
  // a building with floors or a single feature.
  const record = params.ut === 'locate' ? storedObject<Partial<FloorsData & MapFeature>>(params.sr ?? '') : undefined;
  const firstFloor = params.fp === 'true' ? record?.floorsData?.[0] : undefined;
  // With a building, the floor stored under the named key, or else the whole building; without
  // one, '0'.
  const floorToShow = (firstFloor && stored(params.cfn ?? '')) ?? (firstFloor ? WHOLE_BUILDING : '0');
  // Routes and bookmarks look for the floor here, whichever key has named it.
  if (firstFloor) store(keys.F_CURRENT_FLOOR_NAME, floorToShow);
  // The page stays hidden until both the floors and the theme are ready.
  const [floors] = await Promise.all([
    firstFloor ? setUpFloors(record as FloorsData, params) : noFloors([floorToShow]),
    followAppTheme(),
  ]);
  document.body.hidden = false;
  tellApp('map-shown');

  const geometry = firstFloor?.geometry ?? record?.geometry;
  const { latitude, longitude } = mapSettings;
  const home: LatLng | undefined = latitude && longitude ? [latitude, longitude] : undefined;
  const centre = geometry ? onMap(latLngOf({ geometry })) : home;
  // An entry to the building is preferred as the start; the centre stands in for it.
  page.start = floors.entry ?? centre;

  // The opacity depends on page.rotation and page.building, so the layers can't be made before
  // setUpFloors has finished. With neither a place nor a home the map opens at latitude 20,
  // longitude 0.
  const map = (page.map = initMap(centre ?? [20, 0], MAX_ZOOM, initBaseMapLayers(MAX_ZOOM, baseMapOpacity()), 'Bing'));
  const layer = (page.thisGeoArea = new GeoAreaLayer());
  layer.addGeoAreaDetails({
    gaName: buildingNameOf(params),
    gaGeojsonurl: params.fp ? params.sr : params.cu,
    gaFloors: floors.floors,
    gaFloorIds: floors.floorIds,
    gaFloorMapsUrls: floors.planUrls,
    gaFloormapcoords: floors.corners,
    gaFloorPathUrls: floors.pathUrls,
    gaFloorPathBounds: floors.boundaries,
    gaShowFloorMaps: true,
    gaShowFloorPathNetwork: false,
    showFloorResizeMarkers: false,
    floorToShow,
    disableClusterAtZoom: mapSettings.cluster_level_zoom ?? 18,
    gaPopupCallback,
    map,
  });
  // With nothing to locate, the whole plan is what there is to see.
  const overview = !params.cfleetid && layer.planBounds();
  // Either the plan is fitted or the map flies to the centre, never both, since the later flight
  // would undo the fit.
  if (overview) map.fitBounds(overview, { animate: false, padding: [8, 8] });
  else if (centre) flyToLocationAfterDelay(centre, page.zoomfinal);
  setClickEventsToGetMapLatLon(map);
  layer.addTo(map);
  createSearchControl();
  addControls();
  // The search for the selected marker below relies on the drawn layer.
  await Promise.all([layer.drawn, chooseBookmarkControl()]);

  const selected = showSelectedFacility();
  // Set only when floors were read, so a map without a building starts no mode.
  if (page.building) startMode(params, selected);
  forget(keys.KIOSK_FROM_TO);
  if (isOn(keys.KIOSK_HOME_TO_LOCATION)) routing.kioskFromToAssets?.();
}
