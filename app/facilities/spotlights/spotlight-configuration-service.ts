import { inject, Injectable } from '@angular/core';
import { spotlight, type FacilitySpotlight } from '../../../domain/facilities/spotlights/spotlight.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { queryText, type QueryPart } from '../../core/rest/query-text.ts';
import type { Options } from '../../framework/forms/form-field.ts';

/** The screens and pages to which answers, buttons and a facility's entries can lead. */
@Injectable({ providedIn: 'root' })
export class FacilitySpotlightConfigurationService {
  readonly #spotlights = inject(Collections).of(spotlight);
  readonly #rest = inject(AuthService);
  readonly #files = inject(PublishedFiles);

  getFacilitySpotlightView(screenId: number): Promise<FacilitySpotlight> {
    return this.#spotlights.get(screenId);
  }

  async getSpotlightScreens(enterpriseId: number, facilityName = '', facilityId?: number): Promise<Options> {
    if (!facilityName) return [];
    // Names can repeat, so the id holds where it is known.
    const facility: QueryPart = facilityId
      ? ['facility.facility_id', facilityId]
      : ['facility.facility_name', facilityName];
    return this.#options('drop', enterpriseId, facility);
  }

  async getScreenTypesData(
    enterpriseId: number,
    facilityName: string | undefined,
    screenType: string | undefined,
    facilityId?: number,
  ): Promise<Options> {
    if (screenType === 'FACILITY_SPOTLIGHT') return this.getSpotlightScreens(enterpriseId, facilityName, facilityId);
    return screenType ? this.#options('pages', enterpriseId, ['language', this.#files.language()]) : [];
  }

  #options(type: string, enterpriseId: number, more: QueryPart): Promise<Options> {
    const query = queryText([['type', type], ['enterprise.enterprise_id', enterpriseId], more]);
    return this.#rest.read<Options>(`api/v1/${spotlight.path}?${query}`, { fresh: true });
  }
}
