import { sponsorCampaign } from '../../domain/commerce/sponsor-campaign.ts';
import { badRequest } from '../engine/http/refusal.ts';
import { collection } from '../engine/records/collection.ts';
import type { Work } from '../engine/work.ts';

/** Everybody sees the banners, but not what a sponsor pays for them. */
const hiddenFields = async ({ caller, server }: Work) =>
  (await server.rights.can(caller, 'SPONSOR_CAMPAIGNS', 'VIEW')) ? [] : (['pricing_details'] as const);

export default collection(sponsorCampaign, {
  beforeWrite(draft, _work, before) {
    const { start_date = before?.start_date, end_date = before?.end_date } = draft;
    if (start_date && end_date && end_date < start_date) throw badRequest('The campaign ends before it starts');
  },
  hidden: hiddenFields,
  async present(campaigns, work) {
    for (const field of await hiddenFields(work)) for (const campaign of campaigns) delete campaign[field];
  },
});
