import { computed, inject, Injectable, signal } from '@angular/core';
import { bannerPositionsEnum } from '../../../domain/constants/banners.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { Analytics } from '../../core/analytics.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { SponsorBannerService } from '../banners/sponsor-banner-service.ts';
import type { ListRow, SponsoredRowEntry } from './list-row.ts';

/** The row counts after which banners go: after each page but the last, and after the last row once all are loaded. */
export function bannerPlaces(shown: number, pageSize: number, isComplete: boolean): number[] {
  const places = Array.from({ length: Math.ceil(shown / pageSize) - 1 }, (_, page) => (page + 1) * pageSize);
  return isComplete && shown ? [...places, shown] : places;
}

/** The banners that a list shows between its pages of rows, when its page is open to advertising. */
@Injectable()
export class SponsoredRows {
  readonly #banners = inject(SponsorBannerService);
  readonly #dates = inject(DatesService);
  readonly #analytics = inject(Analytics);
  readonly #logger = inject(LoggerService);

  readonly #entries = signal<readonly SponsoredRowEntry[]>([]);
  readonly hasBanners = computed(() => this.#entries().length > 0);
  #position?: string;

  /** When a list first shows rows that banners can stand between, and when it changes between rows and cards. */
  async load(page: string, isGrid: boolean): Promise<void> {
    const position = isGrid ? bannerPositionsEnum.GRID : bannerPositionsEnum.LIST;
    if (this.#position === position) return;
    if (this.#position) this.#entries.set([]);
    this.#position = position;
    try {
      const ids =
        (await this.#banners.isOpenToAdvertising(page)) && (await this.#banners.campaignsAt({ page, position }));
      const found = ids && ids.length ? await this.#banners.bannersOf(ids, position, this.#dates.today()) : [];
      if (this.#position !== position) return;
      this.#entries.set((found ?? []).filter(({ banner_id }) => banner_id));
      LocalStorageUtils.storeValue(storageKeysEnum.ADV_LENGTH, this.#entries().length);
    } catch (error) {
      this.#logger.setLoggerError('SponsoredRows', 'advertismentData', error);
    }
  }

  /** Inserts the next banners and logs their impressions; returns whether any were added. */
  place(rows: readonly ListRow[], counts: readonly number[], rowsPerPage: number): boolean {
    const entries = this.#entries();
    const free = counts.map((count) => ({ count, row: rows[count - 1]! })).filter(({ row }) => !row.ads);
    if (!entries.length) return false;
    for (const { count, row } of free) {
      const entry = entries[(Math.ceil(count / rowsPerPage) - 1) % entries.length]!;
      row.ads = entry;
      if (entry.banner_id && entry.banner_name)
        this.#analytics.trackView(`AdvtView - ${entry.banner_id} - ${entry.banner_name}`);
    }
    return free.length > 0;
  }
}
