import { expect, test } from 'vitest';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import type { SponsorBannerTransaction } from '../../../domain/commerce/sponsor-banner-transaction.ts';
import type { SponsorBanner } from '../../../domain/commerce/sponsor-banner.ts';
import type { SponsorCampaignConfiguration } from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { bannerIdOf, type SponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import type { Sponsor, SponsorBill, SponsorContract } from '../../../domain/commerce/sponsor.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, member, other] = [
  await server.signIn('ridge.admin'),
  await server.signIn('ridge.member'),
  await server.signIn('harbour.admin'),
];
const first = async <T>(path: string, who = admin) => (await who.list<T>(`${path}&type=list`)).rows[0]!;
const file = async <T>(path: string) =>
  (await server.visitor.ask('GET', `/assets/enterprises/1/${path}.json`)).body as T[];
const bannersOn = (place: string) => file<SponsorBanner>(`sponsor_banners/${place}/sponsor_banners`);
const { _id: friendsId } = await first<SponsorCampaign>('sponsorcampaigns?search=Friends');
const friends = await admin.get<SponsorCampaign>(`sponsorcampaigns/${friendsId}`);
const PNG = Uint8Array.from(
  atob('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='),
  (byte) => byte.charCodeAt(0),
);

test('a banner is published for its devices, with its own picture where a position has none', async () => {
  const { sponsor, banner_type, device_types } = await first<SponsorBanner>('sponsorbanners?search=shoes');
  const sent = { banner_name: 'Phones only', sponsor, banner_type, device_types: device_types!.slice(0, 1) };
  const create = (position: string, ...parts: string[]) =>
    admin.ask(
      'POST',
      'sponsorbanners',
      admin.form(
        [
          'SponsorBannersData',
          { ...sent, count_clicks_total: 9, device_images: [{ device_type: 'MOBILE', position }] },
        ],
        ...parts.map((part) => [part, '0', PNG] as const),
      ),
    );
  expect([(await create('TOP')).status, (await create('../TOP', 'image')).status]).toEqual([400, 400]);
  const made = (await create('TOP', 'image', 'deviceImages')).body as SponsorBanner;
  expect(made.count_clicks_total).toBe(0);

  const pictureOn = async (place: string) =>
    (await bannersOn(place)).find(({ _id }) => _id === made._id)?.banner_media_file_name;
  expect([await pictureOn('MOBILE/TOP'), await pictureOn('MOBILE/LIST'), await pictureOn('WEB/TOP')]).toEqual([
    made.device_images![0]!.banner_media_file_name,
    made.banner_media_file_name,
    undefined,
  ]);
  await admin.put(`sponsorbanners/${made._id}`, { is_enabled: false });
  expect(await pictureOn('MOBILE/TOP')).toBeUndefined();
});

test('a campaign goes back as it was read, and holds each of its sponsor’s banners once', async () => {
  const path = `sponsorcampaigns/${friendsId}`;
  const [shoes, kit] = friends.banner_details;
  expect(shoes!.banner_id).toMatchObject({ banner_name: 'Tall Oak shoes' });
  expect((await admin.put<SponsorCampaign>(path, friends)).banner_details).toMatchObject(friends.banner_details);
  const foreign = await first<SponsorBanner>('sponsorbanners?search=Kettle', other);
  for (const banner_details of [
    [shoes, { ...kit, banner_id: bannerIdOf(shoes!) }],
    [shoes, { ...kit, default: true }],
    [{ ...kit, end_date: '2001-01-01' }],
    [{ ...kit, banner_id: foreign._id }],
  ])
    expect((await admin.ask('PUT', path, { banner_details })).status).toBeOneOf([400, 409]);
});

test('neither members nor the published files learn what a sponsor pays', async () => {
  expect(friends.pricing_details!.rate).toBe(3000);
  for (const seen of [
    await member.get(`sponsorcampaigns/${friendsId}`),
    await file('sponsor_campaigns/sponsor_campaigns'),
  ])
    expect(JSON.stringify(seen)).not.toMatch(/pricing_details|count_clicks/);
});

test('placing a campaign marks it and is published; a disabled one can stay in place', async () => {
  const planned = await first<SponsorCampaign>('sponsorcampaigns?tab=FUTURE');
  expect(planned.sponsor_campaign_configured).toBe(false);
  const { _id, page } = await first<SponsorCampaignConfiguration>('sponsorCampaignConfigurations?search=Events');
  const place = (campaign_id: number, position = 'LEFT') =>
    admin.ask('PUT', `sponsorCampaignConfigurations/${_id}`, {
      positions: [{ position, campaigns: [{ campaign_id }] }],
    });
  const foreign = await first<SponsorCampaign>('sponsorcampaigns?tab=FUTURE', other);
  expect([(await place(foreign._id)).status, (await place(planned._id, 'MIDDLE')).status]).toEqual([400, 400]);
  await admin.put(`sponsorcampaigns/${planned._id}`, { is_enabled: false });
  expect((await place(planned._id)).body).toMatchObject({ page });

  const published = await file<SponsorCampaignConfiguration>('sponsor_campaigns/sponsor_campaign_configurations');
  expect(published.find((one) => one._id === _id)!.positions.filter(({ campaigns }) => campaigns.length)).toEqual([
    { position: 'LEFT', campaigns: [{ campaign_id: planned._id }] },
  ]);
  expect((await first<SponsorCampaign>('sponsorcampaigns?tab=FUTURE')).sponsor_campaign_configured).toBe(true);
});

test('saving one campaign’s places keeps what others have done to the page meanwhile', async () => {
  const { rows } = await admin.list<SponsorCampaign>('sponsorcampaigns?type=list');
  const [mine, theirs] = rows.map(({ _id }) => _id) as [number, number];
  const read = await first<SponsorCampaignConfiguration>('sponsorCampaignConfigurations?search=Groups');
  const path = `sponsorCampaignConfigurations/${read._id}`;
  const empty = read.positions.map(({ position }) => ({ position, campaigns: [] }));
  await admin.put(path, { positions: empty, campaignId: '' });

  /** Everybody sends the page as it was when they opened it, with their own campaign in these positions. */
  const save = (campaignId: number, places: readonly string[], is_enabled = true) =>
    admin.ask('PUT', path, {
      campaignId,
      is_enabled,
      positions: empty.map(({ position }) => ({
        position,
        campaigns: places.includes(position) ? [{ campaign_id: campaignId }] : [],
      })),
    });
  const placed = async () => {
    const { positions, is_enabled } = await admin.get<SponsorCampaignConfiguration>(path);
    const full = positions.filter(({ campaigns }) => campaigns.length);
    return [is_enabled, ...full.map((one) => [one.position, ...one.campaigns.map(({ campaign_id }) => campaign_id)])];
  };
  await save(theirs, ['TOP', 'LEFT']);
  await save(mine, ['TOP']);
  expect(await placed()).toEqual([true, ['TOP', theirs, mine], ['LEFT', theirs]]);
  await admin.put(path, { is_enabled: false });
  await save(mine, []);
  expect(await placed()).toEqual([false, ['TOP', theirs], ['LEFT', theirs]]);
  await save(mine, ['LEFT']);
  expect(await placed()).toEqual([true, ['TOP', theirs], ['LEFT', theirs, mine]]);
  expect((await save(mine, ['TOP'])).status).toBe(200);
  expect((await admin.ask('PUT', path, { campaignId: mine, positions: [{ position: 'MIDDLE' }] })).status).toBe(400);
});

test('who may only edit campaigns can still place one on a new page', async () => {
  const help = await server.signIn('tech.help');
  const { enterprise, positions } = await first<SponsorCampaignConfiguration>('sponsorCampaignConfigurations?');
  const page = { page_id: 999_999, page_name: 'NEWS', page_display_name: 'News' };
  const place = (who: typeof admin) =>
    who.ask('POST', 'sponsorCampaignConfigurations', { enterprise, page, positions });
  expect([(await place(member)).status, (await place(other)).status]).toEqual([403, 403]);
  expect(await place(help)).toMatchObject({ status: 200, body: { page } });
});

test('the banners of a sponsor who has left are shown no more', async () => {
  const path = `sponsors/${friends.sponsor._id}`;
  const { status } = await admin.get<Sponsor>(path);
  const [gone] = (await admin.list<Sponsor>('sponsors?type=list&limit=50')).rows.filter(
    (one) => one.status.lookup_name === 'INACTIVE',
  );
  const isShown = async () => [
    (await file<SponsorCampaign>('sponsor_campaigns/sponsor_campaigns')).some(({ _id }) => _id === friendsId),
    (await bannersOn('MOBILE/LIST')).some(({ _id }) => _id === bannerIdOf(friends.banner_details[0]!)),
  ];
  expect(await isShown()).toEqual([true, true]);
  await admin.ask('PATCH', path, { status: gone!.status, reason_inactivate: gone!.reason_inactivate });
  expect(await isShown()).toEqual([false, false]);
  await admin.ask('PATCH', path, { status });
  expect(await isShown()).toEqual([true, true]);
});

test('views and clicks are logged under the session’s name and counted, while the settings say so', async () => {
  const [shoes, kit] = friends.banner_details.map(bannerIdOf);
  const report = (lookup_name: string, banner_id?: number, who = member) =>
    who.ask('POST', 'bannerlog', {
      campaign: { campaign_id: friendsId },
      banner: { banner_id },
      user_profile: { f_name: 'Somebody else' },
      action: { action_type: { lookup_name } },
    });
  await report('Impressions', undefined, server.visitor);
  await report('Clicks', kit);
  expect([(await report('Clicks', 1)).status, (await report('conversion', shoes)).status]).toEqual([400, 400]);
  const option = await first<ConfigOption>('configoptions?configoption_name=sponsorSettings');
  await admin.put(`configoptions/${option._id}`, {
    configoption_json: { ...option.configoption_json, Log_a_click_every_time_a_viewer_clicks_on_a_banner: false },
  });
  expect((await report('Clicks', kit)).body).toEqual({ logged: false });

  expect((await admin.get<SponsorCampaign>(`sponsorcampaigns/${friendsId}`)).banner_details).toMatchObject([
    { count_impressions_total: 1, updatedAt: friends.banner_details[0]!.updatedAt },
    { count_impressions_total: 1, count_clicks_total: 1 },
  ]);
  const { rows } = await admin.list<SponsorBannerTransaction>('sponsorbannertransactions?type=list');
  expect(rows.map(({ user_profile }) => user_profile?.f_name)).toEqual([rows[0]!.created_by!.f_name, undefined]);
});

// At any hour the day in one of these two zones is another than in UTC.
test.each([
  ['SST', -660],
  ['LINT', 840],
])('the view of a one-day campaign counts on the viewer’s day in the zone %s', async (name, offset) => {
  const codes = await admin.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
  const default_timezone = codes['TIME_ZONES']!.find(({ lookup_name }) => lookup_name === name)!;
  const [day, path] = [dayIn(new Date(), offset), `sponsorcampaigns/${friendsId}`];
  const { updated_by } = await admin.put<SponsorCampaign>(path, { start_date: day, end_date: day });
  await admin.put(`userprofiles/${updated_by!._id}`, { preferences: { default_timezone } });
  const views = async () => (await admin.get<SponsorCampaign>(path)).banner_details[0]!.count_impressions_total!;
  const before = await views();
  await admin.post('bannerlog', {
    campaign: { campaign_id: friendsId },
    action: { action_type: { lookup_name: 'Impressions' } },
  });
  expect(await views()).toBe(before + 1);
});

test('a new contract is billed at once, and one that is switched on not for the time it was off', async () => {
  const like = await first<SponsorContract>('sponsorcontracts?search=Banners');
  const past = { ...like, start_date: '2020-01-01', end_date: '2020-02-29' };
  const billsOf = async ({ contract_number }: SponsorContract) =>
    (
      await admin.list<SponsorBill>(
        `sponsorbillsandpayments?type=list&sponsor_id=${like.sponsor_id}&search=${contract_number}`,
      )
    ).totalCount;
  expect((await admin.ask('POST', 'sponsorcontracts/', { ...past, amount_per_period: 0 })).status).toBe(400);
  expect(await billsOf(await admin.post('sponsorcontracts/', past))).toBe(2);
  const paused = await admin.post<SponsorContract>('sponsorcontracts/', { ...past, is_enabled: false });
  await admin.put(`sponsorcontracts/${paused._id}`, { is_enabled: true });
  expect(await billsOf(paused)).toBe(0);
});

test('sponsors and banners are chosen by administrators who have a page for it', async () => {
  const office = await server.signIn('ridge.office');
  const offered = async () => [
    (await office.get<object[]>('sponsors?type=drop')).length > 0,
    (await office.get<object[]>('sponsorbanners?type=drop')).length > 0,
  ];
  await setRights(admin, 'ADMIN', { SPONSORS: false, SPONSOR_CONTRACTS: false, SPONSOR_BILLS_AND_PAYMENTS: false });
  expect(await offered()).toEqual([true, true]);
  const restore = await setRights(admin, 'ADMIN', { SPONSOR_BANNERS: false, SPONSOR_CAMPAIGNS: false });
  expect(await offered()).toEqual([false, false]);
  await restore();
});
