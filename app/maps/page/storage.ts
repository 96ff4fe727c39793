import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import type { RoleRightsByPageJson } from '../../../domain/admin/users/page-rights.ts';
import type { LatLng } from '../../../domain/facilities/sites/floor-files.ts';
import { mapKeys as keys } from '../../../domain/maps/map-keys.ts';
import { isTour, parseUrlParams, type MapUrlParams } from '../../../domain/maps/map-url-params.ts';
import { LocalStorageUtils, stored, storedObject } from '../../core/local-storage.ts';
import { session } from '../../core/session/session.ts';
import type texts from '../texts.en.json';

export { keys, stored, storedObject };
export const store = (key: string, value: unknown): void => LocalStorageUtils.storeValue(key, value);
export const forget = (...names: string[]): void => names.forEach((key) => LocalStorageUtils.removeValue(key));

/** A flag holds "true", a mark its own name. */
export const isOn = (key: string): boolean => stored(key) === 'true';
export const mark = (key: string): void => store(key, key);
export const isMarked = (key: string): boolean => stored(key) === key;

/** Parsed afresh at every use, since a kiosk's tour removes them. */
export const getAllUrlParams = (url = stored(keys.MAP_URL) ?? location.search): MapUrlParams => parseUrlParams(url);

/** A tour is shown, and the person has not cleared its path. */
export const inTrip = (): boolean => isTour(getAllUrlParams()) && !isOn(keys.CLEAR_PATH);
export const tourFloors = (): string[] => storedObject<string[]>(keys.MULTI_FLOOR_SELECTED_ASSETS) ?? [];

/** The point of two keys, when both hold a number. */
export function storedPoint(latitudeKey: string, longitudeKey: string): LatLng | undefined {
  const point: LatLng = [Number(stored(latitudeKey)), Number(stored(longitudeKey))];
  return point.every(Number.isFinite) ? point : undefined;
}

const { uiSettings } = session;
const rights = storedObject<RoleRightsByPageJson>(keys.ROLE_BY_PAGE_JSON)?.['MAPS']?.page_settings?.['actions'];
const labels = storedObject<Record<string, string>>(keys.LABELS);

/** These are read once, when the page loads. */
export const mapSettings: Partial<DefaultUiSettings['map_settings']> = uiSettings?.map_settings ?? {};
export const { header_bg_color: appColor, header_text_color: Button_txt } = uiSettings?.theme_settings ?? {};
export const enabledinfopopup = mapSettings.is_reservations_enabled_on_map === true;
export const heatMapEnabled = rights?.setting_fields?.['heat_map'] === true;
export const locateEnabled = rights?.setting_fields?.['locate'] === true;
/** The colours of free, reserved and used facilities. */
export const stateColours =
  session.generalSettings?.rows?.[0]?.configoption_json?.generalConfigOptions?.facility_background_colors;
export const langcode = session.language;

export type LabelName = keyof (typeof texts)['MAP_LABELS'];
export const label = (name: LabelName): string => labels?.[name] ?? '';
/** A label that names a floor, or a place's number. */
export const labelWith = (name: LabelName, value: string): string => label(name).replace('{value}', () => value);
