import { computed, inject, Injectable, signal } from '@angular/core';
import type { SponsorBanner } from '../../../domain/commerce/sponsor-banner.ts';
import { sponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import type { SponsorCampaignConfiguration } from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { bannerPositionsEnum } from '../../../domain/constants/banners.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { deviceTypesEnum } from '../../../domain/constants/vocabulary.ts';
import { Analytics } from '../../core/analytics.ts';
import { ConfigurationService, type ModuleManagerListJson } from '../../core/configuration/configuration-service.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { Platform } from '../../core/platform/platform.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { ListRow, SponsoredRowEntry } from './list-row.ts';

/** The row counts after which banners go: after each page but the last, and after the last row once all are loaded. */
export function bannerPlaces(shown: number, pageSize: number, isComplete: boolean): number[] {
  const places = Array.from({ length: Math.ceil(shown / pageSize) - 1 }, (_, page) => (page + 1) * pageSize);
  return isComplete && shown ? [...places, shown] : places;
}

/** The banners that a list shows between its pages of rows, when its page is open to advertising. */
@Injectable()
export class SponsoredRows {
  readonly #files = inject(PublishedFiles);
  readonly #configuration = inject(ConfigurationService);
  readonly #collections = inject(Collections);
  readonly #dates = inject(DatesService);
  readonly #platform = inject(Platform);
  readonly #analytics = inject(Analytics);
  readonly #logger = inject(LoggerService);

  readonly #entries = signal<readonly SponsoredRowEntry[]>([]);
  readonly hasBanners = computed(() => this.#entries().length > 0);
  #isLoaded = false;

  /** Once for each list, when it first shows rows that banners can stand between. */
  async load(pageName: string, isGrid: boolean): Promise<void> {
    if (this.#isLoaded) return;
    this.#isLoaded = true;
    const position = isGrid ? bannerPositionsEnum.GRID : bannerPositionsEnum.LIST;
    try {
      const campaigns = await this.#campaignsOf(pageName, position);
      if (campaigns.length) this.#entries.set(await this.#currentBanners(campaigns, position));
      LocalStorageUtils.storeValue(storageKeysEnum.ADV_LENGTH, this.#entries().length);
    } catch (error) {
      this.#logger.setLoggerError('DatatableComponent', 'advertismentData', error);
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

  async #campaignsOf(pageName: string, position: string): Promise<number[]> {
    const enterprise = this.#enterprise();
    const modules = await this.#files.getDynamicJson<ModuleManagerListJson>(enterprise, 'module_manager', 'list');
    const pages = await this.#configuration.getAllPagesFromModuleManagerJSON(modules);
    const page = pages.find(({ module }) => module.page_name === pageName);
    if (!page?.page_configurations?.display_advertisements) return [];
    const configurations = await this.#files.getDynamicJsonByPath<SponsorCampaignConfiguration[]>(
      `${enterpriseFolder(enterprise)}sponsor_campaigns/`,
      'sponsor_campaign_configurations.json',
      true,
    );
    const placed = configurations.find(
      (configuration) => configuration.page.page_id === page.module.page_id,
    )?.positions;
    return placed?.find((place) => place.position === position)?.campaigns.map(({ campaign_id }) => campaign_id) ?? [];
  }

  async #currentBanners(campaignIds: readonly number[], position: string): Promise<SponsoredRowEntry[]> {
    const enterprise = this.#enterprise();
    const [{ rows }, published] = await Promise.all([
      this.#collections.of(sponsorCampaign).list([
        ['enterprise.enterprise_id', enterprise],
        ['advSearchString', JSON.stringify({ _id: campaignIds })],
      ]),
      this.#files.getDynamicJsonByPath<SponsorBanner[]>(
        `${enterpriseFolder(enterprise)}sponsor_banners/${this.#device()}/${position}/`,
        'sponsor_banners.json',
      ),
    ]);
    const banners = new Map(published.map((banner) => [banner._id, banner]));
    const { dateFormat } = this.#dates.getLoginUserTimeZoneDateFormat();
    const day = (date: string) => this.#dates.getDateObj(date, dateFormat);
    const today = day(new Date().toISOString());
    return rows
      .flatMap(({ banner_details }) => banner_details ?? [])
      .filter(({ start_date, end_date }) => day(start_date) <= today && today <= day(end_date))
      .flatMap(({ banner_id }) => {
        const banner = banners.get(typeof banner_id === 'object' ? banner_id._id : banner_id);
        return banner ? [entryOf(banner)] : [];
      });
  }

  #enterprise(): string {
    return stored(storageKeysEnum.SELECTED_ENTERPRISE) ?? '0';
  }
  #device(): string {
    if (this.#platform.is('phone')) return deviceTypesEnum.MOBILE;
    return this.#platform.is('tablet') ? deviceTypesEnum.TAB : deviceTypesEnum.WEB;
  }
}

const entryOf = ({
  _id,
  banner_name,
  banner_media_file_name,
  banner_media_file_path,
  banner_destination,
}: SponsorBanner): SponsoredRowEntry => ({
  banner_id: _id,
  banner_name,
  banner_media_file_name,
  banner_media_file_path,
  destination_url: banner_destination?.destination_url,
});
