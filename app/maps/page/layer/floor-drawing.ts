import L from 'leaflet';
import type { FloorFacility } from '../../../../domain/facilities/sites/floors-data.ts';
import {
  asPerson,
  asTripStop,
  completedBy,
  CreateHeatMapJson,
  getUniqueColorPropertiesFromJson,
  isOnFloor,
  isTourStop,
  latLngOf,
  specialGroupOf,
  type FacilitiesMapReply,
  type MapFeature,
} from '../../../../domain/maps/map-features.ts';
import { isTour, locatedIdOf } from '../../../../domain/maps/map-url-params.ts';
import { tellApp } from '../app-window.ts';
import { element } from '../dom.ts';
import { featureOnMap } from '../kiosk-rotation.ts';
import { page } from '../page-state.ts';
import { services } from '../requests.ts';
import { getAllUrlParams, inTrip, isOn, keys, langcode, store, storedObject } from '../storage.ts';
import { createMarkerCluster, pointToLayer, setVisible, type FacilityMarker } from './facility-markers.ts';
import type { GeoAreaLayer } from './geo-area-layer.ts';

export type LayerData = FacilitiesMapReply | { features: MapFeature[] } | FloorFacility[] | MapFeature;

/** So that the clusters of one spot stand side by side. */
const CLUSTER_STEP = 30;

/** The ids of the trip's stops, while its tour is shown. */
const tripStops = () =>
  getAllUrlParams().pn === 'cartaddedassets' && inTrip()
    ? (storedObject<{ _id: number }[]>(keys.SELECTED_ASSETS) ?? []).map(({ _id }) => _id)
    : undefined;

export const buildingFeatures = (): MapFeature[] => page.building?.floorsData.flatMap(({ features }) => features) ?? [];

/** The features of any source, and the colours that get clusters of their own: those of a collection. */
function contentOf(layer: GeoAreaLayer, data: LayerData) {
  const trip = tripStops();
  if (Array.isArray(data)) {
    const features: MapFeature[] = data.flatMap((floor) => floor.features ?? []);
    return { features: features.map((one) => (trip?.includes(one.facilityId!) ? asTripStop(one) : one)), colours: [] };
  }
  if ('facilitiesData' in data) {
    const stored = new Map(buildingFeatures().map((one) => [one.facilityId, one]));
    // The floor's own record is in the reply only to name it.
    const floorIds = Object.values(layer.gaFloorIds ?? {});
    const features = CreateHeatMapJson(data, trip)
      .features.filter(({ facilityId }) => !floorIds.includes(facilityId!))
      .map((live) => completedBy(featureOnMap(live), stored.get(live.facilityId)));
    return { features, colours: getUniqueColorPropertiesFromJson({ features }) };
  }
  const features = 'features' in data ? data.features : [data];
  return { features, colours: getUniqueColorPropertiesFromJson({ features }) };
}

const withPerson = (feature: MapFeature): MapFeature =>
  page.selection?.person && page.selection.facilityId === feature.facilityId
    ? asPerson(feature, page.selection.person, langcode, getAllUrlParams().pn)
    : feature;

/** A layer without a click handler of its own plays the video that the environment script names. */
function displayFleetInfo(marker: FacilityMarker): void {
  if (!services.video?.url) return;
  const frame = Object.assign(element('iframe'), {
    src: services.video.url,
    allow: 'autoplay',
    width: 100,
    height: 100,
  });
  page.map.openPopup(frame, marker.getLatLng(), { maxWidth: 100, maxHeight: 100 });
}

/** Gives what each new marker needs: its first visibility, its click, its special group. */
function onEachFeature(layer: GeoAreaLayer): (marker: FacilityMarker) => void {
  const [params, isTrip] = [getAllUrlParams(), inTrip()];
  const announces = layer.gaPopupCallback && !isTour(params) && !isOn(keys.NAVIGATE);
  return (marker) => {
    const { feature, properties } = marker;
    const point = latLngOf(feature);
    setVisible(marker, properties.special !== 'true' || isTourStop(properties));
    const open = () => (layer.gaPopupCallback ?? displayFleetInfo)(marker);
    marker.on('click', open).on('keypress', ({ originalEvent }) => originalEvent.key === 'Enter' && open());
    if (announces && feature.fleetId === locatedIdOf(params)) {
      store(keys.ORDINATES, { lat: point[0], lng: point[1] });
      if (isOn(keys.KIOSK_DEVICE)) tellApp('custom-event12');
    }
    const group = specialGroupOf(properties, langcode, isTrip);
    if (group) (layer.specialPOIs[group] ??= Object.assign([], { icontype: properties.iconName })).push(point);
  };
}

/** Adds the clusters of a floor, or of all floors (null), to the layer. A zoom of -1 is that at which all fit. */
export function addGeoJsonFloorLayer(layer: GeoAreaLayer, data: LayerData, floor: string | null, zoom?: number): void {
  const { features, colours } = contentOf(layer, data);
  const singleFrom =
    zoom === -1 && features.length ? page.map.getBoundsZoom(L.latLngBounds(features.map(latLngOf))) : zoom;
  const colourOf = ({ properties }: MapFeature) => properties?.iconcolor;
  const groups: [string, MapFeature[]][] = [
    ['blue', features.filter((one) => !colours.includes(colourOf(one)) && isOnFloor(one, floor))],
    ...colours.flatMap((colour): [string, MapFeature[]][] =>
      colour ? [[colour, features.filter((one) => colourOf(one) === colour && (!floor || isOnFloor(one, floor)))]] : [],
    ),
  ];
  const prepare = onEachFeature(layer);
  let anchor = 0;
  for (const [colour, members] of groups) {
    const markers = members.flatMap((feature) => pointToLayer(withPerson(feature), latLngOf(feature)) ?? []);
    if (!markers.length) continue;
    markers.forEach(prepare);
    layer.markers.push(...markers);
    layer.addLayer(createMarkerCluster(colour, [anchor, 0], singleFrom).addLayers(markers));
    anchor += CLUSTER_STEP;
  }
}
