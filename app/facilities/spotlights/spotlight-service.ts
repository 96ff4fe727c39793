import { inject, Injectable } from '@angular/core';
import { imagesOf, type FacilityImageOption } from '../../../domain/facilities/spotlights/spotlight.ts';
import { FacilitiesService } from '../sites/facilities-service.ts';

@Injectable({ providedIn: 'root' })
export class FacilitySpotlightService {
  readonly #facilities = inject(FacilitiesService);

  async getFacilityImages(facilityId: number): Promise<FacilityImageOption[]> {
    return imagesOf(await this.#facilities.get(facilityId));
  }
}
