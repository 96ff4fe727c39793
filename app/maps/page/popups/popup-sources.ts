/*
 * Finds what a popup has to show: the kind of record that belongs to a feature, the record itself,
 * and the columns with their labels. The kind comes first, as the other two depend on it. Columns
 * are read from the enterprise's published settings file or from the app's storage, whichever the
 * page address calls for. On a public-events map, choosing the columns can also change the
 * marker's feature.
 */
import {
  baseTableOf,
  DISPLAY_SETTINGS_FILE,
  popupColumnsOf,
  type DisplayToMapSetting,
  type PopupColumns,
} from '../../../../domain/maps/display-to-map-setting.ts';
import type { MapFeature } from '../../../../domain/maps/map-features.ts';
import type { MapUrlParams } from '../../../../domain/maps/map-url-params.ts';
import {
  adaptedRecord,
  kindOf,
  recordRequestOf,
  type PopupRecord,
  type RecordKind,
} from '../../../../domain/maps/popup-record.ts';
import type { FacilityMarker } from '../layer/facility-markers.ts';
import { apiBase, bucket, readJson } from '../requests.ts';
import { keys, store, stored, storedObject } from '../storage.ts';

/** The server names a reservation's holder only to those who may read it. The others get the facility. */
export function recordKindOf(feature: MapFeature, params: MapUrlParams): RecordKind | undefined {
  if (params.fp !== 'true') return undefined;
  const isWithheld = feature.reservedResourceId === '' && !!feature.fleetReservationId;
  return isWithheld ? 'facilities' : kindOf(feature, params);
}

export async function fetchRecord(
  kind: RecordKind | undefined,
  feature: MapFeature,
  params: MapUrlParams,
): Promise<PopupRecord | undefined> {
  // Without a kind nothing is requested, and a reply that can't be read gives undefined as well.
  const reply = kind && (await readJson<object>(apiBase() + recordRequestOf(kind, feature, params)));
  return reply && adaptedRecord(kind, reply);
}

export const readsSettingsFile = ({ ut, api }: MapUrlParams): boolean => ut === 'locate' && api !== 'local';

const storedColumns = (columnsKey: string, labelsKey: string): PopupColumns => ({
  columns: storedObject<string[]>(columnsKey) ?? [],
  labels: storedObject<string[]>(labelsKey) ?? [],
});

/** From now on the marker stands for the first event that the app has stored for it. True when that is the only one. */
function takeStoredEvent(marker: FacilityMarker): boolean {
  const events = storedObject<Partial<MapFeature>[]>(keys.PUBLIC_EVENTS_INFO);
  const { type, geometry, properties, facilityId = marker.feature.fleetObj?._id } = marker.feature;
  // A missing stored id is parsed to NaN, which equals nothing, so the marker keeps its feature.
  if (!events?.[0] || Number.parseInt(stored(keys.PUBLIC_EVENTS_FLEET_ID) ?? '', 10) !== facilityId) return false;
  const { imagePath, imageName } = events[0].fleetObj ?? {};
  const isOnly = events.length === 1;
  // The event's fields come later and so win over the marker's. A single event also takes its
  // picture from its `fleetObj`.
  const feature = { type, geometry, properties, facilityId, ...events[0], ...(isOnly && { imagePath, imageName }) };
  Object.assign(marker, { feature });
  return isOnly;
}

/** The columns that a popup shows, and their labels. */
export async function getdisplaymapsettings(
  marker: FacilityMarker,
  kind: RecordKind | undefined,
  params: MapUrlParams,
): Promise<PopupColumns> {
  // The test itself changes the marker: with several stored events the first is still taken, but
  // the general display columns apply.
  if (!readsSettingsFile(params))
    return params.pn === 'publicevents' && takeStoredEvent(marker)
      ? storedColumns(keys.PUBLIC_EVENT_PROPERTIES, keys.PUBLIC_EVENT_COLUMNS)
      : storedColumns(keys.DISPLAY_PROPERTIES, keys.DISPLAY_COLUMNS);
  const folder = `${bucket()}assets/enterprises/${marker.properties.enterpriseId}/`;
  const published = await readJson<DisplayToMapSetting[]>(folder + DISPLAY_SETTINGS_FILE);
  if (published) store(keys.D2M_SETTINGS, published);
  // `readJson` doesn't check what it has read, so anything but a list counts as no settings.
  return popupColumnsOf(Array.isArray(published) ? published : [], baseTableOf(kind ?? ''));
}
