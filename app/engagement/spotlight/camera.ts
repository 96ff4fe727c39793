/*
 * Opens one of the device's cameras and publishes its stream and state as signals. A start first
 * stops what is running, then asks for permission, picks an input by cameraIndex and opens it.
 * Starts can overlap because each step waits, so every start carries the turn number it began with
 * and a stream from an older turn is dropped.
 */
import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { MediaPermissions } from '../../core/platform/media-permissions.ts';
import { SOURCE } from './recognition.ts';

/** The device's video inputs, and the stream of the one in use. */
@Injectable()
export class Camera {
  readonly #dialogs = inject(Dialogs);
  readonly #logger = inject(LoggerService);
  readonly #permissions = inject(MediaPermissions);

  readonly stream = signal<MediaStream | null>(null);
  readonly initializingVideoCapture = signal(false);
  readonly hasFailed = signal(false);
  readonly cameraIndex = signal(0);
  readonly numCams = signal(1);
  /** Counts starts and stops: a stream that opens after either is released at once. */
  #turn = 0;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stop());
  }

  async checkCameraPermissionsAndStartCamera(): Promise<void> {
    this.stop();
    // Read after stop(), which raises the number; read before it, this start would take itself for
    // outdated.
    const turn = this.#turn;
    this.initializingVideoCapture.set(true);
    try {
      await this.#permissions.request(['CAMERA']);
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'Error in getting camera permission on android device', error);
      this.hasFailed.set(true);
      return this.#permissions.request(['CAMERA', 'GET_ACCOUNTS']).catch(() => undefined);
    }
    await this.#startCameraInBrowser(turn);
  }

  /**
   * Raising the turn also cancels a start that is still waiting, which has no stream to release
   * yet.
   */
  stop(): void {
    this.#turn++;
    release(this.stream());
    this.stream.set(null);
    this.initializingVideoCapture.set(false);
    this.hasFailed.set(false);
  }

  async #startCameraInBrowser(turn: number): Promise<void> {
    let video: MediaTrackConstraints;
    try {
      // An index past the end of the list gives undefined, so noCamera throws and the catch below
      // resets the index.
      const { deviceId } = (await this.#inputs())[this.cameraIndex()] ?? noCamera();
      // Until the person has agreed, browsers list one input without an id.
      video = deviceId ? { deviceId: { exact: deviceId } } : { facingMode: 'environment' };
    } catch (error) {
      // A stored index may belong to a camera that has been unplugged.
      this.cameraIndex.set(0);
      return this.#fail(turn, 2, error, '. Click on the camera icon once again.');
    }
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ video });
      // A pending getUserMedia cannot be called off, so a late stream must be stopped here or the
      // camera would stay on.
      if (turn !== this.#turn) return release(stream);
      this.stream.set(stream);
      this.initializingVideoCapture.set(false);
      const opened = stream.getVideoTracks()[0]?.getSettings().deviceId;
      // The browser may have opened another input than the index named. If the opened one is not
      // in the list, findIndex gives -1, which becomes 0.
      this.cameraIndex.set(
        Math.max(
          0,
          (await this.#inputs()).findIndex(({ deviceId }) => deviceId === opened),
        ),
      );
    } catch (error) {
      await this.#fail(turn, 1, error, '. Please try clicking on the camera icon once again.');
    }
  }

  /**
   * Each listing also refreshes numCams, which switching cameras relies on.
   */
  async #inputs(): Promise<MediaDeviceInfo[]> {
    const inputs = (await navigator.mediaDevices.enumerateDevices()).filter(({ kind }) => kind === 'videoinput');
    this.numCams.set(inputs.length);
    return inputs;
  }

  async #fail(turn: number, step: 1 | 2, error: unknown, advice: string): Promise<void> {
    this.#logger.setLoggerError(SOURCE, `Error in starting camera-${step}`, error);
    // An outdated start is logged, but must not mark the newer one as failed or raise an alert.
    if (turn !== this.#turn) return;
    this.hasFailed.set(true);
    await this.#dialogs.alert(String(error) + advice);
  }
}

function release(stream: MediaStream | null): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

function noCamera(): never {
  throw new Error('No camera was found');
}
