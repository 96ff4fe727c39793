import { bannerPositionsEnum } from '../constants/banners.ts';
import { digits, flag, image, lines, lookup, text, number, object } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';
import { type DeliveryRule, deliveryRules } from './delivery-rule.ts';
import { type SponsorRef, sponsorReference } from './sponsor.ts';

export interface BannerPicture {
  readonly banner_media_file_path: string;
  readonly banner_media_file_name: string;
}

/** The picture that a banner has for one position on one kind of device. */
export interface DeviceImage extends Partial<BannerPicture> {
  readonly _id?: number;
  readonly device_type: string;
  readonly position: string;
}

export const BANNER_TOTALS = ['count_impressions_total', 'count_clicks_total', 'count_conversions_total'] as const;
export type BannerTotals = Partial<Record<(typeof BANNER_TOTALS)[number], number>>;

/** A picture that a sponsor shows in the app, and where a tap on it leads. */
export interface SponsorBanner extends TenantRecord, BannerPicture, BannerTotals {
  banner_name: string;
  sponsor: SponsorRef;
  banner_type: LookupRef;
  banner_display?: {
    banner_alt_text?: string;
    banner_status_text?: string;
    banner_text_below_image?: string;
    banner_width?: string;
    banner_height?: string;
  };
  banner_destination?: { destination_url?: string; destination_target?: string };
  device_types?: LookupRef[];
  device_images?: DeviceImage[];
  delivery_rules?: DeliveryRule[];
  description?: string;
  banner_weight?: number;
  is_default?: boolean;
  is_enabled: boolean;
}

/** What everybody may know of a banner. */
export type ShownBanner = BannerPicture &
  Pick<SponsorBanner, '_id' | 'banner_name' | 'banner_display' | 'banner_destination'>;

export const shownBanner = (banner: ShownBanner, picture: BannerPicture = banner): ShownBanner => ({
  _id: banner._id,
  banner_name: banner.banner_name,
  banner_media_file_path: picture.banner_media_file_path,
  banner_media_file_name: picture.banner_media_file_name,
  banner_display: banner.banner_display,
  banner_destination: banner.banner_destination,
});

const TARGETS = { _blank: 'SPONSOR_BANNERS.NEW_WINDOW', _self: 'SPONSOR_BANNERS.SAME_WINDOW' };

const POSITIONS = Object.fromEntries(
  Object.keys(bannerPositionsEnum).map((name) => [name, `BANNER_POSITIONS.${name}`]),
);
export const bannerPosition = text({ required: true, options: POSITIONS });

const isExternal = ({ banner_type }: Partial<SponsorBanner>) => banner_type?.lookup_name === 'LINK_AN_EXTERNAL_BANNER';

export const sponsorBanner = core<SponsorBanner>({
  path: 'sponsorbanners',
  json: 'SponsorBannersData',
  display: 'banner_name',
  search: ['banner_name', 'sponsor.sponsor_name'],
  page: 'SPONSOR_BANNERS',
  fields: {
    banner_name: text({ required: true, fixed: true, max: 80 }),
    sponsor: sponsorReference,
    banner_type: lookup('SPONSOR_BANNER_TYPES', { required: true }),
    banner_display: object(),
    'banner_display.banner_alt_text': text({ max: 200 }),
    'banner_display.banner_status_text': text({ max: 200 }),
    'banner_display.banner_text_below_image': text({ max: 200 }),
    'banner_display.banner_width': digits({ max: 4, required: isExternal }),
    'banner_display.banner_height': digits({ max: 4, required: isExternal }),
    banner_destination: object(),
    'banner_destination.destination_url': text({ max: 400 }),
    'banner_destination.destination_target': text({ options: TARGETS }),
    banner_media_file_path: image('image', 'banner_media_file_name', { public: true, required: true }),
    device_types: lookup('BANNER_DEVICE_TYPES', { many: true, required: true, fixed: true }),
    device_images: lines<DeviceImage>({
      max: 24,
      unique: ['device_type', 'position'],
      fields: {
        device_type: text({ required: true, max: 40 }),
        position: bannerPosition,
        banner_media_file_path: image('deviceImages', 'banner_media_file_name', { public: true }),
      },
    }),
    delivery_rules: deliveryRules,
    description: text({ max: 2000 }),
    is_default: flag(true),
    is_enabled: flag(true),
    count_impressions_total: number({ owned: true }),
    count_clicks_total: number({ owned: true }),
    count_conversions_total: number({ owned: true }),
    banner_weight: number({ owned: true }),
  },
  indexed: ['sponsor._id'],
});
