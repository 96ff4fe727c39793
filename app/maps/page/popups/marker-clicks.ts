import { directionsButton, displayBottomSheet } from '../bottom-sheet.ts';
import { popups } from '../hooks.ts';
import { isVisible, type FacilityMarker } from '../layer/facility-markers.ts';
import { page } from '../page-state.ts';
import { enabledinfopopup } from '../storage.ts';

export function gaPopupCallback(marker: FacilityMarker): void {
  if (!isVisible(marker)) return;
  if (enabledinfopopup) return void popups.displayMapPopup?.(marker, marker.getLatLng());
  page.selectedFleetMarker?.remove();
  popups.getReviews?.(marker.feature);
  displayBottomSheet(marker, directionsButton(marker.feature));
  page.thisGeoArea.clearSearch();
}
