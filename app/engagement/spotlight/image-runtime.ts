/*
 * Wraps TensorFlow.js: selects a backend, reports on it, and loads a graph model with its
 * metadata. The loaded model turns an image element into one probability for each label. Backends
 * are imported on first use, and one has to be selected before predicting.
 */
import { loadGraphModel } from '@tensorflow/tfjs-converter';
import * as tf from '@tensorflow/tfjs-core';
import type { AnimalPrediction } from './predictions.ts';

export type Backend = 'webgl' | 'wasm' | 'cpu';

export interface ImageModel {
  readonly maxPredictions: number;
  predict(image: HTMLImageElement): Promise<AnimalPrediction[]>;
  dispose(): void;
}

interface Metadata {
  readonly imageSize: number;
  /** The outputs that score each class for each region of the picture. */
  readonly scoreOutputs: string[];
  /** The labelled classes follow each other from this one on. */
  readonly firstClass: number;
  readonly labels: readonly string[];
}

let wasm: Promise<void> | undefined;

/** Importing a backend registers it. */
const BACKENDS: Readonly<Record<Backend, () => Promise<unknown>>> = {
  webgl: () => import('@tensorflow/tfjs-backend-webgl'),
  cpu: () => import('@tensorflow/tfjs-backend-cpu'),
  // The paths can be set only before the backend's first start.
  wasm: async () => {
    const { setWasmPaths } = await import('@tensorflow/tfjs-backend-wasm');
    // The assignment is skipped once a promise exists, so a second selection does not set the
    // paths again.
    await (wasm ??= Promise.resolve(setWasmPaths('/assets/image-runtime/')));
  },
};

export async function selectBackend(backend: Backend): Promise<void> {
  await BACKENDS[backend]();
  if (!(await tf.setBackend(backend))) throw new Error(`The backend "${backend}" does not run on this device`);
}

export const backendInUse = (): string => tf.getBackend();
export const featureFlags = (): string => JSON.stringify(tf.env().getFlags(), undefined, 1);

export async function rendersFloat32(): Promise<boolean> {
  // The flag is registered by the WebGL backend's import, so that must come before the query.
  await BACKENDS.webgl();
  return tf.env().getBool('WEBGL_RENDER_FLOAT32_CAPABLE');
}

export async function loadModel(modelUrl: string, metadataUrl: string): Promise<ImageModel> {
  const { imageSize, scoreOutputs, firstClass, labels } = (await (await fetch(metadataUrl)).json()) as Metadata;
  const network = await loadGraphModel(modelUrl);
  const canvas = Object.assign(document.createElement('canvas'), { width: imageSize, height: imageSize });
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  return {
    maxPredictions: labels.length,
    async predict(image) {
      // The canvas is shared by all calls, but it is drawn and read before the first await, so
      // overlapping predictions do not mix pictures.
      context.drawImage(image, 0, 0, imageSize, imageSize);
      const best = tf.tidy(() => {
        // Brings colour values from 0–255 to 0–1, so 51 becomes 0.2.
        const pixels = tf.div(tf.cast(tf.browser.fromPixels(canvas), 'float32'), 255);
        // Channels move to the front and a batch axis is added: size 320 gives [1, 3, 320, 320].
        const outputs = network.execute(tf.expandDims(tf.transpose(pixels, [2, 0, 1])), scoreOutputs) as tf.Tensor[];
        // Joins the regions of all outputs and keeps each class's best score.
        return tf.max(tf.concat(outputs, 1), [0, 1]);
      });
      // tidy() frees the intermediate tensors but not the one it returns, so that is disposed
      // here, even on failure.
      const scores = await best.data().finally(() => best.dispose());
      // With firstClass 10, the third label reads scores[12].
      return labels.map((className, i) => ({ className, probability: scores[firstClass + i]! }));
    },
    dispose: () => network.dispose(),
  };
}
