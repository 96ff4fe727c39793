import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import type { Backend, ImageModel } from './image-runtime.ts';
import { compareValues, type AnimalPrediction } from './predictions.ts';

export const SOURCE = 'FacedetectioncaptureComponent';

const MODEL_FOLDER = '/assets/image-runtime/MARROWFEN-model/';
const EVERY_MS = 2000;

const runtime = () => import('./image-runtime.ts');

/** Runs the packaged model on the device, for as long as the camera page is open. */
@Injectable()
export class Recognition {
  readonly #dialogs = inject(Dialogs);
  readonly #logger = inject(LoggerService);
  readonly #texts = inject(TranslateService);
  readonly #page = inject(DestroyRef);

  readonly animalPredictionsList = signal<readonly AnimalPrediction[] | undefined>(undefined);
  readonly hasFailed = signal(false);
  #model?: ImageModel;
  #timer?: ReturnType<typeof setInterval>;
  /** The picture that the list is about: a frozen one would only give the same result again. */
  #recognized = '';
  /** A slow backend gets no work before this time: predictions would pile up and block the page. */
  #readyAt = 0;

  constructor() {
    this.#page.onDestroy(() => {
      clearInterval(this.#timer);
      this.#model?.dispose();
    });
  }

  /** Whether the backend runs here. */
  async initializeRecognition(backend: Backend = 'wasm'): Promise<boolean> {
    try {
      await (await runtime()).selectBackend(backend);
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'initializeRecognition', error);
      this.hasFailed.set(!this.#model);
      // A backend that fails to start leaves none selected.
      if (backend !== 'wasm') await this.initializeRecognition();
      return false;
    }
    await this.#loadModel();
    return true;
  }

  /** `recognized` follows each new result. */
  startRecognition(picture: () => HTMLImageElement | undefined, recognized: () => void): void {
    clearInterval(this.#timer);
    this.#timer = setInterval(async () => {
      const image = picture();
      if (!this.#model || !image?.complete || !image.naturalWidth || image.src === this.#recognized) return;
      const start = performance.now();
      if (start < this.#readyAt) return;
      this.#readyAt = Infinity;
      this.#recognized = image.src;
      try {
        const predictions = await this.#model.predict(image);
        this.animalPredictionsList.set(predictions.sort(compareValues('probability', 'desc')));
        recognized();
      } catch (error) {
        this.#logger.setLoggerError(SOURCE, 'startRecognition', error);
      } finally {
        const end = performance.now();
        this.#readyAt = end + (end - start);
      }
    }, EVERY_MS);
  }

  async showDeviceInformation(): Promise<void> {
    const backend = (await runtime()).backendInUse();
    const facts = { backend, classes: this.#model?.maxPredictions ?? 0, device: navigator.userAgent };
    await this.#dialogs.alert(this.#texts.instant('FACILITY_SPOTLIGHT.DEVICE_INFORMATION', facts) as string);
  }

  async detectWebGLContext(): Promise<void> {
    try {
      const canvas = document.createElement('canvas');
      const context = canvas.getContext('webgl') ?? canvas.getContext('experimental-webgl');
      await this.#dialogs.alert(
        context
          ? 'Congratulations! Your browser supports WebGL.'
          : 'Failed to get WebGL context. Your browser or device may not support WebGL.',
      );
      const { featureFlags, rendersFloat32 } = await runtime();
      await this.#dialogs.alert(featureFlags());
      await this.#dialogs.alert(`FLOAT32..${await rendersFloat32()}`);
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'detectWebGLContext', error);
    }
  }

  async #loadModel(): Promise<void> {
    const modelUrl = `${MODEL_FOLDER}model.json`;
    try {
      const model = await (await runtime()).loadModel(modelUrl, `${MODEL_FOLDER}metadata.json`);
      if (this.#page.destroyed) return model.dispose();
      this.#model?.dispose();
      this.#model = model;
      this.#recognized = '';
      this.hasFailed.set(false);
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'initializeRecognition', error);
      if (this.#page.destroyed) return;
      this.hasFailed.set(!this.#model);
      await this.#dialogs.alert(
        `${this.#texts.instant('FACILITY_SPOTLIGHT.MODEL_FAILED')} ${modelUrl} ${String(error)}`,
      );
    }
  }
}
