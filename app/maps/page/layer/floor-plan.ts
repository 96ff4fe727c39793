/*
 * Places a floor's image on the map by three corners, in the order north-west, north-east,
 * south-west, and works out the bounds it covers.
 */
import L from 'leaflet';
import type { Corners } from '../../../../domain/maps/floor-set.ts';
import { element } from '../dom.ts';

/** The plan through its three corners, not yet on the map. With corner markers, it can be fitted by hand. */
export function addFloorMapOverlay(url: string | undefined, corners: Corners | undefined, hasCornerMarkers = false) {
  if (!url || !corners) return undefined;
  const plan = L.imageOverlay.rotated(url, ...corners, { opacity: 1, interactive: false });
  // Each drag reads all the markers again, because the plan is placed by its three corners
  // together.
  const markers = (hasCornerMarkers ? corners : []).map((corner) =>
    L.marker(corner, { draggable: true, icon: L.divIcon() })
      .bindPopup(element('span', '', `HELLO: ${url}`))
      .on('drag dragend', () => plan.reposition(...markers.map((marker): L.LatLng => marker.getLatLng()))),
  ) as L.Marker[];
  return L.layerGroup([plan, ...markers]);
}

export function boundsOf([northWest, northEast, southWest]: Corners): L.LatLngBounds {
  // Completes the parallelogram: latitudes 10, 9 and 6 give 9 + 6 - 10 = 5, lower than the other
  // three, so bounds made from those alone would cut off a turned plan.
  const opposite = (axis: 0 | 1) => northEast[axis] + southWest[axis] - northWest[axis];
  return L.latLngBounds([northWest, northEast, southWest, [opposite(0), opposite(1)]]);
}
