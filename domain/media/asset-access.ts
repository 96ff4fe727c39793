import { datetime, flag, number, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { PersonRef, TenantRecord } from '../records/references.ts';
import { digitalAsset } from './digital-asset.ts';

export type AssetAction = 'LIKE' | 'UNLIKE' | 'SHARE' | 'DOWNLOAD' | 'PREVIEW' | 'VIEW';

/** One thing that somebody did with an asset. The asset's counters are sums of these. */
export interface AssetAccess extends TenantRecord {
  digital_asset_id: number;
  action: AssetAction;
  accessed_at: string;
  /** A like that has not been taken back. */
  is_liked?: boolean;
}

export interface AssetAccessEntry extends Pick<AssetAccess, 'action' | 'accessed_at'> {
  createdUser?: PersonRef;
}

const is = (wanted: AssetAction) => (access: AssetAccess) => access.action === wanted;

export const assetAccess = core<AssetAccess>({
  path: 'digitalassetaccesses',
  display: 'action',
  fields: { digital_asset_id: number(), action: text(), accessed_at: datetime(), is_liked: flag() },
  indexed: ['digital_asset_id', 'is_liked', 'accessed_at'],
  counters: [
    {
      on: digitalAsset,
      by: 'digital_asset_id',
      count: {
        count_likes: ({ is_liked }) => is_liked,
        count_views: is('VIEW'),
        count_downloads: is('DOWNLOAD'),
        count_previews: is('PREVIEW'),
        count_shares: is('SHARE'),
      },
    },
  ],
});
