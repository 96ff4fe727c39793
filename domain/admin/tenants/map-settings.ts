import type { LookupRef } from '../../records/references.ts';
import type { DefaultUiSettings } from './default-ui-settings.ts';

/** The map pages' settings, under the names that they use. */
export interface MapSettings {
  readonly radiusMeters?: unknown;
  readonly showFleets?: unknown;
  readonly degreeImageUrl?: unknown;
  readonly degreeThumbnailPath?: unknown;
  readonly currentLocationSensors?: unknown;
  readonly clusterLevelZoom?: unknown;
  readonly kioskMapOrientation?: unknown;
  readonly mapViewLayer?: unknown;
  readonly buildingOrientation?: unknown;
  readonly rotationAngle?: unknown;
  readonly searchMap?: unknown;
}

const camelCase = (name: string) => name.replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase());
/** A choice counts by its name. */
const plain = (value: unknown) => (value as Partial<LookupRef> | null | undefined)?.lookup_name ?? value;

export function mapSettingsOf({ map_settings }: Partial<DefaultUiSettings>): MapSettings {
  const settings = Object.fromEntries(
    Object.entries(map_settings ?? {}).map(([name, value]) => [camelCase(name), plain(value)]),
  );
  const panorama =
    map_settings?.degree_image_name && `${map_settings.degree_image_path}/${map_settings.degree_image_name}`;
  return {
    ...settings,
    showFleets: settings['showFacilities'],
    ...(panorama && { degreeImageUrl: panorama, degreeThumbnailPath: panorama }),
  };
}

export const isKiosk = (settings?: Partial<DefaultUiSettings>): boolean =>
  settings?.map_settings?.current_location_sensors?.lookup_name === 'KIOSK';

/** On a kiosk whose page is the facility types, a type on the home screen leads the way to its nearest facilities. */
export const toursFacilityTypes = (settings?: Partial<DefaultUiSettings>): boolean =>
  isKiosk(settings) && settings?.kiosk_screen?.menu_name?.page_name === 'FACILITY_TYPES';
