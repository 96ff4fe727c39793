import { tellApp } from '../app-window.ts';
import { page } from '../page-state.ts';
import { isOn, keys, mark, store } from '../storage.ts';

/** Asks the app for the details of the facility in the bottom sheet. */
export function getAssetDetails(): void {
  const feature = page.assetDetails;
  if (!feature) return;
  page.currentFloor = feature.properties.level;
  store(keys.FLEET_DETAILS, { ...feature, facilityName: feature.properties.facilityName });
  parent.postMessage({ goto: 'assetDetails' }, location.origin);
  if (!isOn(keys.KIOSK_DEVICE)) {
    mark(keys.ASSET_DETAILS);
    tellApp('custom-event');
  }
  tellApp('custom-event-kiosk');
}
