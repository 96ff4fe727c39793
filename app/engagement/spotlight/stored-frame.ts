import { LocalStorageUtils } from '../../core/local-storage.ts';
import type { AnimalPrediction } from './predictions.ts';

/** The latest picture and its results, kept for the next visit. */
export interface StoredFrame {
  readonly imgSrc: string;
  readonly imageWidth: number;
  readonly imageHeight: number;
  readonly animalPredictionsList?: readonly AnimalPrediction[];
  readonly cameraIndex: number;
  readonly numCams: number;
}

const JSON_KEYS = {
  fiw: 'imageWidth',
  fih: 'imageHeight',
  apl: 'animalPredictionsList',
  ci: 'cameraIndex',
  nc: 'numCams',
} as const;

/** Throws when the storage is full. */
export function storeFrame(frame: StoredFrame): void {
  LocalStorageUtils.storeValue('fi', frame.imgSrc);
  for (const [key, field] of Object.entries(JSON_KEYS))
    LocalStorageUtils.storeValue(key, JSON.stringify(frame[field] ?? null));
}

/** Nothing unless a whole frame with predictions is stored. Throws on invalid JSON. */
export function restoreFrame(): StoredFrame | undefined {
  const values = Object.entries(JSON_KEYS).map(([key, field]) => [
    field,
    JSON.parse(LocalStorageUtils.getValue(key) ?? 'null'),
  ]);
  const frame = { imgSrc: LocalStorageUtils.getValue('fi'), ...Object.fromEntries(values) } as StoredFrame;
  return frame.imgSrc && frame.imageWidth && frame.imageHeight && frame.animalPredictionsList?.length
    ? frame
    : undefined;
}
