import { completedRule } from '../../../domain/commerce/delivery-rule.ts';
import { BANNER_TOTALS, shownBanner, sponsorBanner } from '../../../domain/commerce/sponsor-banner.ts';
import {
  campaignIdsOf,
  sponsorCampaignConfiguration,
} from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { bannerIdOf, type SponsorCampaign, sponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';

const manages = ({ caller, server }: Work, enterpriseId: number) =>
  server.rights.can(caller, 'SPONSOR_CAMPAIGNS', 'VIEW', enterpriseId);

/** Puts each banner in the place of its id, with its statistics for those who manage campaigns. */
async function expandBanners(campaign: SponsorCampaign, work: Work): Promise<void> {
  const slots = campaign.banner_details || [];
  const banners = await work.records.find(sponsorBanner, { path: '_id', is: slots.map(bannerIdOf) });
  const statistics = (await manages(work, campaign.enterprise.enterprise_id))
    ? ([...BANNER_TOTALS, 'updated_by', 'updatedAt'] as const)
    : [];
  campaign.banner_details = slots.map((slot) => {
    const banner = banners.find(({ _id }) => _id === slot.banner_id);
    if (!banner) return slot;
    return {
      ...slot,
      ...Object.fromEntries(statistics.map((name) => [name, banner[name]])),
      banner_id: shownBanner(banner),
    };
  });
}

export default collection(sponsorCampaign, {
  // Everybody sees the banners, but not what a sponsor has agreed to.
  access: { read: 'guests' },
  hidden: async ({ work, listedIn }) =>
    (await manages(work, listedIn)) ? [] : ['pricing_details', 'campaign_priority'],
  follows: [sponsorCampaignConfiguration, sponsorBanner],
  pick: {
    fields: ['campaign_id', 'campaign_name', 'campaign_type', 'sponsor', 'enterprise', 'start_date', 'end_date'],
  },
  // A campaign may come back as it was read.
  adapt({ body }) {
    const slots = body['banner_details'];
    if (!Array.isArray(slots)) return body;
    const plain = (slot: unknown) =>
      isObject(slot) && isObject(slot['banner_id']) ? { ...slot, banner_id: slot['banner_id']['_id'] } : slot;
    return { ...body, banner_details: slots.map(plain) };
  },
  beforeWrite({ draft }) {
    for (const slot of draft.banner_details || []) slot.delivery_rules = (slot.delivery_rules || []).map(completedRule);
  },
  async present({ records: campaigns, work, request }) {
    const configurations = await work.records.find(sponsorCampaignConfiguration, {
      path: 'enterprise.enterprise_id',
      is: [...new Set(campaigns.map(({ enterprise }) => enterprise.enterprise_id))],
    });
    const placed = campaignIdsOf(configurations.flatMap(({ positions }) => positions));
    for (const campaign of campaigns) {
      campaign.campaign_id = campaign._id;
      campaign.campaign_display_name = campaign.campaign_name;
      campaign.sponsor_campaign_configured = placed.includes(campaign._id);
      if (!request) await expandBanners(campaign, work);
    }
  },
});
