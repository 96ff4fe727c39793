/*
 * Opens the popup that describes a marker. `displayMapPopup` asks for the record and the column
 * settings side by side, and drops the replies if another marker or floor has been chosen
 * meanwhile. Otherwise `popupFeatureProperties` builds the title, the buttons, the rows and the
 * pictures, and `open` puts them on the map and pans until they fit. The open popup is kept in
 * `page.infopopup`, through which other modules close it.
 */
import L from 'leaflet';
import { fieldTextKey, type PopupColumns } from '../../../../domain/maps/display-to-map-setting.ts';
import type { MapFeature } from '../../../../domain/maps/map-features.ts';
import type { MapUrlParams } from '../../../../domain/maps/map-url-params.ts';
import { popupFields, popupLines, type PopupLine } from '../../../../domain/maps/popup-lines.ts';
import { hasSeveralReservations, type PopupRecord, type RecordKind } from '../../../../domain/maps/popup-record.ts';
import { whileBusy } from '../app-window.ts';
import { facilityBadge, facilityLines } from '../bottom-sheet.ts';
import { button, byId, element } from '../dom.ts';
import { loginUserDateConversion, viewfile } from '../file-viewer.ts';
import { isVisible, nameOf, type FacilityMarker } from '../layer/facility-markers.ts';
import { page } from '../page-state.ts';
import { apiBase } from '../requests.ts';
import { getAllUrlParams, label, type LabelName } from '../storage.ts';
import { actionBar } from './action-bar.ts';
import { fetchRecord, getdisplaymapsettings, readsSettingsFile, recordKindOf } from './popup-sources.ts';

const SIZE = 290;
/** What the marker and the popup's frame take above the point. */
const FRAME = 60;
/** Below the window's top. */
const SEARCH_BOX_END = 56;
/**
 * Values of `pn` for which the title names the record's person, if there is one, and not the
 * facility.
 */
const MAPS_OF_PEOPLE = ['users', 'messagehistory', 'people', 'callhistory'];

/** Whose popup is awaited: a late reply opens none over a later marker's, and a second tap doesn't start anew. */
let asked: FacilityMarker | undefined;

/** Labels without a text of the app stand as written. */
const translated = (text: string) => label(fieldTextKey(text) as LabelName) || text;

function titleLine(feature: MapFeature, { firstName, lastName }: PopupRecord, { pn = '' }: MapUrlParams): HTMLElement {
  const isPerson = MAPS_OF_PEOPLE.includes(pn);
  const { enterpriseResourcesImageFilePath: imagePath, enterpriseResourcesImageFileName: imageName } = feature;
  // A picture of the feature's own wins. The substitute goes into a copy that only the badge gets,
  // so the feature stays unchanged.
  const pictured = isPerson && !feature.imageName ? { ...feature, imagePath, imageName } : feature;
  // Without a last name "Ann " is trimmed to "Ann"; without a first name the title falls back on
  // the feature's name.
  const name = isPerson && firstName ? `${firstName} ${lastName ?? ''}`.trim() : nameOf(feature);
  return element('header', '', facilityBadge(pictured), facilityLines(feature, name));
}

function rowsTable(lines: readonly PopupLine[], hasHeadings: boolean): HTMLElement {
  const rows = lines.flatMap(([name, text], place) => {
    // Only the line just before is compared, so lines of one name must stand together to share a
    // heading. Lines named A, A, B give heading A, two rows, heading B, one row.
    const isFirst = hasHeadings && lines[place - 1]?.[0] !== name;
    const heading = Object.assign(element('th', 'heading', translated(name)), { colSpan: 2 });
    const cells = [Object.assign(element('th', '', translated(name)), { scope: 'row' }), element('td', '', text)];
    return [...(isFirst ? [element('tr', '', heading)] : []), element('tr', '', ...cells)];
  });
  return element('table', '', element('tbody', '', ...rows));
}

function media({ visuals = [], enterpriseIcon }: PopupRecord): HTMLElement | undefined {
  if (!visuals.length) return undefined;
  const thumbnails = visuals.map(({ thumbnailPath, visualFilePath, visualFileName }) => {
    const sources = [thumbnailPath, enterpriseIcon].filter(Boolean);
    const picture = Object.assign(element('img'), { alt: '' });
    const open = button('', () => viewfile(visualFilePath, visualFileName), picture);
    // Tries the thumbnail, then the enterprise's icon, and at last puts a play icon in the
    // picture's place. Each source is taken off the list as it is tried, so repeated load errors
    // come to an end.
    const showNext = () =>
      sources.length ? (picture.src = apiBase() + sources.shift()) : picture.replaceWith(element('i', 'fas fa-play'));
    picture.onerror = showNext;
    // The picture is already inside its button here. Without a parent `replaceWith` would do
    // nothing, and a visual without sources would show no icon.
    showNext();
    return Object.assign(open, { title: visualFileName, ariaLabel: visualFileName });
  });
  const viewer = element(
    'div',
    '',
    Object.assign(element('img'), { id: 'fileImageId', alt: '', hidden: true }),
    Object.assign(element('audio'), { id: 'fileAudioId', controls: true, hidden: true }),
    Object.assign(element('video'), { id: 'fileVideoId', controls: true, hidden: true }),
  );
  Object.assign(viewer, { id: 'filePopupId', hidden: true });
  return element('div', '', element('div', 'thumbnails', ...thumbnails), viewer);
}

function open(content: HTMLElement, at: L.LatLng): void {
  const { map } = page;
  // A window 320 wide gives min(290, 272) = 272, one 400 wide gives 290. As the least and the
  // greatest width are the same, the content can't change it.
  const width = Math.min(SIZE, innerWidth - 48);
  const options = {
    className: 'info-popup',
    minWidth: width,
    maxWidth: width,
    offset: L.point(0, -24),
    autoPan: false,
  };
  const popup = (page.infopopup = L.popup(options).setLatLng(at).setContent(content).openOn(map));
  // The popup has an element only once it is on the map, so this must follow `openOn`.
  const closeButton = popup.getElement()!.querySelector('.leaflet-popup-close-button')!;
  closeButton.ariaLabel = label('close');
  closeButton.addEventListener('click', () => map.panTo(at));
  // An instruction box that isn't displayed has a bottom of 0, and then the search box's end
  // counts.
  const covered = byId('instruction').getBoundingClientRect().bottom || SEARCH_BOX_END;
  // How far the point must sit below the window's middle for the popup to fit above it. With 56
  // covered, content 300 high and a window of 800, 56 + 300 + 60 - 400 = 16 pixels; with content
  // 200 high the sum is negative and the point stays in the middle.
  const lacking = Math.max(0, covered + content.offsetHeight + FRAME - innerHeight / 2);
  // The shift is in pixels, so the point is projected at the current zoom, moved up and turned
  // back into a position for the map's centre.
  map.panTo(map.unproject(map.project(at).subtract([0, lacking])));
  content.focus({ preventScroll: true });
}

function popupFeatureProperties(
  marker: FacilityMarker,
  at: L.LatLng,
  columns: PopupColumns,
  kind: RecordKind | undefined,
  fetched: PopupRecord | undefined,
): void {
  const [params, { feature }] = [getAllUrlParams(), marker];
  // With `fp` set to 'true' the popup relies on the server's record, and one that couldn't be read
  // counts as empty. Otherwise the feature itself serves as the record.
  const record = params.fp === 'true' ? (fetched ?? {}) : (feature as PopupRecord);
  const hasSeveral = hasSeveralReservations(feature);
  const isFree = kind === 'facilities' && !feature.fleetReservationId;
  const lines = popupLines(popupFields(record, columns), loginUserDateConversion);
  if (params.pn === 'publicevents' && (record.multiReservations ?? 0) > 1)
    lines.push(['Events', label('multipleevents')]);
  if (hasSeveral && kind !== 'publicevents' && readsSettingsFile(params))
    lines.push(['Reservations', label('multiplereservations')]);

  // Either part may be missing; when both are, the details section is left out altogether.
  const details = [lines.length > 0 && rowsTable(lines, params.ut !== 'locate'), fetched && media(record)];
  const content = element(
    'section',
    '',
    titleLine(feature, record, params),
    actionBar({ record, hasSeveral, parentchild: !isFree && !!feature.parentchild }, feature),
    details.some(Boolean) && Object.assign(element('div', 'details', ...details), { tabIndex: 0 }),
  );
  // A `tabIndex` of -1 lets `open` focus the section without making it a stop for the Tab key.
  Object.assign(content, { tabIndex: -1, ariaLabel: nameOf(feature) });
  // Escape closes the popup and gives focus back to the marker, since focus inside a removed
  // element would be lost.
  content.addEventListener('keydown', ({ key }) => {
    if (key !== 'Escape') return;
    page.infopopup?.remove();
    marker.getElement()?.focus();
  });
  open(content, at);
}

export async function displayMapPopup(marker: FacilityMarker, at: L.LatLng): Promise<void> {
  if (!isVisible(marker)) return;
  asked = marker;
  const [params, { floorToShow }] = [getAllUrlParams(), page.thisGeoArea];
  const kind = recordKindOf(marker.feature, params);
  // The record is asked for first, with the feature as it is now. `getdisplaymapsettings` may put
  // a stored event on the marker, and the popup reads the feature only after the wait.
  const replies = [fetchRecord(kind, marker.feature, params), getdisplaymapsettings(marker, kind, params)] as const;
  const [record, columns] = await whileBusy(Promise.all(replies));
  // When one marker is tapped twice, the first reply to arrive opens the popup and clears `asked`,
  // so the second ends here.
  if (asked !== marker || floorToShow !== page.thisGeoArea.floorToShow) return;
  asked = undefined;
  popupFeatureProperties(marker, at, columns, kind, record);
}
