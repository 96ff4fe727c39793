import { sponsorCampaign } from '../../domain/commerce/sponsor-campaign.ts';
import { badRequest } from '../engine/http/refusal.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(sponsorCampaign, {
  beforeWrite(draft, _work, before) {
    const { start_date = before?.start_date, end_date = before?.end_date } = draft;
    if (start_date && end_date && end_date < start_date) throw badRequest('The campaign ends before it starts');
  },
  // Everybody sees the banners, but not what a sponsor pays for them.
  access: { read: 'guests' },
  async hidden({ caller, server }, campaign) {
    // A list may be of any enterprise that the caller belongs to.
    for (const id of campaign ? [campaign.enterprise.enterprise_id] : caller.enterprises)
      if (!(await server.rights.can(caller, 'SPONSOR_CAMPAIGNS', 'VIEW', id))) return ['pricing_details'];
    return [];
  },
});
