import { ASSET_TYPES, type AssetType, type DigitalAsset } from './digital-asset.ts';

/** How long a video plays where its own start stands in for a preview. */
export const PREVIEW_SECONDS = 10;

/** Nothing for a type that an administrator has added. */
export const assetTypeOf = (asset: { readonly digital_asset_type?: { readonly lookup_name?: string } | null }) =>
  ASSET_TYPES.find((type) => type === asset.digital_asset_type?.lookup_name);

/** The word for a type in addresses: "videos". */
export const segmentOf = (type?: AssetType): string => (type ? `${type.toLowerCase()}s` : 'digitalassets');
export const typeOfSegment = (name: unknown) => ASSET_TYPES.find((type) => segmentOf(type) === name);

export const isOwnAsset = ({ created_by }: { readonly created_by?: { _id: number } | number }, me: number): boolean =>
  Number(typeof created_by === 'object' ? created_by._id : created_by) === me;

/** Some containers hold either sound or video. */
const EXTENSIONS: Readonly<Record<AssetType, RegExp>> = {
  VIDEO: /\.(mp4|mov|webm|ogg|avi|mpg|flv|asf)$/,
  AUDIO: /\.(wav|m4a|mp3|aac|flac|aiff|amr|ogg|webm|mp4|asf)$/,
  IMAGE: /\.(png|jpg|gif|webp|avif|svg)$/,
};
export const fitsType = (storedName: string, type?: AssetType): boolean => !!type && EXTENSIONS[type].test(storedName);

export const hasPreview = (asset: DigitalAsset): boolean =>
  !!asset.digital_asset_details.preview_file_name || assetTypeOf(asset) === 'VIDEO';

export const isDownloadable = ({ is_downloadable, is_external_source, digital_asset_details }: DigitalAsset): boolean =>
  !!is_downloadable && !is_external_source && !!digital_asset_details.file_name;

export interface Playback {
  /** Folder and name below the asset base, or the address of what is elsewhere. */
  readonly file?: string;
  readonly external?: string;
  readonly isPreview: boolean;
  /** Where playing stops. */
  readonly seconds?: number;
}

/** What an asset's page plays; neither file nor address when there is nothing for this person. */
export function playbackOf(asset: DigitalAsset, wantsPreview: boolean): Playback {
  const {
    file_path,
    file_name,
    preview_file_path = file_path,
    preview_file_name,
    is_paid,
  } = asset.digital_asset_details;
  const isClosed = asset.is_viewable === false && !is_paid;
  if ((wantsPreview || isClosed) && preview_file_name)
    return { file: `${preview_file_path}/${preview_file_name}`, isPreview: true };
  if (isClosed) return { isPreview: false };
  const isPreview = assetTypeOf(asset) === 'VIDEO' && (wantsPreview || !is_paid);
  const source = asset.is_external_source
    ? { external: asset.asset_url ?? undefined }
    : { file: file_name && `${file_path}/${file_name}` };
  return { ...source, isPreview, ...(isPreview && { seconds: PREVIEW_SECONDS }) };
}

/** The picture that stands for an asset in lists, below the asset base. */
export function pictureOf(asset: DigitalAsset): string | undefined {
  return assetTypeOf(asset) === 'IMAGE'
    ? playbackOf(asset, true).file
    : asset.digital_asset_details.thumbnail_file_name;
}

/** The id of the YouTube video that an address names. */
export function youTubeIdOf(address: string): string | undefined {
  if (!URL.canParse(address)) return undefined;
  const { hostname, pathname, searchParams } = new URL(address);
  const id =
    hostname === 'youtu.be'
      ? pathname.slice(1)
      : /(^|\.)youtube(-nocookie)?\.com$/.test(hostname)
        ? (searchParams.get('v') ?? /^\/(?:embed|shorts|live)\/([^/]+)/.exec(pathname)?.[1])
        : undefined;
  return id && /^[\w-]{11}$/.test(id) ? id : undefined;
}

/** The file as people know it: it is stored under a name that tells them nothing. */
export const fileNameOf = ({ title, digital_asset_details: { file_name = '' } }: DigitalAsset): string =>
  title.replace(/[\\/:*?"<>|\s]+/g, ' ').trim() + file_name.slice(file_name.lastIndexOf('.'));

/** "holidayvideo2024.mp4" reads "holidayvid..mp4". */
export function shortFileName(name: string): string {
  const dot = name.lastIndexOf('.');
  return dot > 10 ? `${name.slice(0, 10)}.${name.slice(dot)}` : name;
}
