/*
 * Completes a media asset before it is stored. completeAsset lays the draft over the stored asset,
 * so its checks see the result of the change, and then fills in the draft in place. The order
 * matters: details are reduced before they are checked, and the edited mark is set before
 * publication, which may clear it.
 */
import { assetTypeOf, fitsType } from '../../domain/media/asset-rules.ts';
import { TAG_KEYS } from '../../domain/media/asset-tags.ts';
import { digitalAsset, type DigitalAsset } from '../../domain/media/digital-asset.ts';
import { lookupRef } from '../admin/config/lookup-ref.ts';
import { dropFile } from '../engine/files/stored-files.ts';
import { missing, Refusal } from '../engine/http/refusal.ts';
import type { BeforeWrite } from '../engine/records/hooks.ts';
import { changesAnything } from '../engine/records/is-same.ts';
import type { Work } from '../engine/work.ts';

type Details = DigitalAsset['digital_asset_details'];

/**
 * Other details are dropped with every write.
 */
const STORED_DETAILS = [
  'file_path',
  'file_name',
  'preview_file_path',
  'preview_file_name',
  'poster_path',
  'poster_name',
  'description',
] as const;

/**
 * Empty values go as well as unlisted keys: { file_name: 'a.png', description: '' } keeps only
 * file_name. Null gives an empty object.
 */
const only = <T extends object>(value: T | null | undefined, keys: readonly (keyof T)[]) =>
  Object.fromEntries(keys.flatMap((key) => (value?.[key] ? [[key, value[key]]] : []))) as T;

/** The poster is a frame of the file that it came with. */
function dropOutdatedPoster(details: Details, before: DigitalAsset, work: Work): void {
  const { file_name, poster_path: folder, poster_name: file } = before.digital_asset_details;
  // A poster is outdated only if the file has changed while the draft still names the old poster.
  // If a new poster came with the new file, it is kept.
  if (!folder || !file || details.file_name === file_name || details.poster_name !== file) return;
  dropFile(work, digitalAsset, before.enterprise.enterprise_id, { folder, file });
  delete details.poster_path;
  delete details.poster_name;
}

/** What changes when an asset is published or taken back; nothing when it stays as it is. */
export const publication = (is_published: boolean, work: Work, before?: DigitalAsset): Partial<DigitalAsset> =>
  is_published === before?.is_published
    ? {}
    : { is_published, edited: false, publish_datetime: is_published ? work.now.toISOString() : undefined };

export async function completeAsset({ draft, work, before }: BeforeWrite<DigitalAsset>): Promise<void> {
  // The merge is shallow: details in the draft replace the stored details as a whole.
  const whole = { ...before, ...draft };
  const type = assetTypeOf(whole);
  // The draft holds this same object, so what dropOutdatedPoster deletes from it is gone from the
  // draft too.
  const details = (draft.digital_asset_details = only(whole.digital_asset_details, STORED_DETAILS));
  // The file and its preview must both fit the type; a missing name passes.
  if ([details.file_name, details.preview_file_name].some((name) => name && !fitsType(name, type)))
    throw new Refusal(400, "The file is not of the asset's type", { code: 'WRONG_KIND' });
  // An external source needs no file of its own.
  if (!whole.is_external_source && !details.file_name) throw missing('digital_asset_details.file_path');
  if (before) dropOutdatedPoster(details, before, work);
  else if (type) draft.document_type = await lookupRef(work, 'DOCUMENT_TYPES', type);

  draft.access_type = whole.access_type || 'EVERYBODY';
  // Checked by key, so a change that doesn't mention the tags leaves them alone.
  if ('related_type' in draft) draft.related_type = only(draft.related_type, TAG_KEYS);
  for (const entry of [draft.download_price_details ?? [], draft.view_price_details ?? []].flat()) {
    // Fills only gaps, so an entry keeps the person it already names.
    entry.created_by ??= work.caller.profileId;
    entry.updated_by ??= work.caller.profileId;
  }
  // Once a published asset has been changed, the mark stays through later writes that change
  // nothing. An unpublished asset is never marked.
  draft.edited = !!before?.is_published && (before.edited || changesAnything(draft, before));
  // Must come last: publishing or taking back sets edited to false, while an unchanged state adds
  // nothing and leaves the mark from above.
  Object.assign(draft, publication(!!whole.is_published, work, before));
}
