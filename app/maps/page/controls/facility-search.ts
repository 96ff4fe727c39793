/*
 * Builds the search control and carries out what a pick leads to. Typed text is matched against
 * the shown floor's markers and, where single facilities are searched, the building's other floors
 * too. A pick changes the floor if it must, rings the facility, and then either selects its marker
 * or starts a delayed tour of its type. The ring and the tour's timer are shared state of the
 * module: they are dropped before a new result is shown and when the box is cleared.
 */
import L from 'leaflet';
import { latLngOf, type MapFeature } from '../../../../domain/maps/map-features.ts';
import { searchedText } from '../../../../domain/records/searched-text.ts';
import { arrivalOn } from '../arrival.ts';
import { directionsButton, displayBottomSheet, facilityBadge, facilityLines } from '../bottom-sheet.ts';
import { element } from '../dom.ts';
import { popups, removeIndoorRouteAndEnds, routing } from '../hooks.ts';
import { nameOf, type FacilityMarker } from '../layer/facility-markers.ts';
import { buildingFeatures } from '../layer/floor-drawing.ts';
import { searchFindsOne, searchProperty, setOpactiyOnMap } from '../layer/marker-visibility.ts';
import { page } from '../page-state.ts';
import { enabledinfopopup, forget, keys, label, mark, store, type LabelName } from '../storage.ts';
import { showTour } from '../tours.ts';
import { controlOf } from './corner-button.ts';
import { visitorHeatMap } from './heat-map.ts';
import { prepareRouter } from './map-controls.ts';
import { searchBox } from './search-box.ts';

const TYPE_TOUR_MS = 3000;
const MOST_TIPS = 30;

/** Where names aren't what is searched, the box says so. */
const BOX_NAMES: Readonly<Record<string, LabelName>> = { facilityId: 'searchnumber', facilityType: 'searchtype' };

/**
 * Both are read once, as the module loads, and decide for the life of the page whether a pick
 * means one facility or a whole type.
 */
const property = searchProperty();
const findsOne = searchFindsOne();

const valueOf = ({ properties }: MapFeature) =>
  String((properties as Record<string, string | undefined>)[property] ?? '');
/**
 * The text a person sees. For a type that is its display name, or the raw value if it has none.
 */
function textOf(feature: MapFeature): string {
  if (property === 'facilityName') return nameOf(feature);
  return (property === 'facilityType' && feature.properties.facilityTypeDisplayName) || valueOf(feature);
}

let ring: L.Layer | undefined;
let tourTimer: ReturnType<typeof setTimeout> | undefined;

/** The shown floor's facilities first, then those of the other floors. */
function find(text: string): MapFeature[] {
  const { markers, floorToShow } = page.thisGeoArea;
  // The shown floor is left out here because its facilities already come from the markers, and
  // would otherwise be found twice.
  const elsewhere = findsOne ? buildingFeatures().filter(({ properties }) => properties.level !== floorToShow) : [];
  // Either text may match, so a type is found by its display name as well as by its raw value.
  const found = [...markers.map(({ feature }) => feature), ...elsewhere].filter((one) =>
    [textOf(one), valueOf(one)].some((value) => searchedText(value).includes(searchedText(text))),
  );
  // In a search by type, the first facility found stands for its whole type: two classrooms and an
  // office give two rows. The cut comes after the grouping, so the limit counts types and not
  // facilities.
  return (findsOne ? found : [...Map.groupBy(found, valueOf).values()].map(([first]) => first!)).slice(0, MOST_TIPS);
}

function rowOf(feature: MapFeature): Node[] {
  const { image } = feature.properties;
  const picture = image ? Object.assign(element('img', 'badge'), { src: image, alt: '' }) : facilityBadge(feature);
  const title = property === 'facilityId' ? `${valueOf(feature)} ${nameOf(feature)}` : textOf(feature);
  return [picture, findsOne ? facilityLines(feature, title) : element('strong', '', title)];
}

/**
 * Hiding the heat map also makes a reply that is still on its way count as late, so it can't
 * appear over the next result.
 */
function dropLastResult(): void {
  clearTimeout(tourTimer);
  ring?.remove();
  visitorHeatMap(undefined, false);
}

/** All markers, and no route. */
function showAll(): void {
  forget(keys.FROM_NAV_PATH);
  mark(keys.SHOW_ALL);
  routing.clearMultiFloorNavData?.();
  removeIndoorRouteAndEnds();
  page.thisGeoArea.enabledspecial = false;
  setOpactiyOnMap(page.thisGeoArea);
}

function select(marker: FacilityMarker): void {
  page.nearFleets = false;
  showAll();
  page.theMarker?.remove();
  page.selectedFleetMarker?.remove();
  popups.getReviews?.(marker.feature);
  displayBottomSheet(marker, directionsButton(marker.feature));
  if (enabledinfopopup) popups.displayMapPopup?.(marker, marker.getLatLng());
}

/** To the nearest facilities of the type. Only the special types have their points at hand. */
function tourType(type: string): void {
  const layer = page.thisGeoArea;
  const floor = layer.floorToShow;
  layer.enabledspecial = type;
  page.nearSpecialPath = true;
  tourTimer = setTimeout(() => {
    // The stops belong to the floor that was shown at the pick. If another one is shown when the
    // time is up, the tour is dropped.
    if (layer.floorToShow !== floor) return;
    layer.enabledspecial = type;
    page.nearFleets = true;
    forget(keys.SHOW_ALL, keys.FROM_NAV_PATH);
    setOpactiyOnMap(layer);
    const ofType = layer.markers.filter(({ feature }) => valueOf(feature) === type);
    // Types without points of their own get the positions of this floor's markers whose raw type
    // is equal.
    const stops = layer.specialPOIs[type] ?? ofType.map(({ feature }) => latLngOf(feature));
    showTour(arrivalOn(floor) ?? page.start, stops, true);
  }, TYPE_TOUR_MS);
}

async function picked(feature: MapFeature): Promise<void> {
  const { map, thisGeoArea: layer } = page;
  if (!page.building) return;
  // A facility without a marker here is on another floor, so that floor is opened first. Its
  // markers are there only after the wait, which is why the marker is looked up again below.
  if (!layer.markerOf(feature.facilityId) && feature.properties.level) {
    routing.clearMultiFloorNavData?.();
    await layer.pickFloor(feature.properties.level);
  }
  const marker = layer.markerOf(feature.facilityId);
  if (!marker) return;
  // Comes after the last early return, so a pick that finds no marker leaves the former result
  // alone. It has to come before the new ring and timer are stored, or the old ones could no
  // longer be removed.
  dropLastResult();
  prepareRouter();
  store(keys.SEARCHED_ID, feature.facilityId);
  ring = L.circleMarker(latLngOf(feature), { radius: 20, color: '#ffcc33', interactive: false }).addTo(layer);
  if (!findsOne) tourType(valueOf(feature));
  map.setView(latLngOf(feature), page.zoomfinal, { animate: false });
  if (findsOne) select(marker);
}

function cleared(): void {
  dropLastResult();
  forget(keys.SEARCHED_ID);
  showAll();
  page.map.setZoom(page.zoomfinal);
}

export function createSearchControl(): L.Control {
  const name = label(BOX_NAMES[property] ?? 'search');
  // `reset` is kept on the control so that other code can empty the box. It doesn't call
  // `cleared`, so the ring and a waiting tour outlast it.
  const { box, reset } = searchBox({ name, find, rowOf, textOf, picked: (feature) => void picked(feature), cleared });
  page.controlSearch = Object.assign(controlOf('topleft', box), { reset });
  return page.controlSearch.addTo(page.map);
}
