import { flag, list, object } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { TenantRecord } from '../records/references.ts';

export interface BannerPlace {
  /** A key of the banner positions. */
  position: string;
  campaigns: { campaign_id: number }[];
}

/** The campaigns that run in the banner positions of a page. */
export interface SponsorCampaignConfiguration extends TenantRecord {
  page: { page_id: number; page_name: string; page_display_name?: string };
  positions: BannerPlace[];
  is_enabled: boolean;
}

export const sponsorCampaignConfiguration = core<SponsorCampaignConfiguration>({
  path: 'sponsorCampaignConfigurations',
  display: 'page.page_name',
  page: 'SPONSOR_CAMPAIGN_CONFIGURATIONS',
  fields: { page: object({ required: true }), positions: list(), is_enabled: flag(true) },
  unique: [['page.page_id']],
});
