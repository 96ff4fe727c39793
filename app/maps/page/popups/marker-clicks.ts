/*
 * Answers a tap on a visible marker, either with its info popup or with a pin, the bottom sheet
 * and a request for the facility's average rating, which ends up in `page.avgRating`.
 */
import type { MapFeature } from '../../../../domain/maps/map-features.ts';
import { directionsButton, displayBottomSheet } from '../bottom-sheet.ts';
import { popups } from '../hooks.ts';
import { isVisible, type FacilityMarker } from '../layer/facility-markers.ts';
import { page } from '../page-state.ts';
import { apiBase, readJson } from '../requests.ts';
import { enabledinfopopup, keys, stored } from '../storage.ts';
import { highlight } from './asset-details.ts';

export async function getReviews({ facilityId }: MapFeature): Promise<void> {
  if (!facilityId) return;
  const address = `${apiBase()}api/v1/fleet/avgrating/${facilityId}/${stored(keys.USERID) ?? ''}`;
  const [first] = (await readJson<{ avgRating: number }[]>(address)) ?? [];
  if (first) page.avgRating = first.avgRating;
}

export function gaPopupCallback(marker: FacilityMarker): void {
  if (!isVisible(marker)) return;
  if (enabledinfopopup) return void popups.displayMapPopup?.(marker, marker.getLatLng());
  page.selectedFleetMarker?.remove();
  // An undefined `iconcolor` makes `highlight` use its default, the facility type's background
  // colour.
  highlight(marker, marker.properties.iconcolor);
  // Not awaited, so a slow reply doesn't hold back the sheet.
  void getReviews(marker.feature);
  displayBottomSheet(marker, directionsButton(marker.feature));
  page.thisGeoArea.clearSearch();
}
