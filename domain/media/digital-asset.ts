import { mediaTypesEnum } from '../constants/media-types.ts';
import type { RightsField } from '../constants/rights.ts';
import type { ActionRule } from '../records/action-rules.ts';
import { isMe } from '../records/actor.ts';
import { file, flag, image, lookup, object, text, number, datetime } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';
import type { AssetAccessEntry } from './asset-access.ts';
import { pricePeriods, type AssetPriceEntry } from './asset-price.ts';
import { tagSpecs, type AssetTag, type TagKey } from './asset-tags.ts';

export const ASSET_TYPES = ['VIDEO', 'AUDIO', 'IMAGE'] as const;
export type AssetType = (typeof ASSET_TYPES)[number];

const ACCESS_TYPES = { EVERYBODY: 'DIGITAL_ASSETS.FOR_EVERYBODY', ROLES: 'DIGITAL_ASSETS.FOR_ROLES' } as const;

/** A video, a recording or a picture of an enterprise's media library. */
export interface DigitalAsset extends TenantRecord {
  title: string;
  digital_asset_type: LookupRef;
  document_type?: LookupRef;
  digital_asset_details: {
    file_path?: string;
    file_name?: string;
    preview_file_path?: string;
    preview_file_name?: string;
    poster_path?: string;
    poster_name?: string;
    description?: string;
    /** In replies: folder and name of a video's poster, below the asset base. */
    thumbnail_file_name?: string;
    /** In replies: whether this person gets the whole asset instead of its preview. */
    is_paid?: boolean;
  };
  is_external_source?: boolean;
  asset_url?: string | null;
  access_type?: keyof typeof ACCESS_TYPES;
  access_roles?: LookupRef[];
  is_viewable?: boolean;
  is_downloadable?: boolean;
  /** The zone in which price periods are entered. */
  time_zone?: LookupRef & { NAME?: string; description?: string };
  download_price_details?: AssetPriceEntry[];
  view_price_details?: AssetPriceEntry[];
  related_type?: { [key in TagKey]?: AssetTag[] };
  is_published: boolean;
  publish_datetime?: string;
  /** Changed since it was published. `updatedAt` can't tell, since it moves with the counters. */
  edited?: boolean;
  is_archive?: boolean;
  count_likes?: number;
  count_views?: number;
  count_downloads?: number;
  count_previews?: number;
  count_shares?: number;
  count_comments?: number;
  isLiked?: boolean;
  file_thumbnail_path?: string;
  /** Only when the asset is read by its id; newest first. */
  accessHistory?: AssetAccessEntry[];
}

/** In bytes. */
export const LARGEST_ASSET = Number(mediaTypesEnum.VIDEOMAXSIZE) * 1024 * 1024;
export const LARGEST_ASSET_IMAGE = Number(mediaTypesEnum.IMAGEMAXSIZE) * 1024;

// Which kinds are taken depends on the asset's type, so the collection checks that itself.
const media = { anyKind: true, largest: LARGEST_ASSET };

/** Whoever makes media keeps their own. Once that right is gone, what they have made is the enterprise's alone. */
const kept = (right: RightsField): ActionRule<DigitalAsset> => ({
  who: ({ created_by }, actor) => actor.can(right) || (actor.can('CREATE') && isMe(created_by, actor)),
});

export const digitalAsset = core<DigitalAsset>({
  path: 'digitalassets',
  display: 'title',
  page: 'DIGITAL_ASEETS',
  actions: { EDIT: kept('EDIT'), DELETE: kept('DELETE'), publish: kept('PUBLISH') },
  json: 'digitalAssetsData',
  fields: {
    title: text({ required: true, max: 120 }),
    digital_asset_type: lookup('DIGITAL_ASSET_TYPES', { required: true, fixed: 'kept' }),
    digital_asset_details: object(),
    'digital_asset_details.file_path': file('digitalAssetFiles', 'digital_asset_details.file_name', media),
    'digital_asset_details.preview_file_path': file(
      'digitalAssetPreviewFiles',
      'digital_asset_details.preview_file_name',
      media,
    ),
    'digital_asset_details.poster_path': image('digitalAssetPoster', 'digital_asset_details.poster_name', {
      largest: LARGEST_ASSET_IMAGE,
    }),
    'digital_asset_details.description': text({ max: 2000 }),
    is_external_source: flag(),
    asset_url: text({
      format: 'url',
      max: 400,
      required: ({ is_external_source }: Partial<DigitalAsset>) => !!is_external_source,
    }),
    access_type: text({ options: ACCESS_TYPES }),
    access_roles: lookup('USER_ROLES', {
      many: true,
      required: ({ access_type }: Partial<DigitalAsset>) => access_type === 'ROLES',
    }),
    is_viewable: flag(true),
    is_downloadable: flag(),
    time_zone: lookup('TIME_ZONES'),
    download_price_details: pricePeriods,
    view_price_details: pricePeriods,
    related_type: object(),
    ...tagSpecs,
    is_published: flag(),
    is_archive: flag(),
    count_likes: number({ owned: true }),
    count_views: number({ owned: true }),
    count_downloads: number({ owned: true }),
    count_previews: number({ owned: true }),
    count_shares: number({ owned: true }),
    count_comments: number({ owned: true }),
    document_type: object({ owned: true }),
    publish_datetime: datetime({ owned: true }),
    edited: flag(false, { owned: true }),
    file_thumbnail_path: text({ owned: true }),
  },
  indexed: [
    'title',
    'digital_asset_type.lookup_name',
    'is_published',
    'access_type',
    'related_type.athlete.id',
    'related_type.team.id',
    'related_type.tournament_event.id',
    'related_type.sport.id',
  ],
  tabs: { PUBLISHED: { is_published: true }, UN_PUBLISHED: { is_published: false } },
});
