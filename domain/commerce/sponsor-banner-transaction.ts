import { object } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** One showing of a banner, or a tap on it. */
export interface SponsorBannerTransaction extends TenantRecord {
  campaign: { campaign_id: number; campaign_name: string };
  banner: { banner_id?: number; banner_name?: string };
  page?: Partial<LookupRef>;
  user_profile?: { user_profile_id?: number; f_name?: string; l_name?: string };
  action: { action_type: Partial<LookupRef> };
}

export const sponsorBannerTransaction = core<SponsorBannerTransaction>({
  path: 'sponsorbannertransactions',
  display: 'banner.banner_name',
  page: 'SPONSOR_BANNERS',
  fields: { campaign: object(), banner: object(), page: object(), user_profile: object(), action: object() },
});
