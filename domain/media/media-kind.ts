import { mediaTypesEnum } from '../constants/media-types.ts';

export type MediaKind = 'IMAGE' | 'AUDIO' | 'VIDEO' | 'OTHER';

const BY_MAJOR_TYPE: Readonly<Record<string, MediaKind>> = { image: 'IMAGE', audio: 'AUDIO', video: 'VIDEO' };

export const mediaKindOf = (mimeType: string): MediaKind => BY_MAJOR_TYPE[mimeType.split('/')[0]!] ?? 'OTHER';

const ENDINGS: readonly [RegExp, MediaKind][] = [
  [/\.(png|jpe?g|gif|webp|avif|heic|svg|bmp)$/, 'IMAGE'],
  [/\.(wav|m4a|ogg|mp3|aac)$/, 'AUDIO'],
  [/\.(mov|mp4|webm)$/, 'VIDEO'],
];

/** Of a stored file, whose ending the server has chosen by its content. */
export const mediaKindOfFile = (name: string): MediaKind =>
  ENDINGS.find(([ending]) => ending.test(name))?.[1] ?? 'OTHER';

/** Of a file in a post or a message: what browsers show. A container holds either films or sound, so the sender says. */
export function sentKindOf(storedName: string, claimed?: string): MediaKind {
  if (/\.(png|jpg|gif|webp|avif|svg)$/.test(storedName)) return 'IMAGE';
  if (/\.(wav|m4a|mp3|aac)$/.test(storedName)) return 'AUDIO';
  if (/\.(mp4|mov|webm|ogg)$/.test(storedName)) return claimed === 'AUDIO' ? 'AUDIO' : 'VIDEO';
  return 'OTHER';
}

const MEGABYTE = 1_000_000;

/** In bytes. */
export const LARGEST_MEDIA: Readonly<Record<MediaKind, number>> = {
  IMAGE: Number(mediaTypesEnum.IMAGEMAXSIZE) * 1000,
  AUDIO: Number(mediaTypesEnum.AUDIOMAXSIZE) * MEGABYTE,
  VIDEO: Number(mediaTypesEnum.VIDEOMAXSIZE) * MEGABYTE,
  OTHER: 16 * MEGABYTE,
};
