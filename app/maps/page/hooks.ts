/*
 * Declares what the map's core can call in routing and popups, and holds the two objects that
 * carry those calls. Both start empty. Until a member is assigned, a call through `?.` does
 * nothing, so a floor can be drawn without routing.
 */
import type L from 'leaflet';
import type { LatLng } from '../../../domain/facilities/sites/floor-files.ts';
import type { MapFeature } from '../../../domain/maps/map-features.ts';
import type { FacilityMarker } from './layer/facility-markers.ts';
import type { GeoAreaLayer } from './layer/geo-area-layer.ts';

type MenuAction = (at: { latlng: L.LatLng }) => void;

export interface Routing {
  initializeRouter(map: L.Map, networkUrl: string | undefined): void;
  navpath(showsEnd?: boolean): void;
  kioskFromToAssets(): void;
  showIndoorShortestMultiplePOIRoute(start: LatLng, pois: LatLng[], highlight: boolean, showNetwork: boolean): unknown;
  groupLocateMultifloorNavigation(start: LatLng): unknown;
  nearestFleets(destination: LatLng | undefined): void;

  /** Empties the turn instructions. */
  clearInstructions(): void;
  removeIndoorRoute(): void;
  removePrevIndoorCoords(): void;
  clearMultiFloorNavData(): void;

  /**
   * GeoAreaLayer keeps the result in `gaFloorStairs`, and asks for it only if the building has
   * more than one floor.
   */
  getFloorlevelStairCases(): Record<string, LatLng[]>;
  /** After each drawing of a floor. */
  bindIndNavContextMenu(area: L.Polygon, layer: GeoAreaLayer): void;
  /**
   * Called once the floor's markers have been added, and not at all when no data came.
   */
  enableContextMenuOnMarker(layer: GeoAreaLayer): void;
  /**
   * Unlike the two above, this also runs when no data came, provided the layer shows floor plans.
   */
  restorePrevMultifloorNavPaths(layer: GeoAreaLayer): void;

  setOFromLatLon: MenuAction;
  setOToLatLon: MenuAction;
  clearOPath(): void;
}

export interface Popups {
  displayMapPopup(marker: FacilityMarker, at: L.LatLng): unknown;
  getReviews(feature: MapFeature): unknown;
  navigation(feature: MapFeature): void;
  getDirections(): void;
  toggledirections(): void;
  /** Both set `page.controlBookmark`. */
  createBookmarkControl(): void;
  createLocalBookmarkControl(): void;
}

// Routing and popups are built on the map's core, which calls back into them through these: imports stay acyclic.
export const routing: Partial<Routing> = {};
/**
 * Partial makes callers allow for a member that isn't there yet.
 */
export const popups: Partial<Popups> = {};

/**
 * GeoAreaLayer calls this each time it lays the walkable area anew, even if the building has none.
 */
export function removeIndoorRouteAndEnds(): void {
  routing.removeIndoorRoute?.();
  routing.removePrevIndoorCoords?.();
}
