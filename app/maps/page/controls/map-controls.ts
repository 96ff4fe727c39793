import L from 'leaflet';
import type { PageKey } from '../../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils } from '../../../core/local-storage.ts';
import { tellApp } from '../app-window.ts';
import { byId, element } from '../dom.ts';
import { routing } from '../hooks.ts';
import { page } from '../page-state.ts';
import { enabledinfopopup, heatMapEnabled, isOn, keys, label, mapSettings, mark } from '../storage.ts';
import { cornerButton } from './corner-button.ts';
import { visitorHeatMap } from './heat-map.ts';
import { addLocateControl } from './locate-control.ts';

const SHOWN_MS = 5000;

const icon = (name: string) => element('i', `fas fa-${name}`);
/** The app stores this text for a setting without a value. */
const isUnset = (key: PageKey) => LocalStorageUtils.getValue(key) === 'undefined';

const zoomControl = L.control.zoom({
  position: 'topleft',
  zoomInTitle: label('zoomin'),
  zoomOutTitle: label('zoomout'),
});
const panoramaControl = cornerButton('bottomleft', icon('panorama'), label('panorama'), () => {
  if (isUnset(keys.DEGREE_THUMBNAIL_PATH)) return;
  mark(keys.PANORAMA);
  tellApp('custom-event');
});

/** Adding a control again would rebuild it under the pointer. */
function show(control: L.Control | undefined): void {
  if (control && !control.getContainer()?.isConnected) control.addTo(page.map);
}

let hideTimer: ReturnType<typeof setTimeout> | undefined;
let wantsBookmarks = false;

/** Where they are kept is known only after a reply, which may come later than the first tap on the map. */
export function showAwaitedBookmarks(): void {
  if (wantsBookmarks && mapSettings.is_bookmarks_enabled === true) show(page.controlBookmark);
}

export function showControls(): void {
  wantsBookmarks = true;
  showAwaitedBookmarks();
  show(zoomControl);
  if (!isUnset(keys.ANGLE_360_IMAGE)) show(panoramaControl);
}

/** The bookmarks and the panorama stay once they are shown. */
export const hideControls = (): void => void zoomControl.remove();

export function showControlsForAWhile(): void {
  showControls();
  clearTimeout(hideTimer);
  hideTimer = setTimeout(hideControls, SHOWN_MS);
}

/** When another floor or facility is shown: the search is emptied, and the last floor's bookmarks go. */
export function resetControls(): void {
  page.controlSearch?.reset();
  wantsBookmarks = false;
  page.controlBookmark?.remove();
  show(zoomControl);
}

export const hideFacilitiesBox = (): void => void (byId('confirm').hidden = true);

/** Shows the facilities box: with a message, or else with the list that is in it. */
export function functionAlert(message?: string, onClose?: () => void): void {
  const box = byId('confirm');
  if (message !== undefined) byId('bar').textContent = message;
  box.querySelector<HTMLElement>('.yes')!.onclick = () => {
    hideFacilitiesBox();
    onClose?.();
  };
  box.hidden = false;
}

export function prepareRouter(): void {
  const { map, gaFloorPathUrls, gaFloors, floorToShow } = page.thisGeoArea;
  routing.initializeRouter?.(map, gaFloorPathUrls[floorToShow || (gaFloors[0] ?? '')]);
}

function facilitiesIconclick(): void {
  functionAlert(byId('bar').querySelector('button') ? undefined : label('notfound'));
  prepareRouter();
}

export function addControls(): void {
  const { map, thisGeoArea: layer } = page;
  const showHeat = () => visitorHeatMap(layer.gaFloorIds[layer.floorToShow], true);
  if (heatMapEnabled) cornerButton('bottomright', icon('fire'), label('heatmap'), showHeat).addTo(map);
  if (isOn(keys.KIOSK_SCREEN)) return;
  addLocateControl();
  if (mapSettings.is_facility_icon_enabled === true) {
    const glyph = Object.assign(icon('restroom'), { id: 'myBtn' });
    cornerButton('bottomright', glyph, label('mapfacilities'), facilitiesIconclick).addTo(map);
  }
  if (enabledinfopopup) cornerButton('topright', icon('rotate'), label('refresh'), () => layer.updateMap()).addTo(map);
}
