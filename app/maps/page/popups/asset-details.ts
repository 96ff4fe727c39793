import L from 'leaflet';
import type { MapFeature } from '../../../../domain/maps/map-features.ts';
import { tellApp } from '../app-window.ts';
import { createIcon, isVisible, type FacilityMarker } from '../layer/facility-markers.ts';
import { page } from '../page-state.ts';
import { isOn, keys, mark, store } from '../storage.ts';

/** Puts the one pin on a marker. */
export function highlight(marker: FacilityMarker, colour = marker.properties.FacilityTypeBackgroundColor): void {
  page.theMarker?.remove();
  const icon = createIcon(marker.properties.iconName ?? '', colour ?? '', true);
  const options = { icon, interactive: false, keyboard: false, zIndexOffset: 1000 };
  page.theMarker = L.marker(marker.getLatLng(), options).addTo(page.map);
}

function requestKeyOf({ properties, facilityId, user_profile_id, messageTo, callTo }: MapFeature): string {
  // A facility that came with the server's reply alone has no `levelDisplay`, but a type.
  const isFacility = properties.levelDisplay ?? (facilityId && properties.facilityType);
  if (isFacility && !user_profile_id) return keys.ASSET_DETAILS;
  if (messageTo) return keys.MESSAGE_DETAILS;
  return callTo ? keys.CALL_DETAILS : keys.PEOPLE_DETAILS;
}

/** Asks the app for the details of the marker in the bottom sheet. */
export function getAssetDetails(): void {
  const marker = page.details;
  if (!marker) return;
  const { feature } = marker;
  page.currentFloor = feature.properties.level;
  store(keys.FLEET_DETAILS, { ...feature, facilityName: feature.properties.facilityName });
  parent.postMessage({ goto: 'assetDetails' }, location.origin);
  // While a route is shown, the marker that the sheet names may have been hidden.
  if (!isVisible(marker) && !document.getElementById('stepsMoreBtn')) return;
  if (isOn(keys.KIOSK_DEVICE)) {
    tellApp('custom-event-kiosk');
    highlight(marker);
  } else {
    mark(requestKeyOf(feature));
    tellApp('custom-event');
  }
  tellApp('custom-event-kiosk');
}
