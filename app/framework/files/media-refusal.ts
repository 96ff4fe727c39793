import { audioExtensionsEnum, imageExtensionsEnum, videoExtensionsEnum } from '../../../domain/constants/file-types.ts';
import { LARGEST_MEDIA, type MediaKind } from '../../../domain/media/media-kind.ts';
import { refusalOf } from '../controls/accepted-file.ts';

/** The file types that each kind accepts; empty for any. */
export const MEDIA_TYPES: Readonly<Record<MediaKind, string>> = {
  IMAGE: Object.keys(imageExtensionsEnum).at(-1)!,
  AUDIO: Object.keys(audioExtensionsEnum).at(-1)!,
  VIDEO: Object.keys(videoExtensionsEnum).at(-1)!,
  OTHER: '',
};

/** Why a file is not taken as that kind of media: its type or its size. */
export const mediaRefusal = (file: File, kind: MediaKind) => refusalOf(file, MEDIA_TYPES[kind], LARGEST_MEDIA[kind]);
