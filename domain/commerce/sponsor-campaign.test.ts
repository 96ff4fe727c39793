import { expect, test } from 'vitest';
import { faultsIn } from '../records/rules.ts';
import { type CampaignBanner, type SponsorCampaign, sponsorCampaign } from './sponsor-campaign.ts';

const banner = (_id: number, from: string, to: string): Partial<CampaignBanner> => ({
  _id,
  start_date: `2031-${from}T00:00:00.000Z`,
  end_date: `2031-${to}T00:00:00.000Z`,
});
const campaign = (from: string, to: string, ...banner_details: Partial<CampaignBanner>[]) =>
  ({ ...banner(0, from, to), banner_details }) as SponsorCampaign;
const stored = campaign('03-01', '03-31', banner(1, '03-01', '03-31'), banner(2, '03-10', '03-20'));

test.each([
  ['shortened', campaign('03-05', '03-15', ...stored.banner_details), undefined],
  ['with a new banner on its first and last day', campaign('03-05', '03-15', banner(3, '03-05', '03-15')), undefined],
  [
    'with a new banner before it',
    campaign('03-05', '03-15', banner(3, '03-04', '03-10')),
    'banner_details.0.start_date',
  ],
  [
    'with a banner that is now to last longer than it',
    campaign('03-01', '03-31', stored.banner_details[0]!, banner(2, '03-10', '04-01')),
    'banner_details.1.end_date',
  ],
  ['that ends before it starts', campaign('03-05', '03-04'), 'end_date'],
])('a campaign %s', (_, changed, field) => {
  expect(faultsIn(sponsorCampaign, changed, new Date(), stored)[0]?.field).toBe(field);
});
