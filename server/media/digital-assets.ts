import { flag } from '../../domain/records/fields.ts';
import { priceAt } from '../../domain/media/asset-price.ts';
import { isOwnAsset } from '../../domain/media/asset-rules.ts';
import { filterTypeOf, TAG_KEYS, tagKinds, type TagKey } from '../../domain/media/asset-tags.ts';
import { digitalAsset, type DigitalAsset } from '../../domain/media/digital-asset.ts';
import { Refusal, given } from '../engine/http/refusal.ts';
import { collection, action } from '../engine/records/collection.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { Present, Visible } from '../engine/records/hooks.ts';
import { pickRecords } from '../engine/records/read-records.ts';
import { oversees, whereCallerCan, whereCallerOversees } from '../engine/records/where-caller.ts';
import { isPlatform, membershipIn } from '../engine/session/caller.ts';
import type { Work } from '../engine/work.ts';
import { likesOf, MANAGING, recording } from './asset-accesses.ts';
import { completeAsset, publication } from './asset-writes.ts';

const COUNTERS = [
  'count_likes',
  'count_views',
  'count_downloads',
  'count_previews',
  'count_shares',
  'count_comments',
] as const;

/** Who makes media sees their own, and administrators who edit media all; others what is published for their role. */
async function visible({ work }: Visible): Promise<Condition | undefined> {
  const { caller } = work;
  if (isPlatform(caller)) return undefined;
  const inEach = [...caller.enterprises].map((id): Condition => {
    const there = { path: 'enterprise.enterprise_id', is: id };
    const forRole = { path: 'access_roles.lookup_name', is: membershipIn(caller, id).role };
    const isOpen = { not: { path: 'access_type', is: 'ROLES' } };
    return { all: [there, { path: 'is_published', is: true }, { any: [isOpen, forRole] }] };
  });
  const managed = await whereCallerOversees(work, ...MANAGING);
  const own = {
    all: [{ path: 'created_by._id', is: caller.profileId }, await whereCallerCan(work, 'DIGITAL_ASEETS', 'CREATE')],
  };
  return { any: [...inEach, managed, own] };
}

async function present({ records: assets, work }: Present<DigitalAsset>): Promise<void> {
  const { caller, now } = work;
  const liked = new Set((await likesOf(assets, work)).map((like) => like.digital_asset_id));
  for (const asset of assets) {
    const details = (asset.digital_asset_details = { ...asset.digital_asset_details });
    const isOverseen = await oversees(work, asset.enterprise.enterprise_id, ...MANAGING);
    const manages = isOwnAsset(asset, caller.profileId) || isOverseen;
    const isClosed = !manages && asset.is_viewable === false;
    details.is_paid = manages || (!isClosed && !priceAt(asset.view_price_details, now));
    // A file's name can't be guessed, so withholding it withholds the file.
    if (isClosed && !asset.is_downloadable) delete details.file_name;
    if (isClosed) delete asset.asset_url;
    if (details.poster_name)
      asset.file_thumbnail_path = details.thumbnail_file_name = `${details.poster_path}/${details.poster_name}`;
    asset.isLiked = liked.has(asset._id);
    for (const counter of COUNTERS) asset[counter] ??= 0;
  }
}

async function hasOptions(key: TagKey, enterpriseId: string, work: Work): Promise<boolean> {
  const { api, where } = tagKinds[key];
  const source = work.server.collection(api);
  const query = { ...where, 'enterprise.enterprise_id': enterpriseId, only_own: 'true', limit: '1' };
  try {
    return !!source && (await pickRecords(source, query, work)).length > 0;
  } catch (error) {
    if (error instanceof Refusal && error.body.statusCode === 403) return false;
    throw error;
  }
}

export default collection(digitalAsset, {
  access: {
    change: 'own',
    remove: 'own',
    fields: [
      'title',
      'digital_asset_details',
      'is_external_source',
      'asset_url',
      'access_type',
      'access_roles',
      'is_viewable',
      'is_downloadable',
      'time_zone',
      'download_price_details',
      'view_price_details',
      'related_type',
      'is_archive',
      'is_published',
    ],
  },
  deep: ['digital_asset_details'],
  unsearchable: ['digital_asset_details', 'asset_url'],
  filters: { without: ({ value: id }) => ({ not: { path: '_id', is: Number(id) || 0 } }) },
  visible,
  present,
  beforeWrite: completeAsset,
  actions: {
    LIKE: { right: 'LIKE', run: recording('LIKE') },
    UNLIKE: { right: 'LIKE', run: recording('UNLIKE') },
    SHARE: { right: 'SHARE', run: recording('SHARE') },
    DOWNLOAD: { right: 'DOWNLOAD', run: recording('DOWNLOAD') },
    PREVIEW: { openTo: 'guests', run: recording('PREVIEW') },
    VIEW: { openTo: 'guests', run: recording('VIEW') },
    publish: action({
      right: 'PUBLISH',
      openTo: 'own',
      takes: { is_published: flag() },
      async run({ work, record, values: { is_published } }) {
        const asset = given(record);
        return work.records.update(digitalAsset, asset._id, publication(is_published, work, asset));
      },
    }),
  },
  reads: {
    // The kinds of tags of which the caller can pick at least one.
    filtertypes: {
      right: 'CREATE',
      openTo: 'members',
      async run({ work, query }) {
        const enterpriseId = query['enterprise.enterprise_id'] ?? String(work.caller.enterprise.enterprise_id);
        const offered = [];
        for (const key of TAG_KEYS) if (await hasOptions(key, enterpriseId, work)) offered.push(filterTypeOf(key));
        return offered;
      },
    },
  },
});
