import type { SponsorBanner, ShownBanner } from './sponsor-banner.ts';
import type { SponsorCampaignConfiguration } from './sponsor-campaign-configuration.ts';
import { bannerIdOf, type CampaignBanner } from './sponsor-campaign.ts';

/** A banner as a page shows it. */
export interface AdBannerEntry {
  banner_id?: number;
  banner_name?: string;
  banner_media_file_name?: string;
  banner_media_file_path?: string;
  destination_url?: string;
  destination_target?: string;
  banner_display?: SponsorBanner['banner_display'];
}

export interface AdPlacement {
  readonly page: string;
  readonly position: string;
}

interface Period {
  readonly start_date?: string;
  readonly end_date?: string;
}
type Slot = Period & Pick<CampaignBanner, 'banner_id'> & { readonly is_enabled?: boolean };
export interface RunningCampaign extends Period {
  readonly is_enabled?: boolean;
  readonly banner_details?: readonly Slot[];
}

const dayOf = (date: string) => date.slice(0, 10);

/** By calendar day, both ends included. */
const isCurrent = ({ is_enabled, start_date, end_date }: Period & { readonly is_enabled?: boolean }, today: string) =>
  is_enabled !== false &&
  (!start_date || dayOf(start_date) <= dayOf(today)) &&
  (!end_date || dayOf(today) <= dayOf(end_date));

/** What a campaign shows today: a banner runs on days that are both its own and its campaign's. */
export const runningBanners = <Campaign extends RunningCampaign>(
  campaign: Campaign,
  today: string,
): NonNullable<Campaign['banner_details']>[number][] =>
  isCurrent(campaign, today) ? (campaign.banner_details ?? []).filter((slot) => isCurrent(slot, today)) : [];

/** The campaigns in a position of a page; nothing when the page or the position has no configuration. */
export const placedCampaigns = (
  configurations: readonly Pick<SponsorCampaignConfiguration, 'page' | 'positions'>[],
  { page, position }: AdPlacement,
): number[] | undefined =>
  configurations
    .find((one) => one.page.page_name === page)
    ?.positions.find((place) => place.position === position)
    ?.campaigns.map(({ campaign_id }) => campaign_id);

export const entryOf = (banner: ShownBanner): AdBannerEntry => ({
  banner_id: banner._id,
  banner_name: banner.banner_name,
  banner_media_file_name: banner.banner_media_file_name,
  banner_media_file_path: banner.banner_media_file_path,
  banner_display: banner.banner_display,
  ...banner.banner_destination,
});

/**
 * One entry for each slot that runs today, in the campaigns' order. Weights and delivery rules play no part. A banner
 * that is not published for the device gives an empty entry.
 */
export function currentBanners(
  campaigns: readonly RunningCampaign[],
  published: readonly ShownBanner[],
  today: string,
): AdBannerEntry[] {
  const banners = new Map(published.map((banner) => [banner._id, entryOf(banner)]));
  return campaigns
    .flatMap((campaign) => runningBanners(campaign, today))
    .map((slot) => banners.get(bannerIdOf(slot)) ?? {});
}

/** Each banner once, where it stands last. */
export const eachOnce = (entries: readonly AdBannerEntry[]): AdBannerEntry[] =>
  entries.filter((entry, place) => entries.findLastIndex(({ banner_id }) => banner_id === entry.banner_id) === place);

const OTHER_SCHEME = /^(?!https?:)[a-z][a-z\d+.-]*:(?!\d+(\/|$))/i;

/** Where a tap on a banner leads. Sponsors' addresses often lack the scheme; any but the web's leads nowhere. */
export function bannerAddress(destination: string | undefined): string | undefined {
  const url = destination?.trim();
  if (!url || OTHER_SCHEME.test(url)) return undefined;
  const address = /https?:\/\//i.test(url) ? url : `http://${url}`;
  // Browsers skip tabs and line breaks in a scheme, so the parser has the last word.
  const base = 'http://localhost';
  return URL.canParse(address, base) && /^https?:$/.test(new URL(address, base).protocol) ? address : undefined;
}
