import { bannerPositionsEnum } from '../constants/banners.ts';
import { flag, lines, number, object, reference, text } from '../records/fields.ts';
import { valuesAt } from '../records/paths.ts';
import { core } from '../records/record-core.ts';
import type { EnterpriseRef, LookupRef, TenantRecord } from '../records/references.ts';
import { bannerPosition } from './sponsor-banner.ts';

export const POSITIONS: readonly string[] = Object.keys(bannerPositionsEnum);

export interface PlacedCampaign {
  campaign_id: number;
  campaign_name?: string;
  enterprise_short_name?: string;
  campaign_type?: LookupRef;
  sponsor_name?: string;
  start_date?: string;
  end_date?: string;
}

export interface BannerPlace {
  /** A key of the banner positions. */
  position: string;
  campaigns: PlacedCampaign[];
}

/** The campaigns that run in the banner positions of a page. */
export interface SponsorCampaignConfiguration extends TenantRecord {
  page: { page_id: number; page_name: string; page_display_name?: string };
  positions: BannerPlace[];
  is_enabled: boolean;
  /** In replies only. */
  enterpriseObj?: { enterprise: EnterpriseRef };
}

export const sponsorCampaignConfiguration = core<SponsorCampaignConfiguration>({
  path: 'sponsorCampaignConfigurations',
  display: 'page.page_display_name',
  search: ['page.page_display_name', 'page.page_name'],
  // Placing campaigns goes by the rights on campaigns.
  page: 'SPONSOR_CAMPAIGNS',
  fields: {
    page: object({ required: true, fixed: 'kept' }),
    'page.page_id': number({ required: true }),
    'page.page_name': text({ required: true, max: 120 }),
    'page.page_display_name': text({ max: 200 }),
    positions: lines<BannerPlace>({
      unique: ['position'],
      fields: {
        position: bannerPosition,
        campaigns: lines<PlacedCampaign>({
          max: 100,
          unique: ['campaign_id'],
          fields: {
            campaign_id: reference('sponsorcampaigns', {
              flat: true,
              required: true,
              copy: {
                campaign_name: 'campaign_name',
                enterprise_short_name: 'enterprise.short_name',
                campaign_type: 'campaign_type',
                sponsor_name: 'sponsor.sponsor_name',
                start_date: 'start_date',
                end_date: 'end_date',
              },
            }),
          },
        }),
      },
    }),
    is_enabled: flag(true),
  },
  unique: [['page.page_id']],
  tiles: {
    TOTAL_CAMPAIGN_PAGES: {},
    TOTAL_CAMPAIGN_PAGES_ENABLED: { is_enabled: true },
    TOTAL_CAMPAIGN_PAGES_DISABLED: { is_enabled: false },
  },
});

/** Every position once, in the order of the enumeration. */
export const allPositions = (places: readonly BannerPlace[] = []): BannerPlace[] =>
  POSITIONS.map((position) => ({ position, campaigns: [], ...places.find((place) => place.position === position) }));

export const campaignIdsOf = (places: readonly BannerPlace[]): number[] => [
  ...new Set(places.flatMap(({ campaigns }) => campaigns.map(({ campaign_id }) => campaign_id))),
];

/** The positions with a campaign put last into one of them, or taken out of it. */
export const withCampaign = (places: readonly BannerPlace[], position: string, id: number, isOn: boolean) =>
  places.map((place): BannerPlace => {
    if (place.position !== position) return place;
    const others = place.campaigns.filter(({ campaign_id }) => campaign_id !== id);
    return { ...place, campaigns: isOn ? [...others, { campaign_id: id }] : others };
  });

export const holdsCampaign = (place: BannerPlace | undefined, id: number): boolean =>
  valuesAt(place, 'campaigns.campaign_id').some((campaign_id) => Number(campaign_id) === id);

/** The stored positions, with one campaign where it was sent and nowhere else. All others stay where they are. */
export const withPlacesOf = (id: number, stored: readonly BannerPlace[], sent: readonly BannerPlace[]) =>
  sent.reduce<readonly BannerPlace[]>((places, place) => {
    const isOn = holdsCampaign(place, id);
    const before = places.find(({ position }) => position === place.position);
    return holdsCampaign(before, id) === isOn ? places : withCampaign(places, place.position, id, isOn);
  }, allPositions(stored));
