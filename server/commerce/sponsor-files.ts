import { type DeviceBanner, sponsorBanner, type SponsorBanner } from '../../domain/commerce/sponsor-banner.ts';
import { sponsorCampaignConfiguration } from '../../domain/commerce/sponsor-campaign-configuration.ts';
import { bannerPositionsEnum } from '../../domain/constants/banners.ts';
import { deviceTypesEnum } from '../../domain/constants/vocabulary.ts';
import { publication } from '../engine/publisher/publication.ts';

type Device = DeviceBanner['device_type']['lookup_name'];

/** A banner without a picture for a device and a position shows its own there. */
function bannerFor(banner: SponsorBanner, device: Device, position: string) {
  const { _id, banner_name, banner_media_file_path, banner_media_file_name, banner_destination } = banner;
  const own = banner.device_banners
    ?.find(({ device_type }) => device_type.lookup_name === device)
    ?.positions.find((place) => place.position === position && place.banner_media_file_name);
  return {
    _id,
    banner_name,
    banner_media_file_path: own?.banner_media_file_path ?? banner_media_file_path,
    banner_media_file_name: own?.banner_media_file_name ?? banner_media_file_name,
    banner_destination,
  };
}

/** Which campaigns run where, and the banners for each kind of device and each position. */
export default publication('sponsors', {
  from: ['sponsorbanners', 'sponsorCampaignConfigurations'],
  async files(work, enterpriseId) {
    const enabled = {
      all: [{ path: 'enterprise.enterprise_id', is: enterpriseId }, { not: { path: 'is_enabled', is: false } }],
    };
    const configurations = await work.records.find(sponsorCampaignConfiguration, enabled);
    const banners = await work.records.find(sponsorBanner, enabled);
    const places = Object.keys(deviceTypesEnum).flatMap((device) =>
      Object.keys(bannerPositionsEnum).map((position) => [device, position] as const),
    );
    return {
      'sponsor_campaigns/sponsor_campaign_configurations.json': configurations.map(({ _id, page, positions }) => ({
        _id,
        page,
        positions,
      })),
      ...Object.fromEntries(
        places.map(([device, position]) => [
          `sponsor_banners/${device}/${position}/sponsor_banners.json`,
          banners.length ? banners.map((banner) => bannerFor(banner, device, position)) : undefined,
        ]),
      ),
    };
  },
});
