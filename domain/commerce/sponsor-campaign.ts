import { datetime, flag, list, lookup, object, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';
import type { SponsorBanner } from './sponsor-banner.ts';

/** A banner's time within a campaign. */
export interface CampaignBanner {
  /** The banner's id; reads of one campaign may give the banner itself. */
  banner_id: number | SponsorBanner;
  banner_name: string;
  start_date: string;
  end_date: string;
  banner_weight?: number;
  is_enabled: boolean;
  default?: boolean;
  delivery_rules?: object[];
}

/** A sponsor's banners for a period. */
export interface SponsorCampaign extends TenantRecord {
  campaign_name: string;
  campaign_type?: LookupRef;
  sponsor?: { _id?: number; sponsor_name: string };
  start_date: string;
  end_date: string;
  pricing_details?: object;
  campaign_priority?: object;
  banner_details: CampaignBanner[];
  is_enabled: boolean;
}

export const sponsorCampaign = core<SponsorCampaign>({
  path: 'sponsorcampaigns',
  display: 'campaign_name',
  search: ['campaign_name', 'sponsor.sponsor_name'],
  page: 'SPONSOR_CAMPAIGNS',
  fields: {
    campaign_name: text({ required: true, max: 80 }),
    campaign_type: lookup('CAMPAIGN_TYPES'),
    sponsor: object(),
    start_date: datetime({ required: true }),
    end_date: datetime({ required: true }),
    pricing_details: object(),
    campaign_priority: object(),
    banner_details: list(),
    is_enabled: flag(true),
  },
});
