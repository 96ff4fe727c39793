import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { LocalStorageUtils, stored, storedObject } from '../../core/local-storage.ts';
import { Collections } from '../../core/rest/collections.ts';
import { queryText } from '../../core/rest/query-text.ts';

export interface FloorFeature {
  properties?: { facilityId?: number; facility_icon_file_name?: string };
}
export interface BuildingFile {
  facility_name: string;
  floorsData?: { _id: number; features?: FloorFeature[] }[];
}

/** Facilities, and where they are in their buildings. */
@Injectable({ providedIn: 'root' })
export class FacilitiesService {
  readonly #facilities = inject(Collections).of(facility);
  readonly #files = inject(PublishedFiles);
  readonly #router = inject(Router);

  get(id: number): Promise<Facility> {
    return this.#facilities.get(id);
  }

  getStaticContentJson(enterpriseId: number | string, buildingCode: string): Promise<BuildingFile> {
    const folder = `${enterpriseFolder(enterpriseId)}facilities/${buildingCode}/`;
    const file = `${stored(storageKeysEnum.LOGIN_USER_LANGUAGE) ?? 'en'}.json`;
    return this.#files.getStaticApiCall(folder + file, folder, file);
  }

  /** Opens the map page on a facility of a building, which is handed over in storage. */
  async singlelocateFleet(mapValue: string, held: Facility, buildingCode: string, enterpriseId: number): Promise<void> {
    const { _id: facilityId, address, floor_plan_facilityObj: floor = '' } = held;
    const coordinates = address?.geo_coordinates?.toReversed();
    LocalStorageUtils.storeValue(storageKeysEnum.SELECTED_FLEET, {
      facilityId,
      geometry: { type: 'Point', coordinates },
    });
    const building = await this.getStaticContentJson(enterpriseId, buildingCode);
    LocalStorageUtils.storeValue(storageKeysEnum.LC_SINGLE_FLEET, building);
    LocalStorageUtils.storeValue(storageKeysEnum.F_CURRENT_FLOOR_NAME, floor);
    const settings = storedObject<DefaultUiSettings>(storageKeysEnum.DEFAULT_UI_SETTINGS_DATA);
    const takesReservations = settings?.map_settings?.['is_reservations_enabled_on_map'] === 1;
    const query = queryText([
      ['ut', mapValue],
      ['sr', 'lcsinglefleet'],
      ['pn', takesReservations ? 'facilities' : 'home'],
      ['fp', true],
      ['cfn', storageKeysEnum.F_CURRENT_FLOOR_NAME],
      ['cfid', facilityId],
      ['cfleetid', facilityId],
      ['cufloorid', floor],
      ...(takesReservations ? [] : [['api', 'local'] as const]),
      ['cbn', building.facility_name],
      ['eid', enterpriseId],
    ]);
    LocalStorageUtils.storeValue(storageKeysEnum.FLEETS_MAP_URL, `?${query}`);
    await this.#router.navigate(['/maps/maps/list', 'facilities']);
  }
}
