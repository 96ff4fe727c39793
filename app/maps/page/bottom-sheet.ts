/*
 * Fills the sheet below the map with a facility's picture, name and one button, and shows or hides
 * it. A chosen marker is first noted in the shared page state, then its badge and lines are built
 * and handed to the sheet. The builders can be used without the sheet, as they only return
 * elements. Where popups are enabled, the content is still filled in but the sheet stays as it
 * was.
 */
import type { MapFeature } from '../../../domain/maps/map-features.ts';
import { addClasses, button, byId, element, glyph, removeClasses } from './dom.ts';
import { popups } from './hooks.ts';
import { nameOf, shownColour, type FacilityMarker } from './layer/facility-markers.ts';
import { page } from './page-state.ts';
import { getAssetDetails } from './popups/asset-details.ts';
import { apiBase, bucket } from './requests.ts';
import { appColor, Button_txt, enabledinfopopup, keys, label, mapSettings, stored } from './storage.ts';

const WITH_SHEET = 'bottomSheetadded mapheight';

/** With reservations on the map, popups take the sheet's place. */
export function showBottomSheet(content: readonly (Node | string)[], action?: HTMLElement): void {
  byId('assetDetails').replaceChildren(...content);
  // Without an action the previous facility's button is cleared away.
  byId('navButton').replaceChildren(...(action ? [action] : []));
  if (enabledinfopopup) return;
  byId('bottomSheet').hidden = false;
  addClasses(byId('mapid'), WITH_SHEET);
}

export function hideBottomSheet(): void {
  byId('bottomSheet').hidden = true;
  removeClasses(byId('mapid'), WITH_SHEET);
}

/** The facility's or the person's picture, or else its type's icon on the type's colour. */
export function facilityBadge({
  properties,
  imageUrlAfterTransformation,
  imagePath,
  imageName,
}: MapFeature): HTMLElement {
  const { facilityImageFilePath: folder, facilityImageFileName: file } = properties;
  const icon = element('span', 'badge', glyph(properties.iconName));
  icon.style.background = shownColour(properties.FacilityTypeBackgroundColor);
  // A picture of its own needs both path and name, and goes before the facility's file.
  const own = imagePath && imageName ? `${apiBase()}${imagePath}/${imageName}` : undefined;
  if (!own && (!folder || !file)) return icon;
  const picture = Object.assign(element('img', 'badge'), { alt: '' });
  const standIns = [stored(keys.ENTERPRISE_IMAGE)];
  picture.onerror = () => {
    const standIn = standIns.pop();
    // A full address is used as it is. A relative one is resolved against the bucket, which may
    // itself be relative to the page.
    if (standIn) picture.src = new URL(standIn, new URL(bucket(), location.href)).href;
    else picture.replaceWith(icon);
  };
  picture.src = own ?? imageUrlAfterTransformation ?? `${bucket()}${folder}/${file}`;
  return picture;
}

/** The name above the type and the floor. */
export function facilityLines(feature: MapFeature, title = nameOf(feature)): HTMLElement {
  const { facilityTypeDisplayName, levelDisplay, level } = feature.properties;
  // Empty parts drop out together with their separator: "Room" and "2" give "Room · 2", "Room"
  // alone stays "Room".
  const below = [facilityTypeDisplayName, levelDisplay ?? level].filter(Boolean).join(' · ');
  return element('span', 'lines', element('strong', '', title), element('small', '', below));
}

/**
 * Makes a new button on each call, since an element can be in only one place in the page.
 */
export const viewButton = (): HTMLElement => button('action', getAssetDetails, label('view'));

/** "Directions" where the enterprise offers them, else "View". */
export const directionsButton = (feature: MapFeature): HTMLElement =>
  mapSettings.is_directions_enabled === true
    ? button(
        'action',
        () => popups.navigation?.(feature),
        element('i', 'fas fa-diamond-turn-right'),
        label('directions'),
      )
    : viewButton();

/** A facility without a floor gets no button. */
export function displayBottomSheet(marker: FacilityMarker, action = viewButton()): void {
  const { feature } = marker;
  page.details = marker;
  page.awaitsSummary = false;
  page.assetLatLng = marker.getLatLng();
  showBottomSheet([facilityBadge(feature), facilityLines(feature)], feature.properties.level ? action : undefined);
}

export function connectBottomSheet(): void {
  // Both colours are needed. With just one of them neither property is set here.
  if (appColor && Button_txt) {
    document.body.style.setProperty('--app-color', shownColour(appColor));
    document.body.style.setProperty('--app-text-color', shownColour(Button_txt));
  }
  // A click anywhere on the details does the same as the view button.
  byId('assetDetails').addEventListener('click', getAssetDetails);
  byId('bottomSheetClose').addEventListener('click', hideBottomSheet);
}
