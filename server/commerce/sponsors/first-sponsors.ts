import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import { completedRule } from '../../../domain/commerce/delivery-rule.ts';
import { type SponsorBanner, sponsorBanner } from '../../../domain/commerce/sponsor-banner.ts';
import { POSITIONS, sponsorCampaignConfiguration } from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { sponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import { type Sponsor, sponsor, sponsorBill, sponsorContract } from '../../../domain/commerce/sponsor.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { deviceTypesEnum } from '../../../domain/constants/vocabulary.ts';
import { sampleBills, type SampleContract, sampleContract } from '../../admin/tenants/billing/sample-billing.ts';
import { addressOf, DEMO_ENTERPRISES, preferencesOf } from '../../admin/tenants/demo-enterprises.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed, type SeedWork } from '../../engine/seeds/seed.ts';
import { type BannerStory, drawBanner } from './banner-drawing.ts';

interface SampleSponsor {
  readonly name: string;
  readonly short: string;
  readonly about: string;
  readonly type: readonly [type: string, subType: string];
  readonly street: string;
  readonly contact: readonly [first: string, last: string, phone: string];
  readonly colour: string;
  readonly banners: readonly (readonly [name: string, slogan: string])[];
  /** With the first and the last day, counted from today. */
  readonly campaigns: readonly (readonly [name: string, from: number, to: number])[];
  readonly hasLeft?: true;
  readonly contract: Omit<SampleContract, 'currency'>;
}

const SPONSORS: readonly SampleSponsor[] = [
  {
    name: 'Blue Kettle',
    short: 'Kettle',
    about: 'The café across the road, which caters for our events.',
    type: ['CO_SPONSOR', 'SILVER'],
    street: '12 Market Street',
    contact: ['Nora', 'Lindqvist', '5550142'],
    colour: '#1d4e89',
    banners: [['Blue Kettle', 'Tea, cake and a quiet corner']],
    campaigns: [
      ['A quiet corner', -30, 335],
      ['New terrace opening', 40, 100],
    ],
    contract: {
      name: 'Banners in the app',
      about: 'One banner between the rows of our lists.',
      type: 'SUBSCRIPTION',
      terms: 'MONTHLY',
      amount: 250,
      days: [-75, 335],
      lastBill: 'DUE',
    },
  },
  {
    name: 'Wheel and Wind',
    short: 'Wheel',
    about: 'A bicycle workshop that sponsored last season.',
    type: ['SUPPLIER', 'BRONZE'],
    street: '4 Mill Lane',
    contact: ['Tomas', 'Okafor', '5550167'],
    colour: '#9a4a0b',
    banners: [['Wheel and Wind', 'Bicycles repaired while you wait']],
    campaigns: [['Ride to work', -220, -40]],
    hasLeft: true,
    contract: {
      name: 'Season partnership',
      about: 'Banners for one season.',
      type: 'FIXED_PRICE',
      terms: 'QUARTERLY',
      amount: 400,
      days: [-220, -45],
      isOff: true,
    },
  },
  {
    name: 'Tall Oak Sports',
    short: 'Tall Oak',
    about: 'Our main sponsor, who also supplies the team kit.',
    type: ['MAIN_SPONSOR', 'GOLD'],
    street: '88 Station Road',
    contact: ['Priya', 'Menon', '5550119'],
    colour: '#2f6b3f',
    banners: [
      ['Tall Oak shoes', 'Shoes for the long run'],
      ['Tall Oak team kit', 'Team kit, printed in a week'],
    ],
    campaigns: [['Friends of the house', -30, 335]],
    contract: {
      name: 'Main sponsorship',
      about: 'Banners on all open pages and on the welcome slides.',
      type: 'RETAINER',
      terms: 'QUARTERLY',
      amount: 3000,
      days: [-200, 530],
      lastBill: 'PARTLY_PAID',
    },
  },
];

/** Lists that members read, as far as they are there, with the positions that they fill in place of those between rows. */
const PAGES: { readonly [page in PageKind]?: readonly string[] } = {
  POST: [],
  EVENTS: [],
  PUBLIC_EVENTS: [],
  GROUP: ['BOTTOM'],
  DIGITAL_ASEETS: [],
  TOURNAMENTS: ['TOP'],
  DONATE_PROJECTS: [],
  WEB_DASHBOARD: ['LIST'],
};
const DEVICES = Object.keys(deviceTypesEnum);
/** The other places show the banner's own, wide picture. */
const DEVICE_SIZES = [
  ['MOBILE', 'LIST', 350, 50],
  ...DEVICES.map((device) => [device, 'GRID', 250, 250] as const),
] as const;

async function pictures({ work }: SeedWork, enterpriseId: number, story: BannerStory): Promise<Partial<SponsorBanner>> {
  const keep = async (width: number, height: number) => {
    const drawing = Buffer.from(drawBanner(story, [width, height]));
    const { folder, file } = await keepFile(work, sponsorBanner, { public: true }, enterpriseId, drawing, 'svg');
    return { banner_media_file_path: folder, banner_media_file_name: file };
  };
  const device_images = DEVICE_SIZES.map(async ([device_type, position, width, height], place) => ({
    _id: place + 1,
    device_type,
    position,
    ...(await keep(width, height)),
  }));
  return { ...(await keep(1200, 150)), device_images: await Promise.all(device_images) };
}

/** Adds a sponsor's banners and campaigns, and gives the campaigns that run today. */
async function addCampaigns(
  sample: SampleSponsor,
  { _id, sponsor_name, enterprise, preferences }: Sponsor,
  seeding: SeedWork,
) {
  const { add, lookup, daysFromNow } = seeding;
  const common = { enterprise, sponsor: { _id, sponsor_name }, is_enabled: true };
  const rule = completedRule({
    _id: 1,
    delivery_rule_variable: lookup('BANNER_RULE_VARIABLES', 'CLIENT_LANGUAGE'),
    language_options: lookup('LANGUAGE_OPTIONS'),
    languages: [{ language_id: 1 }],
    limit_banner_views_total: 40,
    limit_banner_views_per_session: 5,
    reset_hour_counters_after: 24,
    reset_min_counters_after: 0,
    reset_sec_counters_after: 0,
  });
  const banners: SponsorBanner[] = [];
  for (const [banner_name, slogan] of sample.banners)
    banners.push(
      await add(sponsorBanner, {
        ...common,
        ...(await pictures(seeding, enterprise.enterprise_id, { ...sample, slogan })),
        banner_name,
        banner_type: lookup('SPONSOR_BANNER_TYPES'),
        description: slogan,
        device_types: DEVICES.map((device) => lookup('BANNER_DEVICE_TYPES', device)),
        banner_display: { banner_alt_text: `${sample.name}: ${slogan}`, banner_width: '1200', banner_height: '150' },
        banner_destination: { destination_url: 'https://sponsors.example.org/', destination_target: '_blank' },
        banner_weight: 1,
        is_default: !banners.length,
      }),
    );
  const running = [];
  for (const [campaign_name, from, to] of sample.campaigns) {
    const [start_date, end_date] = [from, to].map((days) => `${daysFromNow(days).slice(0, 10)}T00:00:00.000Z`) as [
      string,
      string,
    ];
    const [period, campaign_type] = [{ start_date, end_date }, lookup('CAMPAIGN_TYPES')];
    const campaign = await add(sponsorCampaign, {
      ...common,
      ...period,
      campaign_name,
      campaign_type,
      pricing_details: {
        rate: sample.contract.amount,
        currency: preferences?.default_currency,
        pricing_model: lookup('SPONSOR_PRICING_MODELS', 'FIXED_PRICE'),
        unlimited_impressions: true,
        unlimited_clicks: true,
        unlimited_conversions: true,
      },
      campaign_priority: { campaign_weight: 1, priority_level: lookup('BANNER_PRIORITY_LEVELS', 'MEDIUM') },
      banner_details: banners.map((banner, place) => ({
        ...period,
        _id: place + 1,
        banner_id: banner._id,
        banner_name: banner.banner_name,
        sponsor_id: _id,
        banner_weight: 1,
        is_enabled: true,
        default: !place,
        delivery_rules: place ? [] : [rule],
      })),
    });
    const names = { campaign_name, campaign_type, sponsor_name, enterprise_short_name: enterprise.short_name };
    if (from <= 0 && to >= 0) running.push({ _id: campaign._id, campaign_id: campaign._id, ...names, ...period });
  }
  return running;
}

export default seed('sponsor banners', 40, async (seeding) => {
  const { work, add, addAll, lookup } = seeding;
  const open = await work.records.find(moduleSettings, { path: 'module.page_name', is: Object.keys(PAGES) });
  for (const { _id, page_configurations } of open)
    await work.records.update(moduleSettings, _id, {
      page_configurations: { ...page_configurations, display_advertisements: true },
    });
  for (const home of DEMO_ENTERPRISES) {
    const enterprise = seeding.enterprise(home.id);
    const { primary: _, email: __, phone: ___, phone_country_code, ...town } = await addressOf(home, seeding);
    const preferences = preferencesOf(home, lookup);
    const campaigns: Awaited<ReturnType<typeof addCampaigns>> = [];
    for (const [place, sample] of SPONSORS.entries()) {
      const [fname, lname, phone] = sample.contact;
      const email = `${fname}@${sample.short.replace(' ', '')}.example.org`.toLowerCase();
      const contact = {
        contact_type: lookup('CONTACT_TYPES', 'PRIMARY'),
        fname,
        lname,
        email,
        phone_country_code,
        phone,
      };
      const added = await add(sponsor, {
        enterprise,
        sponsor_name: sample.name,
        sponsor_short_name: sample.short,
        description: sample.about,
        sponsor_type: lookup('SPONSOR_TYPES', sample.type[0]),
        sponsor_sub_type: lookup('SPONSOR_SUBTYPES', sample.type[1]),
        status: lookup('SPONSOR_STATUSES', sample.hasLeft ? 'INACTIVE' : 'ACTIVE'),
        ...(sample.hasLeft && { reason_inactivate: lookup('REASONS_ENTERPRISE_INACTIVATE', 'CONTRACT_ENDED') }),
        address: { ...town, address_label: 'Shop', address_line1: sample.street },
        contact_details: [{ _id: 1, ...contact, primary: true, is_enabled: true }],
        preferences,
      });
      campaigns.push(...(await addCampaigns(sample, added, seeding)));

      const party = { enterprise, sponsor_id: added._id, sponsor_name: sample.name };
      const terms = { ...sample.contract, currency: preferences.default_currency!.lookup_name };
      await add(sponsorContract, { ...sampleContract(terms, seeding), ...party });
      await addAll(
        sponsorBill,
        sampleBills(terms, `INV-${301 + place}`, seeding).map((bill) => ({ ...bill, ...party })),
      );
    }
    for (const { module } of open) {
      const strips = PAGES[module.page_name as PageKind]!;
      // A short list with both would show one banner twice in a row.
      const filled = strips.length ? strips : ['LIST', 'GRID'];
      await add(sponsorCampaignConfiguration, {
        enterprise,
        is_enabled: true,
        page: { page_id: module.page_id, page_name: module.page_name, page_display_name: module.page_display_name },
        positions: POSITIONS.map((position, place) => ({
          _id: place + 1,
          position,
          campaigns: filled.includes(position) ? campaigns : [],
        })),
      });
    }
  }
});
