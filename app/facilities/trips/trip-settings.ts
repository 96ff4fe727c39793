import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { session } from '../../core/session/session.ts';
import type { TripPage } from './trip-cart.ts';

/** The selected enterprise and its building, or else those of its parent. */
export function currentBuilding(): { enterpriseId: string; buildingCode: string | undefined } {
  return {
    enterpriseId: String(session.contentEnterpriseId ?? 0),
    buildingCode: stored(session.hasSelectedEnterprise ? keys.BUILDING_CODE : keys.PARENT_BUILDING_CODE),
  };
}

/** How an enterprise wants its facilities shown. */
export interface TileLook {
  readonly isGrid: boolean;
  readonly showsCity: boolean;
  readonly showFleetName: boolean;
  readonly showGridName: boolean;
}

export const lookOf = ({ general_settings: general }: Partial<DefaultUiSettings>, page: TripPage): TileLook => ({
  isGrid: general?.facility_list_type?.lookup_name !== 'LIST_VIEW',
  showsCity: page !== 'picker' && general?.is_city_enabled === true,
  showFleetName: general?.show_facility_name ?? true,
  showGridName: general?.show_grid_name ?? false,
});

/** The map page reads its settings from storage alone. */
export function copyMapSettings(settings: Partial<DefaultUiSettings>, page: TripPage): void {
  const { general_settings: general, map_settings: map } = settings;
  const own =
    page === 'picker'
      ? {
          [keys.LOCATION_PATH]: map?.current_location_sensors?.lookup_name,
          [keys.CLUSTER_LEVEL_ZOOM]: map?.cluster_level_zoom,
        }
      : { [keys.SELECT_LIMIT]: general?.group_locate_selection_limit };
  const values = {
    ...own,
    [keys.FLOORS_ENABLE]: map?.is_floor_details_enabled === true,
    [keys.RADIUS_METERS]: map?.radius_meters,
    [keys.SHOW_FLEETS]: map?.show_facilities,
  };
  for (const [key, value] of Object.entries(values))
    if (value !== undefined && value !== null) LocalStorageUtils.storeValue(key, value);
}
