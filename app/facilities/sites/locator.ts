/*
 * Finds the building and floor of a facility or person and leads the user there. The map page
 * takes no arguments from here: the selection, the building's content, the floor's name and a
 * query text are put in local storage first, and only then does the router go to the page.
 * Facilities, people and routes all end in `#openMap` and differ only in the storage keys and
 * options they pass. A facility on no floor plan goes to the maps application, while for a person
 * the caller decides.
 */
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import type { FacilityFeature } from '../../../domain/facilities/sites/floors-data.ts';
import {
  placeOf,
  placeQuery,
  singleLocateQuery,
  type BuildingLocation,
  type MapTarget,
  type Place,
} from '../../../domain/facilities/sites/locating.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { session } from '../../core/session/session.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { FacilitiesService } from './facilities-service.ts';

const MAP = '/maps/maps/list';
/**
 * Facilities and people keep their building and floor under separate keys. The floor's key is also
 * passed to the query, where the map finds the name of the entry to read.
 */
const FACILITY_KEYS = { buildingKey: keys.LC_SINGLE_FLEET, floorKey: keys.F_CURRENT_FLOOR_NAME };
const PERSON_KEYS = { buildingKey: keys.LC_USER_INFO, floorKey: keys.UCURRENT_FLOOR_NAME };

/** The screens from which the map shows a person. */
export type PeoplePage = 'users' | 'people' | 'messagehistory' | 'callhistory';

const keep = (key: string, value: unknown) => LocalStorageUtils.storeValue(key, value);
/**
 * Records hold latitude first, but a GeoJSON point wants longitude first, so [18.5, 73.8] is
 * stored as [73.8, 18.5]. `toReversed` copies, which leaves the record's own array as it was.
 */
const select = ({ facilityId, facilityCoordinates, person }: Partial<BuildingLocation>) =>
  keep(keys.SELECTED_FLEET, {
    facilityId,
    geometry: { type: 'Point', coordinates: facilityCoordinates?.toReversed() },
    person,
  });
const selectedEnterprise = () => session.selectedEnterpriseId;

/** Shows where something is: on the floor plan, handed over in storage, or else in the device's maps application. */
@Injectable({ providedIn: 'root' })
export class Locator {
  readonly #facilities = inject(FacilitiesService);
  readonly #texts = inject(TextForms);
  readonly #notices = inject(UiUtilsService);
  readonly #router = inject(Router);

  async locate(wanted: Facility | number): Promise<void> {
    // A number is taken as a facility's id and loaded; a record is used as it stands.
    const one = typeof wanted === 'number' ? await this.#facilities.get(wanted) : wanted;
    const place = placeOf(one);
    // A missing coordinate is stored as empty text, which replaces the value of an earlier search.
    keep(keys.LAT, place.latitude ?? '');
    keep(keys.LON, place.longitude ?? '');
    select({ facilityId: one._id, facilityCoordinates: one.address?.geo_coordinates });
    const location = await this.#facilities.getBuildingId(one._id, 'facilities');
    // The order matters: a closed facility gets only the warning, even if it has a building or an
    // address.
    if (location.is_closed) this.#notices.displayWarningMessage('FACILITIES.CLOSED_NOT_SHOWN');
    else if (location.buildingCode) await this.singlelocateFleet(location, one.enterprise.enterprise_id);
    else this.openMapsApplication(place);
  }

  /** False when the person is on no floor plan; the caller then turns to their address. */
  async singlelocateuser(profileId: number, page: PeoplePage): Promise<boolean> {
    // The selection is stored only after the building is known, so a person on no plan leaves the
    // former selection untouched.
    const location = await this.#facilities.getBuildingId(profileId, 'userprofiles');
    if (!location.buildingCode) return false;
    select(location);
    await this.#openMap(location, { ...PERSON_KEYS, page, isLocal: false, enterpriseId: selectedEnterprise() });
    return true;
  }

  /** The way between two facilities of a building. */
  async guide(from: FacilityFeature, to: FacilityFeature, buildingCode: string): Promise<void> {
    // A single place selected earlier must not remain beside the two ends of a route.
    LocalStorageUtils.removeValue(keys.SELECTED_FLEET);
    keep(keys.FROM_ASSET, from);
    keep(keys.TO_ASSET, to);
    keep(keys.KIOSK_HOME_TO_LOCATION, 'true');
    // The map opens on the floor where the route starts, while the facility it names is the
    // destination.
    await this.#openMap(
      {
        buildingCode,
        currentFloor: from.properties.level,
        currentFloorId: from.floor_plan_facilityObj!,
        facilityId: to.facilityId,
      },
      // The pages "home" and "facilities" discard both ends of a route when the map starts.
      { ...FACILITY_KEYS, page: 'assets', isLocal: true, enterpriseId: selectedEnterprise() },
    );
  }

  singlelocateFleet(location: BuildingLocation, enterpriseId: number): Promise<void> {
    const settings = session.uiSettings;
    // `Number` accepts both 1 and "1"; a missing setting gives NaN, so the page is then "home" and
    // the data local.
    const reserves = Number(settings?.map_settings?.['is_reservations_enabled_on_map']) === 1;
    const page = reserves ? 'facilities' : 'home';
    return this.#openMap(location, { ...FACILITY_KEYS, page, isLocal: !reserves, enterpriseId });
  }

  openMapsApplication(place: Place): void {
    const query = placeQuery(place);
    // The map texts supply the address and the window's target, and "noopener" follows as the
    // third argument of `window.open`.
    if (query) window.open(...this.#texts.getLocationMapUrl(query), 'noopener');
    else this.#notices.displayWarningMessage('FACILITIES.NOWHERE');
  }

  async #openMap(
    { buildingCode, currentFloor, currentFloorId, facilityId }: BuildingLocation,
    target: Omit<MapTarget, 'facilityId' | 'floorId' | 'buildingName'>,
  ): Promise<void> {
    // Loaded before anything is stored, since the query needs the building's name; if it fails,
    // this method neither writes nor navigates.
    const building = await this.#facilities.getStaticContentJson(target.enterpriseId, buildingCode);
    keep(target.buildingKey, building);
    keep(target.floorKey, currentFloor);
    const at = { facilityId: facilityId!, floorId: currentFloorId!, buildingName: building.facility_name };
    // Must be stored before the navigation below, as the route itself carries no details of the
    // place.
    keep(keys.FLEETS_MAP_URL, singleLocateQuery({ ...target, ...at }));
    await this.#router.navigate([MAP, 'facilities']);
  }
}
