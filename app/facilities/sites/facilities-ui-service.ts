/*
 * Reads the published files of an enterprise, such as the floors of a building or its facility
 * types, and lists or searches facility records through their collection. The file methods all go
 * through `#file`, which puts the path together.
 */
import { inject, Injectable } from '@angular/core';
import type { FacilityType } from '../../../domain/facilities/sites/facility-type.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import type { FloorsData } from '../../../domain/facilities/sites/floors-data.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { Collections } from '../../core/rest/collections.ts';

type Id = number | string;

/** The published files about an enterprise's facilities, and the plain list of the caller's own. */
@Injectable({ providedIn: 'root' })
export class FacilitiesUiService {
  readonly #facilities = inject(Collections).of(facility);
  readonly #files = inject(PublishedFiles);

  getFacilitiesListJson(enterpriseId: Id, buildingCode: string): Promise<FloorsData> {
    // The language is looked up at each call, so a later call follows a change of it; building
    // "B1" in "en" asks for "B1/en.json".
    return this.#file(enterpriseId, 'facilities', `${buildingCode}/${this.#files.language()}.json`);
  }
  getFacilitiesDisplaymapsettings<Setting>(enterpriseId: Id): Promise<Setting[]> {
    return this.#file(enterpriseId, 'displaytomapsettings', 'display_to_map_settings.json');
  }
  getFacilitiesTypes(enterpriseId: Id): Promise<FacilityType[]> {
    return this.#file(enterpriseId, 'facility_types', 'facility_types.json');
  }

  getFacilitiesList(): Promise<ListReply<Facility>> {
    return this.#facilities.list([]);
  }
  searchFacilities(text: string): Promise<ListReply<Facility>> {
    return this.#facilities.list([['search', text]]);
  }

  /**
   * The caller names `Content` and nothing here checks the file against it. No slash is put before
   * `name`, so the separator has to come from `enterpriseFolder`.
   */
  #file<Content>(enterpriseId: Id, name: string, file: string): Promise<Content> {
    const folder = `${enterpriseFolder(enterpriseId)}${name}/`;
    return this.#files.getStaticApiCall(folder + file, folder, file);
  }
}
