import type L from 'leaflet';
import type { LatLng } from '../../../domain/facilities/sites/floor-files.ts';
import type { FloorsData } from '../../../domain/facilities/sites/floors-data.ts';
import type { MapFeature, Selection } from '../../../domain/maps/map-features.ts';
import type { MultiFloorNav } from '../../../domain/maps/routing/floor-crossing.ts';
import type { FacilityMarker } from './layer/facility-markers.ts';
import type { GeoAreaLayer } from './layer/geo-area-layer.ts';

/** What the page's modules share. Start-up sets the map and its layer before anything else runs. */
class PageState {
  map!: L.Map;
  thisGeoArea!: GeoAreaLayer;
  /** The stored building, turned as the kiosk shows it. None without floor plans. */
  building?: FloorsData;
  /** A kiosk that faces another way shows everything turned about the middle of the plan. */
  rotation?: { readonly angle: number; readonly centre: LatLng };

  zoominit = 4;
  zoomfinal = 18;
  /** Each floor's entry point. */
  entrycordinates: Record<string, LatLng> = {};
  /** Where routes start: the building's entry point, or else its centre. */
  start?: LatLng;

  /** What the map was opened for. */
  selection?: Selection;
  /** The marker in the bottom sheet, and its point. */
  details?: FacilityMarker;
  assetLatLng?: L.LatLng;
  avgRating?: number;
  /** The floor of the facility last opened. */
  currentFloor?: string;
  /** The pin on the selected facility, and the ring around the one that the app asked for. */
  theMarker?: L.Marker;
  selectedFleetMarker?: L.CircleMarker;
  infopopup?: L.Popup;
  /** The bottom sheet sums up the next route that is found. */
  awaitsSummary = false;

  /** A tour shows the markers nearest to it; a tour by type is running; each leg of a tour is fitted in turn. */
  nearFleets = false;
  nearSpecialPath = false;
  groupAnimationpathMove = false;
  readonly multiFloorNav: MultiFloorNav = {};

  controlSearch?: L.Control & { reset(): void };
  controlBookmark?: L.Control;

  get assetDetails(): MapFeature | undefined {
    return this.details?.feature;
  }
}

export const page = new PageState();
