import { inject, Injectable } from '@angular/core';
import type { Promotion } from '../../../domain/events/public/promotion.ts';
import type { AverageRating } from '../../../domain/events/public/review.ts';
import type { FollowRecord } from '../../../domain/facilities/details/follower.ts';
import type { FloorsData } from '../../../domain/facilities/sites/floors-data.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { FacilitiesUiService } from '../sites/facilities-ui-service.ts';

/** Promotions, ratings and followers. None of the replies is cached. */
@Injectable({ providedIn: 'root' })
export class AssetsDetailsService {
  readonly #rest = inject(AuthService);
  readonly #published = inject(FacilitiesUiService);

  getAssetsListLocal(enterpriseId: string, buildingCode: string): Promise<FloorsData> {
    return this.#published.getFacilitiesListJson(enterpriseId, buildingCode);
  }
  getPromotions(enterpriseId: string, facilityId: number): Promise<Promotion[]> {
    return this.#get(`promotions/${enterpriseId}/${facilityId}`);
  }
  /** Of a facility or a public event. */
  getAverageReviewlist(id: number, userId: string): Promise<AverageRating[]> {
    return this.#get(`avgrating/${id}/${userId}`);
  }
  /** Fails with `RATED_CODE` when the person or the device has rated the facility. */
  getReviewlist(facilityId: number, deviceId: string): Promise<unknown> {
    return this.#get(`reviewcheck/${facilityId}?deviceId=${encodeURIComponent(deviceId)}`);
  }
  /** A facility or a public event. */
  rate(id: number, rating: number, deviceId: string): Promise<unknown> {
    return this.#rest.write('POST', `api/v1/fleet/reviews/${id}`, { rating, deviceId });
  }
  followToAsset(record: FollowRecord): Promise<unknown> {
    return this.#rest.write('POST', 'api/v1/fleet/follow', record);
  }

  #get<T>(path: string): Promise<T> {
    return this.#rest.read<T>(`api/v1/fleet/${path}`, { quiet: true });
  }
}
