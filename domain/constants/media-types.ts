/** Media kinds with their size limits (images in kB, the others in MB), and the media actions. */
export const digitalAssetsEnum = {
  AUDIO: 'AUDIO',
  AUDIOS: 'AUDIO',
  AUDIOMAXSIZE: '16',
  AUDIOMINSIZE: '0',
  IMAGE: 'IMAGE',
  IMAGES: 'IMAGES',
  IMAGEMAXSIZE: '16000',
  IMAGEMINSIZE: '10',
  TEXT: 'TEXT',
  VIDEO: 'VIDEO',
  VIDEOS: 'VIDEOS',
  VIDEOMAXSIZE: '16',
  VIDEOMINSIZE: '0',
  OTHER: 'OTHER',
  DOWNLOAD: 'DOWNLOAD',
  SHARE: 'SHARE',
  LIKE: 'LIKE',
  UNLIKE: 'UNLIKE',
  PREVIEW: 'PREVIEW',
  VIEW: 'VIEW',
} as const;
export const mediaTypesEnum = digitalAssetsEnum;
