/*
 * Builds the request paths for public events and sends each one through a single private helper,
 * which puts `api/v1/` in front and asks for a quiet read. The enterprise id and building code are
 * looked up afresh on every call of the context function, so a caller that keeps the result keeps
 * the values of that moment. Failures are not caught here; they reject to the caller.
 */
import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { Promotion } from '../../../domain/events/public/promotion.ts';
import { publicEvent, type EnterprisePhone, type PublicEvent } from '../../../domain/events/public/public-event.ts';
import type { AverageRating } from '../../../domain/events/public/review.ts';
import { stored } from '../../core/local-storage.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { session } from '../../core/session/session.ts';

export const PUBLIC_EVENTS_PATH = '/events/publicevents';

/** The selected enterprise, or else its parent. */
export function publicContext() {
  return {
    enterpriseId: String(session.contentEnterpriseId ?? ''),
    buildingCode: stored(
      session.hasSelectedEnterprise ? storageKeysEnum.BUILDING_CODE : storageKeysEnum.PARENT_BUILDING_CODE,
    ),
  };
}

/** The requests of the public pages. None of them is cached. */
@Injectable({ providedIn: 'root' })
export class PublicEventService {
  readonly #rest = inject(AuthService);

  getEventData(enterpriseId: string): Promise<PublicEvent[]> {
    return this.#get(`${publicEvent.path}?type=published&enterprise.enterprise_id=${enterpriseId}`);
  }
  getEnterpriseContact(enterpriseId: string): Promise<{ enterprisecontactDetails?: EnterprisePhone }> {
    return this.#get(`${publicEvent.path}?type=contact&enterprise.enterprise_id=${enterpriseId}`);
  }
  /**
   * A missing fleet id, or 0, sends no request and resolves to an empty list, so callers need no
   * check of their own.
   */
  async getPromotions(enterpriseId: string, fleetId: number | undefined): Promise<Promotion[]> {
    return fleetId ? this.#get(`fleet/promotions/${enterpriseId}/${fleetId}`) : [];
  }
  getAverageReviewlist(id: number, userId: string): Promise<AverageRating[]> {
    return this.#get(`fleet/avgrating/${id}/${userId}`);
  }
  /** Succeeds when the person or the device has rated the event. */
  getReviewlist(id: number, deviceId: string): Promise<unknown> {
    // The device id stands in a query string, so characters such as & or # in it would cut the
    // value short if they were not encoded.
    return this.#get(`fleet/reviews/${id}?deviceId=${encodeURIComponent(deviceId)}`);
  }

  #get<T>(path: string): Promise<T> {
    return this.#rest.read<T>(`api/v1/${path}`, { quiet: true });
  }
}
