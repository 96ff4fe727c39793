/*
 * Gives other code one place to ask about facilities: single records and lookups by code go to the
 * collection, a location goes to its own request, and a building's floors come from the published
 * files. Each method passes the promise on, so failures reach the caller unchanged.
 */
import { inject, Injectable } from '@angular/core';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import type { FloorsData } from '../../../domain/facilities/sites/floors-data.ts';
import type { BuildingLocation } from '../../../domain/facilities/sites/locating.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { FacilitiesUiService } from './facilities-ui-service.ts';

type Id = number | string;

/** Facilities, and where they and people are in their buildings. */
@Injectable({ providedIn: 'root' })
export class FacilitiesService {
  readonly #facilities = inject(Collections).of(facility);
  readonly #rest = inject(AuthService);
  readonly #published = inject(FacilitiesUiService);

  get(id: number): Promise<Facility> {
    return this.#facilities.get(id);
  }

  getBuildingId(id: number, collection: 'facilities' | 'userprofiles'): Promise<BuildingLocation> {
    // One address serves both collections, and only `type` tells whose id it is: id 7 of
    // "userprofiles" asks for `facilities/7?type=personbuilding`.
    const type = collection === 'facilities' ? 'building' : 'personbuilding';
    return this.#rest.read(`api/v1/facilities/${id}?type=${type}`, { fresh: true });
  }

  getStaticContentJson(enterpriseId: Id, buildingCode: string): Promise<FloorsData> {
    return this.#published.getFacilitiesListJson(enterpriseId, buildingCode);
  }
  /**
   * A second name for `getStaticContentJson`; both give the same file, so a change there reaches
   * the callers of either.
   */
  getBuldingCodeJson(enterpriseId: Id, buildingCode: string): Promise<FloorsData> {
    return this.getStaticContentJson(enterpriseId, buildingCode);
  }

  /** The first row, if any, is the facility with that code. */
  getFacilityScanDetails(enterpriseId: Id, code: string): Promise<ListReply<Facility>> {
    // Both conditions are sent, which keeps the search for the code within one enterprise.
    return this.#facilities.list([
      ['enterprise.enterprise_id', enterpriseId],
      ['facility_code', code],
    ]);
  }
}
