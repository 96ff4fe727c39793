import { inject, Injectable } from '@angular/core';
import { storageKeysEnum, type StorageKey } from '../../../domain/constants/storage-keys.ts';
import { session } from '../session/session.ts';
import { type EnterpriseData, EnterpriseLook } from './enterprise-look.ts';
import { LocalStorageUtils } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';

const keys = storageKeysEnum;

/** Where the map pages find each setting. */
const settingsOf = ({
  buildingCode,
  enterpriseLogo,
  mapSettings: map,
}: EnterpriseData): readonly (readonly [StorageKey, unknown])[] => [
  [keys.PARENT_BUILDING_CODE, buildingCode?.[0]],
  [keys.BUILDING_CODE, buildingCode?.[0]],
  [keys.RADIUS_METERS, map.radiusMeters],
  [keys.SHOW_FLEETS, map.showFleets],
  [keys.ANGLE_360_IMAGE, map.degreeImageUrl],
  [keys.DEGREE_THUMBNAIL_PATH, map.degreeThumbnailPath],
  [keys.LOCATION_PATH, map.currentLocationSensors],
  [keys.CLUSTER_LEVEL_ZOOM, map.clusterLevelZoom],
  [keys.THUMBNAIL, enterpriseLogo],
  [keys.KIOSK_MAP_ORIENTATION, map.kioskMapOrientation],
  [keys.MAP_VIEW_LAYER, map.mapViewLayer],
  [keys.BUILDING_ORIENTATION, map.buildingOrientation],
  [keys.PARENT_ROTATION_ANGLE, map.rotationAngle],
  [keys.SEARCH_WITH, map.searchMap],
];

/** Hands the enterprise's map settings to the map pages, which read nothing but storage. */
@Injectable({ providedIn: 'root' })
export class MapSettingsCopy {
  readonly #look = inject(EnterpriseLook);
  readonly #logger = inject(LoggerService);

  async getEnterpriseData(): Promise<void> {
    try {
      const data = await this.#look.getEnterpriseData(session.selectedEnterpriseId);
      for (const [key, value] of settingsOf(data))
        // Remove missing settings, so that the previous enterprise's don't remain.
        if (value === undefined || value === null) LocalStorageUtils.removeValue(key);
        else LocalStorageUtils.storeValue(key, value);
    } catch (error) {
      this.#logger.setLoggerError('MapSettingsCopy', 'getEnterpriseData', error);
    }
  }
}
