import L from 'leaflet';
import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import { floorNameOf, hasFloors, WHOLE_BUILDING, type Corners } from '../../../../domain/maps/floor-set.ts';
import { floorRequestOf } from '../../../../domain/maps/map-url-params.ts';
import { whileBusy } from '../app-window.ts';
import { hideBottomSheet } from '../bottom-sheet.ts';
import { functionButtons, type FunctionButtons } from '../controls/function-buttons.ts';
import { visitorHeatMap } from '../controls/heat-map.ts';
import { resetControls } from '../controls/map-controls.ts';
import { element } from '../dom.ts';
import { removeIndoorRouteAndEnds, routing } from '../hooks.ts';
import { page } from '../page-state.ts';
import { apiBase, readJson } from '../requests.ts';
import { forget, getAllUrlParams, isOn, keys, label, store, storedObject } from '../storage.ts';
import { continueTourLater } from '../tours.ts';
import type { FacilityMarker } from './facility-markers.ts';
import { addGeoJsonFloorLayer, type LayerData } from './floor-drawing.ts';
import { addFloorMapOverlay, boundsOf } from './floor-plan.ts';
import { setOpactiyOnMap } from './marker-visibility.ts';

export type SpecialGroup = LatLng[] & { icontype?: string };

type Input = 'gaName' | 'gaGeojsonurl' | 'floorToShow' | 'disableClusterAtZoom' | 'gaPopupCallback' | 'map';
type FloorTable = 'gaFloors' | 'gaFloorIds' | 'gaFloorMapsUrls' | 'gaFloormapcoords' | 'gaFloorPathUrls';
type Switch = 'gaShowFloorMaps' | 'gaShowFloorPathNetwork' | 'showFloorResizeMarkers';
export type GeoAreaDetails = Pick<GeoAreaLayer, Input | FloorTable | Switch | 'gaFloorPathBounds'>;

const BUTTON_COLOURS = {
  bgColor: 'var(--surface-color)',
  fontColor: 'var(--body-text-color)',
  highColor: 'var(--accent-color)',
  color: 'var(--button-primary-text-color)',
};

const isLocal = () => getAllUrlParams().api === 'local';

/**
 * One building: the plan and the markers of the floor that is shown, and the bar that switches floors. Floors go by
 * name; the empty name is the whole building. What redraws resolves once the markers are there.
 */
export class GeoAreaLayer extends L.FeatureGroup {
  gaName = '';
  /** A storage key that begins with "lc", or an address. */
  gaGeojsonurl?: string;
  gaFloors: readonly string[] = [];
  gaFloorIds: Record<string, number> = {};
  gaFloorMapsUrls: Record<string, string | undefined> = {};
  gaFloormapcoords: Record<string, Corners> = {};
  gaFloorPathUrls: Record<string, string> = {};
  /** The walkable area. */
  gaFloorPathBounds?: LatLng[];
  gaShowFloorMaps = true;
  gaShowFloorPathNetwork = false;
  showFloorResizeMarkers = false;
  floorToShow = '0';
  disableClusterAtZoom?: number = 17;
  gaPopupCallback?: (marker: FacilityMarker) => void;
  map!: L.Map;

  gaFloorStairs?: Record<string, LatLng[]>;
  gaFloorSelectionControl?: FunctionButtons;
  gafloorMap?: L.Layer;
  rectForIndoorContextMenu?: L.Polygon;
  /** Those of the shown floor, hidden ones included. */
  markers: FacilityMarker[] = [];
  specialPOIs: Record<string, SpecialGroup> = {};
  /** The special group whose markers alone are shown. */
  enabledspecial: string | false = false;
  /** Of the indoor route, as they are shown. */
  totaldistance = '';
  totaltime = '';
  /** The floor last picked on the bar. */
  floorid?: number;
  /** The first drawing. */
  drawn: Promise<void> = Promise.resolve();

  /** Counts the redraws, so that a late reply is not drawn on another floor. */
  #drawing = 0;
  readonly #applyVisibility = () => setOpactiyOnMap(this);

  addGeoAreaDetails(details: GeoAreaDetails): this {
    Object.assign(this, details);
    if ((page.building?.floorsData.length ?? 0) > 1) this.gaFloorStairs = routing.getFloorlevelStairCases?.();
    if (hasFloors(this.gaFloors)) this.#createFloorSelectionControl();
    return this;
  }

  override onAdd(map: L.Map): this {
    this.drawn = this.#load();
    if (this.gaShowFloorMaps) this.gaFloorSelectionControl?.addTo(map);
    map.on('moveend', this.#applyVisibility);
    return super.onAdd(map);
  }

  override onRemove(map: L.Map): this {
    this.#empty();
    this.rectForIndoorContextMenu?.remove();
    this.gaFloorSelectionControl?.remove();
    map.off('moveend', this.#applyVisibility);
    return super.onRemove(map);
  }

  /** As a click on the floor's button does. */
  pickFloor(name: string): Promise<void> {
    this.#leaveFloorFor(name);
    store(keys.F_CURRENT_FLOOR_NAME, name);
    this.map.contextmenu.hide();
    this.map.closePopup();
    page.theMarker?.remove();
    if (name === WHOLE_BUILDING) return this.updateMap();
    this.floorid = this.gaFloorIds[name];
    if (isLocal()) store(keys.UPDATE_MAP, true);
    return this.#redraw();
  }

  /** For a route that goes on on another floor. */
  changeFloorTo(name: string): Promise<void> {
    this.#leaveFloorFor(name);
    store(keys.UPDATE_MAP, true);
    return this.#redraw();
  }

  /** Redraws the shown floor from its source. */
  async updateMap(): Promise<void> {
    routing.clearInstructions?.();
    if (!page.multiFloorNav.fromFloorId) forget(keys.FROM_NAV_PATH);
    await this.#load();
    continueTourLater();
  }

  /** Redraws the shown floor with the server's live states; without an id, the located facility's floor is asked for. */
  enableHeatMap(floorId?: number): Promise<void> {
    return this.#show(readJson(apiBase() + floorRequestOf(getAllUrlParams(), floorId)));
  }

  addFloorMap(): void {
    if (!this.gaShowFloorMaps) return;
    const name = this.floorToShow;
    if (name === WHOLE_BUILDING || this.gaFloors.includes(name))
      this.gafloorMap = addFloorMapOverlay(
        this.gaFloorMapsUrls[name],
        this.gaFloormapcoords[name],
        this.showFloorResizeMarkers,
      );
    this.gafloorMap?.addTo(this.map);
    this.map.getContainer().classList.toggle('shows-floor', name !== WHOLE_BUILDING);
  }

  /** Lays the invisible polygon that catches a long press or a right click on the walkable area. */
  addIndoorContextMenu(): void {
    this.rectForIndoorContextMenu?.remove();
    removeIndoorRouteAndEnds();
    if (!this.gaFloorPathBounds) return;
    const style = { color: '#ffffff', opacity: 0, weight: 3.5, fillOpacity: 0, className: 'walkable' };
    const area = L.polygon(this.gaFloorPathBounds, { ...style, bubblingMouseEvents: false }).addTo(this.map);
    this.rectForIndoorContextMenu = area;
    routing.bindIndNavContextMenu?.(area, this);
  }

  clearSearch(): void {
    resetControls();
    forget(keys.SELECTED_FLEET);
  }
  clearBottomSheet(): void {
    hideBottomSheet();
  }

  planBounds(): L.LatLngBounds | undefined {
    const corners = this.gaFloormapcoords[WHOLE_BUILDING];
    return corners && boundsOf(corners);
  }
  markerOf(facilityId: unknown): FacilityMarker | undefined {
    return this.markers.find(({ feature }) => feature.facilityId === facilityId);
  }

  #createFloorSelectionControl(): void {
    const shownName = (name: string) =>
      page.building?.floorsData.find((floor) => floorNameOf(floor) === name)?.features[0]?.properties.levelDisplay;
    // The name in the page's parameters has lost its capitals.
    const name = page.building?.displayName ?? page.building?.facility_name ?? this.gaName;
    const building = element('p', '', element('i', 'fas fa-building'), name);
    const contents = [...this.gaFloors.map((name) => element('span', '', shownName(name) ?? name)), building];
    if (!isOn(keys.FLOORS_ENABLE)) forget(keys.FLOORS_ENABLE);
    const bar = functionButtons(
      (isOn(keys.FLOORS_ENABLE) ? contents : []).map((content) => ({ content, ...BUTTON_COLOURS })),
      { position: 'bottomleft', label: label('floors') },
    );
    bar.setSelectedButton(this.#buttonOf(this.floorToShow));
    bar.on('clicked', ({ idx }) => void this.pickFloor(this.gaFloors[idx] ?? WHOLE_BUILDING));
    this.gaFloorSelectionControl = bar;
  }

  #buttonOf(name: string): number {
    return this.gaFloors.includes(name) ? this.gaFloors.indexOf(name) : this.gaFloors.length;
  }

  #leaveFloorFor(name: string): void {
    this.enabledspecial = false;
    this.gaFloorSelectionControl?.highlightButton(this.#buttonOf(name));
    forget(keys.SEARCHED_ID);
    store(keys.SHOWN_FLOOR, name);
    visitorHeatMap(this.gaFloorIds[name], false);
    resetControls();
    // The ring would mark another room.
    if (name !== this.floorToShow) page.selectedFleetMarker?.remove();
    this.floorToShow = name;
  }

  #redraw(): Promise<void> {
    return isLocal() ? this.updateMap() : this.enableHeatMap(this.gaFloorIds[this.floorToShow]);
  }

  #load(): Promise<void> {
    const [{ ut, fp, cufloorid, cfleetid }, source] = [getAllUrlParams(), this.gaGeojsonurl];
    // A kiosk's tour removes the parameters; the building stays.
    if (!page.building && (ut !== 'locate' || !source?.startsWith('lc')))
      return this.#show(source ? readJson(source) : undefined);
    if (!page.building) return this.#show(fp === 'true' ? undefined : storedObject(source!));
    const floorId = this.gaFloorIds[this.floorToShow];
    if (fp !== 'true' || isLocal() || !floorId) return this.#show(page.building.floorsData);
    const isLocatedFloor = cfleetid && !this.floorid && floorId === Number(cufloorid);
    return this.enableHeatMap(isLocatedFloor ? undefined : floorId);
  }

  #empty(): void {
    this.#drawing++;
    this.clearLayers();
    this.gafloorMap?.remove();
    this.markers = [];
    this.specialPOIs = {};
  }

  /** The plan shows at once, the markers when their data has come. */
  async #show(source: LayerData | undefined | Promise<LayerData | undefined>): Promise<void> {
    this.#empty();
    this.addFloorMap();
    const drawing = this.#drawing;
    const data = await whileBusy(source);
    if (drawing !== this.#drawing) return;
    if (data) {
      // Without floor files the markers of the floor are still drawn, on no plan.
      const isFloor = this.gaFloors.includes(this.floorToShow) || (!!page.building && !this.gaFloors.length);
      addGeoJsonFloorLayer(this, data, isFloor ? this.floorToShow : null, this.disableClusterAtZoom);
      this.addIndoorContextMenu();
      routing.enableContextMenuOnMarker?.(this);
      this.#applyVisibility();
    }
    if (this.gaShowFloorMaps) routing.restorePrevMultifloorNavPaths?.(this);
  }
}
