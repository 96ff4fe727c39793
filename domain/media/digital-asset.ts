import { file, flag, lookup, object, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** A film, a recording or a picture of an enterprise's media library. */
export interface DigitalAsset extends TenantRecord {
  title: string;
  /** "VIDEO", "AUDIO" or "IMAGE". */
  digital_asset_type: LookupRef;
  digital_asset_details: {
    file_path: string;
    file_name: string;
    /** In the same folder. */
    preview_file_name?: string;
    /** The still picture of a film, below the asset base. */
    thumbnail_file_name?: string;
    description?: string;
  };
  is_published: boolean;
  publish_datetime?: string;
}

export const digitalAsset = core<DigitalAsset>({
  path: 'digitalassets',
  display: 'title',
  page: 'DIGITAL_ASEETS',
  json: 'digitalAssetsData',
  fields: {
    title: text({ required: true, max: 120 }),
    digital_asset_type: lookup('DIGITAL_ASSET_TYPES'),
    digital_asset_details: object(),
    'digital_asset_details.file_path': file('digitalAssetFiles', 'digital_asset_details.file_name'),
    is_published: flag(),
  },
  indexed: ['title', 'digital_asset_type.lookup_name'],
});
