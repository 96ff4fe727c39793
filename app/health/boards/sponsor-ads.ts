import { inject, Injectable, signal } from '@angular/core';
import { entryOf, type AdBannerEntry } from '../../../domain/commerce/banner-choice.ts';
import { SponsorBannerService } from '../../framework/banners/sponsor-banner-service.ts';

/** The sponsors' banners of a board. */
@Injectable()
export class SponsorAds {
  readonly banners = signal<readonly AdBannerEntry[]>([]);
  readonly #banners = inject(SponsorBannerService);

  async sponsorBannersData(): Promise<void> {
    const banners = (await this.#banners.publishedBanners('LIST')).map(entryOf);
    this.banners.set(banners.filter(({ banner_media_file_name }) => banner_media_file_name));
  }
}
