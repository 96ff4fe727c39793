/*
 * Logs what callers do with media assets and reads likes and access histories back from that log.
 * An action goes through recording, which checks it, ends an earlier like where needed, adds an
 * entry and returns the asset. Likes and histories share the ofAssets condition, with byCaller
 * added where only the caller's entries count. The collection accepts no direct writes, and the
 * entries go when their asset is removed.
 */
import { assetAccess, type AssetAccessEntry, type AssetAction } from '../../domain/media/asset-access.ts';
import { isDownloadable, isOwnAsset } from '../../domain/media/asset-rules.ts';
import { digitalAsset, type DigitalAsset } from '../../domain/media/digital-asset.ts';
import { badRequest, notAllowed } from '../engine/http/refusal.ts';
import { collection, type ActionRequest } from '../engine/records/collection.ts';
import type { Condition } from '../engine/records/conditions.ts';
import { supplement } from '../engine/records/supplement.ts';
import { oversees } from '../engine/records/where-caller.ts';
import { isGuest } from '../engine/session/caller.ts';
import type { Work } from '../engine/work.ts';

/** The rights by which administrators see what isn't published, and who has opened what. */
export const MANAGING = ['DIGITAL_ASEETS', 'EDIT', 'PUBLISH'] as const;

/** The counters go on beyond this. */
const LONGEST_HISTORY = 1000;

/**
 * The insert in recording passes no created_by, so this relies on the record store to fill it in.
 */
const byCaller = ({ caller }: Work): Condition => ({ path: 'created_by._id', is: caller.profileId });
/**
 * Two assets of enterprise 1 give the enterprise list [1] and both asset ids; an entry must match
 * both lists.
 */
const ofAssets = (assets: readonly DigitalAsset[]): Condition => ({
  all: [
    { path: 'enterprise.enterprise_id', is: [...new Set(assets.map(({ enterprise }) => enterprise.enterprise_id))] },
    { path: 'digital_asset_id', is: assets.map(({ _id }) => _id) },
  ],
});

/** The caller's likes of these assets. */
export const likesOf = async (assets: readonly DigitalAsset[], work: Work) =>
  assets.length
    ? work.records.find(assetAccess, { all: [ofAssets(assets), byCaller(work), { path: 'is_liked', is: true }] })
    : [];

/** Records an action and answers with the asset. The asset is locked, so two likes at once count as one. */
export const recording =
  (action: AssetAction) =>
  async ({ work, record: asset }: ActionRequest<DigitalAsset>) => {
    if (!asset) throw badRequest('Which asset?');
    if (action === 'DOWNLOAD' && !isDownloadable(asset)) throw notAllowed('This asset is not for downloading');
    if (action === 'LIKE' && isOwnAsset(asset, work.caller.profileId)) throw notAllowed('Nobody likes their own asset');
    if (action === 'LIKE' || action === 'UNLIKE') {
      const [like] = await likesOf([asset], work);
      // Liking what is already liked, or unliking what isn't, returns here and leaves no entry.
      if (!!like === (action === 'LIKE')) return asset;
      // Only an unlike gets here with a like in hand. The old entry stays in the history but no
      // longer counts as a like.
      if (like) await work.records.update(assetAccess, like._id, { is_liked: false });
    }
    // An unlike is logged as an entry of its own, with is_liked false.
    await work.records.insert(assetAccess, {
      enterprise: asset.enterprise,
      digital_asset_id: asset._id,
      action,
      accessed_at: work.now.toISOString(),
      is_liked: action === 'LIKE',
    });
    // Reads the asset again, because the one in hand was loaded before the insert.
    return work.records.get(digitalAsset, asset._id);
  };

/** Administrators who edit media see everybody's accesses, others their own. Guests share a profile, so none are theirs. */
async function historyOf(asset: DigitalAsset, work: Work): Promise<AssetAccessEntry[]> {
  if (isGuest(work.caller)) return [];
  // The rights are checked for the asset's enterprise, which needn't be the caller's own.
  const seesAll = await oversees(work, asset.enterprise.enterprise_id, ...MANAGING);
  // The empty list adds no condition, so a manager's search covers everybody.
  const whose = seesAll ? [] : [byCaller(work)];
  const latest = { sort: 'accessed_at$-1', limit: LONGEST_HISTORY };
  const accesses = await work.records.find(assetAccess, { all: [ofAssets([asset]), ...whose] }, latest);
  return accesses.map(({ action, accessed_at, created_by }) => ({ action, accessed_at, createdUser: created_by }));
}

export default [
  collection(assetAccess, {
    access: { write: 'nobody' },
    // Called for removals from other collections too, so the path must be compared before the
    // record is treated as an asset.
    async otherRemoved({ record, core: { path }, work }) {
      if (path === digitalAsset.path)
        await work.records.removeAll(assetAccess, ofAssets([record as unknown as DigitalAsset]));
    },
  }),
  supplement(digitalAsset, async (asset, work) => ({ accessHistory: await historyOf(asset, work) })),
];
