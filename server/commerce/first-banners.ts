import { type SponsorBanner, sponsorBanner } from '../../domain/commerce/sponsor-banner.ts';
import { sponsorCampaign } from '../../domain/commerce/sponsor-campaign.ts';
import { sponsorCampaignConfiguration } from '../../domain/commerce/sponsor-campaign-configuration.ts';
import { moduleSettings } from '../../domain/admin/config/module-settings.ts';
import {
  bannerImageSizesLargeEnum,
  bannerImageSizesMediumEnum,
  bannerImageSizesSmallEnum,
  bannerPositionsEnum,
} from '../../domain/constants/banners.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import { keepFile } from '../engine/files/stored-files.ts';
import { seed } from '../engine/seeds/seed.ts';
import type { Work } from '../engine/work.ts';
import { DEMO_ENTERPRISES } from '../admin/tenants/demo-enterprises.ts';
import { type BannerStory, drawBanner } from './banner-drawing.ts';

const SPONSORS: readonly BannerStory[] = [
  { name: 'Tall Oak Sports', slogan: 'Shoes for the long run', colour: '#2f6b3f' },
  { name: 'Blue Kettle', slogan: 'Tea, cake and a quiet corner', colour: '#1d4e89' },
  { name: 'Wheel and Wind', slogan: 'Bicycles repaired while you wait', colour: '#9a4a0b' },
];
/** Lists that members read, as far as they are there. */
const PAGES: readonly PageKind[] = [
  'EVENTS',
  'PUBLIC_EVENTS',
  'GROUPS',
  'DIGITAL_ASEETS',
  'TOURNAMENTS',
  'DONATE_PROJECTS',
];
const SIZES = { MOBILE: bannerImageSizesSmallEnum, TAB: bannerImageSizesMediumEnum, WEB: bannerImageSizesLargeEnum };
const POSITIONS = [bannerPositionsEnum.LIST, bannerPositionsEnum.GRID] as const;

async function keepBanner(work: Work, enterpriseId: number, story: BannerStory, size: readonly [number, number]) {
  const drawing = Buffer.from(drawBanner(story, size));
  const { folder, file } = await keepFile(work, sponsorBanner, { public: true }, enterpriseId, drawing, 'svg');
  return { banner_media_file_path: folder, banner_media_file_name: file };
}

async function drawnFor(work: Work, enterpriseId: number, story: BannerStory): Promise<Partial<SponsorBanner>> {
  const device_banners = Object.entries(SIZES).map(async ([lookup_name, sizes]) => ({
    device_type: { lookup_name },
    positions: await Promise.all(
      POSITIONS.map(async (position) => ({
        position,
        ...(await keepBanner(work, enterpriseId, story, [
          sizes[`${position}_IMAGE_WIDTH`],
          sizes[`${position}_IMAGE_HEIGHT`],
        ])),
      })),
    ),
  }));
  return {
    ...(await keepBanner(work, enterpriseId, story, [1200, 150])),
    device_banners: await Promise.all(device_banners),
  };
}

export default seed('sponsor banners', 40, async ({ work, add, enterprise, lookup, daysFromNow }) => {
  const open = await work.records.find(moduleSettings, { path: 'module.page_name', is: PAGES });
  for (const { _id, page_configurations } of open)
    await work.records.update(moduleSettings, _id, {
      page_configurations: { ...page_configurations, display_advertisements: true },
    });
  for (const { id } of DEMO_ENTERPRISES) {
    const owner = { enterprise: enterprise(id), is_enabled: true };
    const [start_date, end_date] = [daysFromNow(-30, 0), daysFromNow(335, 0)];
    const banner_details = [];
    for (const story of SPONSORS) {
      const { _id, banner_name } = await add(sponsorBanner, {
        ...owner,
        ...(await drawnFor(work, id, story)),
        banner_name: story.name,
        banner_type: lookup('SPONSOR_BANNER_TYPES'),
        banner_display: { banner_alt_text: `${story.name}: ${story.slogan}` },
        banner_destination: { destination_url: 'https://sponsors.example.org/' },
      });
      banner_details.push({ banner_id: _id, banner_name, start_date, end_date, is_enabled: true });
    }
    const campaign = await add(sponsorCampaign, {
      ...owner,
      campaign_name: 'Friends of the house',
      campaign_type: lookup('CAMPAIGN_TYPES'),
      start_date,
      end_date,
      banner_details,
    });
    for (const { module } of open)
      await add(sponsorCampaignConfiguration, {
        ...owner,
        page: { page_id: module.page_id, page_name: module.page_name, page_display_name: module.page_display_name },
        positions: Object.keys(bannerPositionsEnum).map((position) => ({
          position,
          campaigns: [{ campaign_id: campaign._id }],
        })),
      });
  }
});
