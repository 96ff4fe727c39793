import { inject, Injectable } from '@angular/core';
import type { PublishedCoupon } from '../../../domain/commerce/coupons/coupon.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { session } from '../../core/session/session.ts';

const FILE = 'coupons.json';

/** The published coupons, which a device has without a connection too. */
@Injectable({ providedIn: 'root' })
export class CouponMobileService {
  readonly #files = inject(PublishedFiles);
  /** A browser has no synced copy, so what it read last stands in while the connection is gone. */
  readonly #lastRead = new Map<string, PublishedCoupon[]>();

  async getCouponsMobileList(enterpriseId = session.contentEnterpriseId ?? 0): Promise<PublishedCoupon[]> {
    const folder = `${enterpriseFolder(enterpriseId)}coupons/`;
    try {
      this.#lastRead.set(folder, await this.#files.getStaticApiCall(folder + FILE, folder, FILE));
    } catch (error) {
      if (!this.#lastRead.has(folder)) throw error;
    }
    return this.#lastRead.get(folder)!;
  }
}
