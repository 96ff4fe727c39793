/*
 * Reads campaigns and banners for the enterprise selected in the session, from published JSON
 * files and from the server, and posts log entries about banners. To fill a position,
 * `isOpenToAdvertising` comes first, then `campaignsAt` gives the ids that `bannersOf` needs. The
 * class keeps no results of its own, and a failed read reaches the caller.
 */
import { inject, Injectable } from '@angular/core';
import {
  type AdBannerEntry,
  type AdPlacement,
  currentBanners,
  placedCampaigns,
} from '../../../domain/commerce/banner-choice.ts';
import { BANNER_LOG_PATH, type BannerLogging } from '../../../domain/commerce/banner-logging.ts';
import type { SponsorBannerTransaction } from '../../../domain/commerce/sponsor-banner-transaction.ts';
import type { ShownBanner } from '../../../domain/commerce/sponsor-banner.ts';
import type { SponsorCampaignConfiguration } from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { type SponsorCampaign, sponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import { deviceTypesEnum } from '../../../domain/constants/vocabulary.ts';
import { ConfigurationService, type ModuleManagerListJson } from '../../core/configuration/configuration-service.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { Platform } from '../../core/platform/platform.ts';
import { ApiError } from '../../core/rest/api-error.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { session } from '../../core/session/session.ts';

export type BannerTransaction = Pick<SponsorBannerTransaction, 'campaign' | 'banner' | 'action'>;

/**
 * A function, so that a call made after a switch of enterprise uses the new one.
 */
const enterprise = () => session.selectedEnterpriseId;

/** What the selected enterprise has placed on its pages, and the log of what people saw of it. */
@Injectable({ providedIn: 'root' })
export class SponsorBannerService {
  readonly #files = inject(PublishedFiles);
  readonly #configuration = inject(ConfigurationService);
  readonly #collections = inject(Collections);
  readonly #platform = inject(Platform);
  readonly #rest = inject(AuthService);

  async isOpenToAdvertising(pageName: string): Promise<boolean> {
    const modules = await this.#files.getDynamicJson<ModuleManagerListJson>(enterprise(), 'module_manager', 'list');
    const pages = await this.#configuration.getAllPagesFromModuleManagerJSON(modules);
    // A page that isn't in the list, or has no configurations, counts as closed to advertising.
    return !!pages.find(({ module }) => module.page_name === pageName)?.page_configurations?.display_advertisements;
  }

  /**
   * Undefined and an empty list are not the same to `SponsorAdBannerComponent`: it asks for no
   * banners in either case, but notes 'false' in local storage only for the empty list.
   */
  async campaignsAt(placement: AdPlacement): Promise<number[] | undefined> {
    const configurations = await this.#read<SponsorCampaignConfiguration>(
      'sponsor_campaigns',
      'sponsor_campaign_configurations',
      true,
    );
    return placedCampaigns(configurations, placement);
  }

  async getSponsorCampaignsBanners(campaignIds: readonly number[]): Promise<SponsorCampaign[]> {
    // For the ids 7 and 3 the search text is {"_id":[7,3]}.
    const { rows } = await this.#collections.of(sponsorCampaign).list([
      ['enterprise.enterprise_id', enterprise()],
      ['advSearchString', JSON.stringify({ _id: campaignIds })],
    ]);
    // Puts the rows in the order of the ids asked for: with [7, 3], rows that arrive as 3, 7
    // become 7, 3. An id without a row is simply left out.
    return rows.toSorted((a, b) => campaignIds.indexOf(a._id) - campaignIds.indexOf(b._id));
  }

  /** The campaigns' banners of that day for this device; nothing when none of the campaigns is there. */
  async bannersOf(
    campaignIds: readonly number[],
    position: string,
    today: string,
  ): Promise<AdBannerEntry[] | undefined> {
    // Neither read needs the other's result, so they run side by side. If one fails, the whole
    // call fails.
    const [campaigns, published] = await Promise.all([
      this.getSponsorCampaignsBanners(campaignIds),
      this.publishedBanners(position),
    ]);
    return campaigns.length ? currentBanners(campaigns, published, today) : undefined;
  }

  /** All that a position has for this device, whatever its campaigns say. */
  publishedBanners(position: string): Promise<ShownBanner[]> {
    // For 'TOP' this is sponsor_banners.json in the folder sponsor_banners, then the device, then
    // TOP. The position is thus part of a path and must be spelled as the folder is.
    return this.#read(`sponsor_banners/${this.#device()}/${position}`, 'sponsor_banners');
  }

  /** With their banners in the place of the ids. Visitors can read them too. */
  publishedCampaigns(): Promise<SponsorCampaign[]> {
    return this.#read('sponsor_campaigns', 'sponsor_campaigns', true);
  }

  /** The server applies the sponsor settings, since only it knows the viewer's address. */
  logging(): Promise<BannerLogging> {
    return this.#rest.read(`${BANNER_LOG_PATH}?enterprise_id=${enterprise()}`, { signedIn: false });
  }

  /** The request outlasts the page that sends it. */
  async createBannerTrxData(transaction: BannerTransaction): Promise<void> {
    // Without a token the spread below adds nothing, so the header is left out, not sent empty.
    const token = session.token;
    const { ok, status } = await fetch(this.#rest.apiEndPoint + BANNER_LOG_PATH, {
      method: 'POST',
      headers: { 'content-type': 'application/json', ...(token && { token }) },
      body: JSON.stringify(transaction),
      keepalive: true,
    });
    // `fetch` also resolves for error statuses, so they are turned into an error here. When the
    // network fails, it rejects with its own error, which is no `ApiError`.
    if (!ok) throw new ApiError({ status });
  }

  /**
   * `T` is one entry of the list in the file. `folder` comes without a closing slash and `name`
   * without its extension, as both are added here.
   */
  #read<T>(folder: string, name: string, fromBucket = false): Promise<T[]> {
    return this.#files.getDynamicJsonByPath<T[]>(
      `${enterpriseFolder(enterprise())}${folder}/`,
      `${name}.json`,
      fromBucket,
    );
  }

  /**
   * The phone is asked for first, so a device that counted as both would get the phone's banners.
   * What is neither phone nor tablet gets those for the web.
   */
  #device(): string {
    if (this.#platform.is('phone')) return deviceTypesEnum.MOBILE;
    return this.#platform.is('tablet') ? deviceTypesEnum.TAB : deviceTypesEnum.WEB;
  }
}
