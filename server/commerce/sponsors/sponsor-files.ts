import {
  type BannerPicture,
  shownBanner,
  sponsorBanner,
  type SponsorBanner,
} from '../../../domain/commerce/sponsor-banner.ts';
import { POSITIONS, sponsorCampaignConfiguration } from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { bannerIdOf, type SponsorCampaign, sponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import { sponsor } from '../../../domain/commerce/sponsor.ts';
import { deviceTypesEnum } from '../../../domain/constants/vocabulary.ts';
import { publication } from '../../engine/publisher/publication.ts';

const isFor = ({ device_types }: SponsorBanner, device: string) =>
  !device_types?.length || device_types.some(({ lookup_name }) => lookup_name === device);

/** A banner without a picture for a device and a position shows its own there. */
function bannerAt(banner: SponsorBanner, device: string, position: string) {
  const own = (banner.device_images || []).find(
    (image) => image.device_type === device && image.position === position && image.banner_media_file_name,
  );
  return shownBanner(banner, own as BannerPicture | undefined);
}

/** Without prices, rules and people: the file is public. */
function shownCampaign(campaign: SponsorCampaign, banners: readonly SponsorBanner[]) {
  const { _id, enterprise, campaign_name, campaign_type, sponsor, start_date, end_date } = campaign;
  const banner_details = (campaign.banner_details || []).flatMap((slot) => {
    const banner = slot.is_enabled && banners.find((one) => one._id === bannerIdOf(slot));
    return banner ? [{ banner_id: shownBanner(banner), start_date: slot.start_date, end_date: slot.end_date }] : [];
  });
  return { _id, enterprise, campaign_name, campaign_type, sponsor, start_date, end_date, banner_details };
}

/** The campaigns, where they run, and the banners for each kind of device and each position. */
export default publication('sponsor_files', {
  from: ['sponsors', 'sponsorbanners', 'sponsorcampaigns', 'sponsorCampaignConfigurations'],
  async files(work, enterpriseId) {
    const enabled = {
      all: [{ path: 'enterprise.enterprise_id', is: enterpriseId }, { not: { path: 'is_enabled', is: false } }],
    };
    const configurations = await work.records.find(sponsorCampaignConfiguration, enabled);
    const left = await work.records.find(sponsor, { path: 'status.lookup_name', is: 'INACTIVE' });
    const running = { all: [enabled, { not: { path: 'sponsor._id', is: left.map(({ _id }) => _id) } }] };
    const campaigns = await work.records.find(sponsorCampaign, running);
    const banners = await work.records.find(sponsorBanner, running);
    const places = Object.keys(deviceTypesEnum).flatMap((device) =>
      POSITIONS.map((position) => [device, position] as const),
    );
    return {
      'sponsor_campaigns/sponsor_campaign_configurations.json': configurations.map(({ _id, page, positions }) => ({
        _id,
        page,
        positions: positions.map(({ position, campaigns: placed }) => ({
          position,
          campaigns: placed.map(({ campaign_id }) => ({ campaign_id })),
        })),
      })),
      'sponsor_campaigns/sponsor_campaigns.json': campaigns.map((campaign) => shownCampaign(campaign, banners)),
      ...Object.fromEntries(
        places.map(([device, position]) => [
          `sponsor_banners/${device}/${position}/sponsor_banners.json`,
          // Most enterprises have none. The boards show a list's, and ask for them whatever the campaigns say.
          banners.length || position === 'LIST'
            ? banners.filter((banner) => isFor(banner, device)).map((banner) => bannerAt(banner, device, position))
            : undefined,
        ]),
      ),
    };
  },
});
