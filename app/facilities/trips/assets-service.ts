import { inject, Injectable } from '@angular/core';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { featureOf, nameIn, type FacilityFeature } from '../../../domain/facilities/sites/floors-data.ts';
import type { TripCartEntry } from '../../../domain/facilities/trips/trip.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { Collections } from '../../core/rest/collections.ts';
import { FacilitiesUiService } from '../sites/facilities-ui-service.ts';
import { currentBuilding } from './trip-settings.ts';

const MOST = 500;

/** The facilities that a trip can lead to, named in the person's language. */
@Injectable({ providedIn: 'root' })
export class AssetsService {
  readonly #published = inject(FacilitiesUiService);
  readonly #facilities = inject(Collections).of(facility);
  readonly #files = inject(PublishedFiles);

  named(feature: FacilityFeature): TripCartEntry {
    return { ...feature, facilityName: nameIn(feature, this.#files.language()) };
  }

  /** Floor by floor. */
  async getFloors(): Promise<TripCartEntry[][]> {
    const { enterpriseId, buildingCode } = currentBuilding();
    if (!buildingCode) return [];
    const { floorsData = [] } = await this.#published.getFacilitiesListJson(enterpriseId, buildingCode);
    return floorsData.map(({ features = [] }) => features.map((one) => this.named(one)));
  }

  /** For an enterprise without floor plans: its active facilities that have coordinates. */
  async getAssetsList(): Promise<TripCartEntry[]> {
    const { rows } = await this.#facilities.list([
      ['enterprise.enterprise_id', currentBuilding().enterpriseId],
      ['status.lookup_name', 'ACTIVE'],
      ['limit', MOST],
    ]);
    return rows.flatMap((one) => {
      const floor = rows.find(({ _id }) => _id === one.floor_plan_facilityObj && _id !== one._id);
      const feature = featureOf(one, floor, undefined, this.#files.language());
      return feature ? [this.named(feature)] : [];
    });
  }
}
