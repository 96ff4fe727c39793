import { flag, image, list, number, object, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

export interface BannerPicture {
  readonly banner_media_file_path: string;
  readonly banner_media_file_name: string;
}
/** The pictures that a banner has for one kind of device. */
export interface DeviceBanner {
  readonly device_type: Pick<LookupRef, 'lookup_name'> & Partial<LookupRef>;
  readonly positions: readonly ({ readonly position: string } & Partial<BannerPicture>)[];
}

/** A picture that a sponsor shows in the app, and where a tap on it leads. */
export interface SponsorBanner extends TenantRecord, BannerPicture {
  banner_name: string;
  sponsor?: { _id?: number; sponsor_name: string };
  banner_type?: LookupRef;
  banner_display?: {
    banner_alt_text?: string;
    banner_status_text?: string;
    banner_text_below_image?: string;
    banner_width?: string;
    banner_height?: string;
  };
  banner_destination?: { destination_url?: string; destination_target?: string };
  device_banners?: DeviceBanner[];
  delivery_rules?: object[];
  description?: string;
  banner_weight?: number;
  is_enabled: boolean;
}

export const sponsorBanner = core<SponsorBanner>({
  path: 'sponsorbanners',
  display: 'banner_name',
  search: ['banner_name', 'sponsor.sponsor_name'],
  page: 'SPONSOR_BANNERS',
  fields: {
    banner_name: text({ required: true, max: 80 }),
    sponsor: object(),
    banner_type: object(),
    banner_display: object(),
    banner_destination: object(),
    banner_media_file_path: image('image', 'banner_media_file_name', { public: true }),
    device_banners: list(),
    delivery_rules: list(),
    description: text(),
    banner_weight: number(),
    is_enabled: flag(true),
  },
});
