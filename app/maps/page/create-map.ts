import L from 'leaflet';
import type { LatLng } from '../../../domain/facilities/sites/floor-files.ts';
import { tellApp } from './app-window.ts';
import type { BaseLayers } from './base-layers.ts';
import { hideBottomSheet } from './bottom-sheet.ts';
import { hideFacilitiesBox, showControlsForAWhile } from './controls/map-controls.ts';
import { escaped } from './dom.ts';
import { routing } from './hooks.ts';
import { page } from './page-state.ts';
import { isMarked, keys, label, stored, type LabelName } from './storage.ts';

export const MAX_ZOOM = 25;

export const SEPARATOR: L.ContextMenuItem = { separator: true };
export const menuItem = (
  name: LabelName,
  icon: string,
  callback: L.ContextMenuItem['callback'],
): L.ContextMenuItem => ({
  text: escaped(label(name)),
  iconCls: `fas fa-${icon}`,
  callback,
});

const menuItems = (): L.ContextMenuItem[] => [
  menuItem('centermaphere', 'crosshairs', ({ latlng }) => page.map.panTo(latlng)),
  SEPARATOR,
  menuItem('zoomin', 'magnifying-glass-plus', () => page.map.zoomIn()),
  menuItem('zoomout', 'magnifying-glass-minus', () => page.map.zoomOut()),
  SEPARATOR,
  { text: escaped(label('outdoors')), disabled: true },
  menuItem('directionsfrom', 'play', (at) => routing.setOFromLatLon?.(at)),
  menuItem('directionsto', 'flag-checkered', (at) => routing.setOToLatLon?.(at)),
  menuItem('clear', 'eraser', () => routing.clearOPath?.()),
  SEPARATOR,
];

/** For those who want less motion, nothing flies or fades. */
const isMoving = () => !matchMedia('(prefers-reduced-motion: reduce)').matches;

/** Above the zoom `threshold` the aerial layer comes on top. */
export function initMap(start: LatLng, threshold: number, layers: BaseLayers, initial: keyof BaseLayers): L.Map {
  const map = L.map('mapid', {
    zoomControl: false,
    zoomAnimation: false,
    fadeAnimation: isMoving(),
    zoomSnap: 0.25,
    maxZoom: MAX_ZOOM,
    // On Apple's devices a long press opens no menu by itself. Leaflet helps Safari there, but not an app's web view.
    tapHold: navigator.vendor.startsWith('Apple'),
    contextmenu: true,
    contextmenuWidth: 160,
    contextmenuItems: menuItems(),
  }).setView(start, page.zoominit);
  map.attributionControl.setPrefix(false);
  L.control.scale({ imperial: false }).addTo(map);
  const chosen = stored(keys.MAP_VIEW_LAYER) ?? '';
  layers[Object.hasOwn(layers, chosen) ? (chosen as keyof BaseLayers) : initial].addTo(map);
  return map.on('zoomend', () => {
    hideFacilitiesBox();
    if (!isMarked(keys.FROM_NAV_PATH) && map.getZoom() > threshold) layers.Bing.remove().addTo(map);
  });
}

export function flyToLocationAfterDelay(point: LatLng, zoom: number): void {
  if (isMarked(keys.FROM_NAV_PATH)) return;
  page.map.flyTo(point, zoom, { animate: isMoving(), duration: 0.8 });
}

export function setClickEventsToGetMapLatLon(map: L.Map): void {
  map.on('click', ({ latlng }) => {
    tellApp('slideclose');
    page.theMarker?.remove();
    hideFacilitiesBox();
    // A route's summary stays, and so does the sheet after a click on the bare map beside the plan.
    const isOnPlan = page.thisGeoArea.planBounds()?.contains(latlng);
    if (isOnPlan && !document.getElementById('stepsMoreBtn')) hideBottomSheet();
    showControlsForAWhile();
  });
}
