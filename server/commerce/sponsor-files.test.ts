import { expect, test } from 'vitest';
import type { SponsorBanner } from '../../domain/commerce/sponsor-banner.ts';
import type { SponsorBannerTransaction } from '../../domain/commerce/sponsor-banner-transaction.ts';
import type { SponsorCampaign } from '../../domain/commerce/sponsor-campaign.ts';
import type { SponsorCampaignConfiguration } from '../../domain/commerce/sponsor-campaign-configuration.ts';
import { startTestServer } from '../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const member = await server.signIn('ridge.member');
const file = async <T>(path: string) =>
  (await server.visitor.ask('GET', `/assets/enterprises/1/${path}.json`)) as { status: number; body: T };
const bannersOn = async (device: string, position: string) =>
  (await file<SponsorBanner[]>(`sponsor_banners/${device}/${position}/sponsor_banners`)).body;

test('what is placed on a page leads to pictures for each device, and follows the banners', async () => {
  const { body: places } = await file<SponsorCampaignConfiguration[]>(
    'sponsor_campaigns/sponsor_campaign_configurations',
  );
  const placed = places[0]!.positions.find(({ position }) => position === 'LIST')!.campaigns[0]!;
  const search = encodeURIComponent(JSON.stringify({ _id: [placed.campaign_id] }));
  const { rows } = await member.list<SponsorCampaign>(
    `sponsorcampaigns?type=list&enterprise.enterprise_id=1&advSearchString=${search}`,
  );
  const [phone, wide] = [await bannersOn('MOBILE', 'LIST'), await bannersOn('WEB', 'GRID')];
  expect(rows.flatMap(({ banner_details }) => banner_details.map(({ banner_id }) => banner_id)).sort()).toEqual(
    phone.map(({ _id }) => _id).sort(),
  );
  expect(phone[0]!.banner_media_file_name).not.toBe(wide[0]!.banner_media_file_name);
  const picture = await server.visitor.ask(
    'GET',
    `/${phone[0]!.banner_media_file_path}/${phone[0]!.banner_media_file_name}`,
  );
  expect([picture.status, String(picture.headers.get('content-type'))]).toEqual([200, 'image/svg+xml']);

  await admin.put(`sponsorbanners/${phone[0]!._id}`, { is_enabled: false });
  expect((await bannersOn('MOBILE', 'LIST')).map(({ _id }) => _id)).toEqual(phone.slice(1).map(({ _id }) => _id));
});

test('members see the banners, not the prices, and are counted as themselves', async () => {
  const { rows } = await admin.list<SponsorCampaign>('sponsorcampaigns?type=list');
  await admin.put(`sponsorcampaigns/${rows[0]!._id}`, { pricing_details: { rate: 500 } });
  expect(await admin.get<SponsorCampaign>(`sponsorcampaigns/${rows[0]!._id}`)).toMatchObject({
    pricing_details: { rate: 500 },
  });
  expect(await member.get<SponsorCampaign>(`sponsorcampaigns/${rows[0]!._id}`)).not.toHaveProperty('pricing_details');
  expect((await member.ask('PUT', `sponsorcampaigns/${rows[0]!._id}`, { campaign_name: 'Mine' })).status).toBe(403);

  const seen = {
    campaign: { campaign_id: rows[0]!._id },
    banner: {},
    user_profile: { user_profile_id: 1 },
    action: { action_type: { lookup_name: 'Clicks' } },
  };
  const logged = await member.post<SponsorBannerTransaction>('sponsorbannertransactions', seen);
  expect(logged.user_profile!.user_profile_id).toBe(logged.created_by!.user_profile_id);
  expect((await member.ask('GET', 'sponsorbannertransactions?type=list')).status).toBe(403);
  expect((await member.ask('PUT', `sponsorbannertransactions/${logged._id}`, { banner: {} })).status).toBe(403);
});
