import { assetTypeOf, segmentOf } from '../../../domain/media/asset-rules.ts';
import type { AssetType, DigitalAsset } from '../../../domain/media/digital-asset.ts';

const AREA = '/digitalassets';
const below = (asset: DigitalAsset) => `${AREA}/${asset._id}/${segmentOf(assetTypeOf(asset))}`;

export const assetPaths = {
  all: `${AREA}/digitalassetviewall`,
  list: (type?: AssetType) => `${AREA}/digitalassets/${segmentOf(type)}/list`,
  create: (enterpriseId: number, type?: AssetType) =>
    `${AREA}/digitalassets/${enterpriseId}/create${type ? `?assettype=${type}` : ''}`,
  edit: (asset: DigitalAsset) => `${below(asset)}/digitalassets-edit`,
  /** "true" opens the box for a new comment. */
  page: (asset: DigitalAsset, opening?: 'play' | 'preview' | 'true') =>
    `${below(asset)}/digitalasset-view${opening ? `/${opening}` : ''}`,
  mobileView: ({ _id }: DigitalAsset) => `${AREA}/digitalassets/${_id}/view`,
};
