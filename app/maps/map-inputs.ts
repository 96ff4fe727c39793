import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { isKiosk, toursFacilityTypes } from '../../domain/admin/tenants/map-settings.ts';
import { typeWordOf } from '../../domain/facilities/sites/facility-type.ts';
import type { FacilityFeature, FloorFacility, FloorsData } from '../../domain/facilities/sites/floors-data.ts';
import {
  DISPLAY_SETTINGS_FILE,
  popupColumnsOf,
  type DisplayToMapSetting,
} from '../../domain/maps/display-to-map-setting.ts';
import { floorNameOf } from '../../domain/maps/floor-set.ts';
import { mapKeys as keys } from '../../domain/maps/map-keys.ts';
import { parseUrlParams } from '../../domain/maps/map-url-params.ts';
import { ConfigurationService } from '../core/configuration/configuration-service.ts';
import { MapSettingsCopy } from '../core/configuration/map-settings-copy.ts';
import { enterpriseFolder, PublishedFiles } from '../core/configuration/published-files.ts';
import { API_END_POINT } from '../core/environment.ts';
import { LocalStorageUtils, stored } from '../core/local-storage.ts';
import { session } from '../core/session/session.ts';
import { FacilitiesUiService } from '../facilities/index.ts';

/** Facilities of this type are left out of the floor that the menu opens. */
const EXCLUDED_TYPE = 'Beacon';

const store = (key: string, value: unknown) => LocalStorageUtils.storeValue(key, value);
const forget = (...names: string[]) => names.forEach((key) => LocalStorageUtils.removeValue(key));
const mapSettings = () => session.uiSettings?.map_settings;

/** A tour goes by special facilities only. */
const specialIfOf = (type: string | undefined, one: FacilityFeature): FacilityFeature =>
  one.properties.facilityType === type ? { ...one, properties: { ...one.properties, special: 'true' } } : one;

export interface Opening {
  /** A locate action has left its parameters under `FLEETS_MAP_URL`. */
  readonly locatesOne: boolean;
  /** A trip is handed over, or the window is reloaded. Otherwise `MAP_URL` is left from a window that was closed. */
  readonly takesStored: boolean;
  /** The person has come back through the history. */
  readonly isReturn: boolean;
  /** Chosen on a kiosk's home screen. */
  readonly facilityType?: string;
}

/** Puts into storage what the map page reads when it loads. */
@Injectable({ providedIn: 'root' })
export class MapInputs {
  readonly #apiEndPoint = inject(API_END_POINT);
  readonly #configuration = inject(ConfigurationService);
  readonly #settings = inject(MapSettingsCopy);
  readonly #facilities = inject(FacilitiesUiService);
  readonly #files = inject(PublishedFiles);
  readonly #texts = inject(TranslateService);
  /** What the map showed last, so that going back to a trip shows it again. */
  #lastQuery: string | undefined;
  /** The floor from which a record's page was opened. */
  #leftFloor: string | undefined;

  async write(opening: Opening, isLeft: () => boolean): Promise<void> {
    // A kiosk stays signed in for months. Without a connection, the stored settings do.
    const settings = this.#configuration.getDefaultSettingsData().catch(() => undefined);
    await Promise.all([settings, this.#settings.getEnterpriseData()]);
    const labels: unknown = await firstValueFrom(this.#texts.get('MAP_LABELS'));
    const tourType = toursFacilityTypes(session.uiSettings) ? opening.facilityType : undefined;
    const handedOver = this.#handedOver(opening);
    const query = handedOver ?? (await this.getfleetslist(tourType, this.#leftFloor));
    await this.#writePopupFields(query);
    if (isLeft()) return;
    this.#leftFloor = undefined;
    this.#writeSettings();
    if (!handedOver) forget(keys.SELECTED_FLEET, keys.KIOSK_HOME_TO_LOCATION);
    store(keys.KIOSK_SCREEN, !!tourType);
    if (tourType) store(keys.KIOSK_MENU_TYPE, tourType);
    store(keys.LABELS, labels);
    store(keys.MAP_URL, query);
    store(keys.MAP_SCREEN, keys.MAP_SCREEN);
    forget(keys.CLEAR_PATH, keys.SEARCHED_ID, keys.NAVIGATE, keys.LOCATING, keys.GEO_LOCATION);
    forget(keys.START_BOUND_LAT, keys.END_BOUND_LAT, keys.NEAREST_STAIRS);
  }

  /** A map that works from the stored building, such as a trip's, finds here what its popups show of a facility. */
  async #writePopupFields(query: string): Promise<void> {
    const { api, eid = '0' } = parseUrlParams(query);
    if (api !== 'local' || !mapSettings()?.is_reservations_enabled_on_map) return;
    const [folder, file] = DISPLAY_SETTINGS_FILE.split('/') as [string, string];
    const path = `${enterpriseFolder(eid)}${folder}/`;
    const published = await this.#files.getDynamicJsonByPath<DisplayToMapSetting[]>(path, file);
    const { columns, labels } = popupColumnsOf(published, 'facilities');
    store(keys.DISPLAY_PROPERTIES, columns);
    store(keys.DISPLAY_COLUMNS, labels);
  }

  #handedOver({ locatesOne, takesStored, isReturn }: Opening): string | undefined {
    if (locatesOne) return stored(keys.FLEETS_MAP_URL);
    const query = takesStored ? stored(keys.MAP_URL) : isReturn ? this.#lastQuery : undefined;
    // A single locate has an address of its own, and the overview is made anew.
    return query && query !== stored(keys.FLEETS_MAP_URL) && !parseUrlParams(query)['overview'] ? query : undefined;
  }

  /** Anyone who comes back from a record's page finds the floor again. */
  keepFloor(): void {
    this.#leftFloor = stored(keys.F_CURRENT_FLOOR_NAME);
  }

  /** So that the next map opens with nothing selected and no route. */
  clear(): void {
    this.#lastQuery = stored(keys.MAP_URL);
    forget(
      keys.SELECTED_FLEET,
      keys.MAP_SCREEN,
      keys.MAP_URL,
      keys.KIOSK_HOME_TO_LOCATION,
      keys.FROM_FLOOR,
      keys.LOCATING,
    );
  }

  /** The parameters that show a floor of the enterprise's building, usually the first; without one, a plain map. */
  async getfleetslist(tourType?: string, level?: string): Promise<string> {
    const [enterpriseId, code] = [String(session.selectedEnterpriseId), stored(keys.BUILDING_CODE)];
    const building = code ? await this.#facilities.getFacilitiesListJson(enterpriseId, code) : undefined;
    const first = building?.floorsData[0];
    if (!building || !first?.features.length) return '?ut=locate&pn=home&fp=false&overview';
    const place = Math.max(
      0,
      building.floorsData.findIndex((floor) => floorNameOf(floor) === level),
    );
    const shown = building.floorsData[place]!;
    const features = shown.features
      .filter(({ properties }) => typeWordOf(properties.facilityType) !== EXCLUDED_TYPE)
      .map((one) => specialIfOf(tourType, one));
    const floorsData = building.floorsData.with(place, { ...shown, features });
    const usual = mapSettings()?.is_reservations_enabled_on_map ? 'pn=facilities' : 'pn=home&api=local';
    const mode = tourType ? 'pn=kioskhomescreen&api=local' : usual;
    return this.#locatefleet({ ...building, floorsData }, shown, enterpriseId, mode);
  }

  #locatefleet(building: FloorsData, shown: FloorFacility, enterpriseId: string, mode: string): string {
    store(keys.LC_SINGLE_FLEET, building);
    store(keys.F_CURRENT_FLOOR_NAME, floorNameOf(shown));
    return [
      `?ut=locate&overview&fp=true&sr=${keys.LC_SINGLE_FLEET}&cfn=${keys.F_CURRENT_FLOOR_NAME}`,
      mode,
      `cufloorid=${shown._id}`,
      `cbn=${building.facility_name.replace(/[&=#?]/g, ' ')}`,
      `eid=${enterpriseId}`,
    ].join('&');
  }

  #writeSettings(): void {
    store(keys.API_END_POINT, this.#apiEndPoint);
    store(keys.FLOORS_ENABLE, mapSettings()?.is_floor_details_enabled === true);
    for (const key of [keys.CHECK_IS_KIOSK, keys.KIOSK_EXIT, keys.KIOSK_DEVICE])
      store(key, isKiosk(session.uiSettings));
    // A missing setting is stored as the text "undefined".
    store(keys.ROTATION_ANGLE, stored(keys.PARENT_ROTATION_ANGLE));
    for (const key of [keys.ANGLE_360_IMAGE, keys.DEGREE_THUMBNAIL_PATH]) store(key, stored(key));
  }
}
