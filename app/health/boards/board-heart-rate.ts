import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { deviceEventsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { countIn } from '../../../domain/health/boards/widget-data.ts';
import { lastValueKey } from '../../../domain/health/reading-kinds.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { HealthDeviceService } from '../../core/devices/health-device-service.ts';
import { PlayBoard } from './play-board.ts';
import { UntilLeave } from './until-leave.ts';

const WEARABLE_MS = 5000;
const CAMERA_SECONDS = 15;
/** An older reading of the camera says nothing about now. */
const CAMERA_VALID_MS = 120_000;
const { CAMHR, CAMHR_LASTDATE } = storageKeysEnum;

/** A fan's heart rate, from a wearable or the camera, shared with the board. */
@Injectable()
export class BoardHeartRate {
  readonly #devices = inject(HealthDeviceService);
  readonly #board = inject(PlayBoard);
  readonly #running = inject(UntilLeave);
  readonly #notices = inject(UiUtilsService);
  readonly #router = inject(Router);

  /** The heart-rate buttons are open. */
  readonly show = signal(false);
  readonly showBandSpinner = signal(false);
  /** Seconds that the camera still measures; all of them while it doesn't. */
  readonly maxTime = signal(CAMERA_SECONDS);
  readonly isMeasuring = () => this.maxTime() !== CAMERA_SECONDS;
  readonly userHr = signal('--');

  start(): void {
    const known = Number(stored(lastValueKey('Heart Rate')));
    for (const widget of this.#widgets())
      if (known && !this.#board.figuresOf(widget)?.['stored_time']) this.#board.write(widget, { hrTotal: known });
    this.isEanbleCameraHR();
    this.#running.on(window, 'bpm-event', () => this.isEanbleCameraHR());
  }

  bandclick(): void {
    // A cuff, for one, takes no pulse: another device has to be connected.
    if (!this.#devices.deviceIsConnected() || !this.#devices.deviceSupportsHR()) {
      void this.#router.navigateByUrl('/devicesettings/list');
      return;
    }
    this.showBandSpinner.set(true);
    this.#countShare();
    this.#devices.getBLEHR(deviceEventsEnum.DEVICE_DETECT);
    let isFirst = true;
    this.#running.every('wearable', WEARABLE_MS, () => {
      this.showBandSpinner.set(false);
      this.show.set(false);
      const rate = Number(this.#devices.lastBLEHR()) || 0;
      void this.#devices.renewBLEHR();
      if (!rate) return;
      this.#keep(rate);
      if (isFirst) this.#board.shareHeartRate(rate);
      isFirst = false;
    });
  }

  cameraClick(): void {
    this.#running.end('wearable');
    this.showBandSpinner.set(false);
    // Where there is no camera to measure with, the service says so.
    if (!this.#devices.getCAMHR()) return;
    this.#notices.displaytoastMessage('NEW_VARIABLES.TOAST_MESSAGE_FOR_CAMERA_HR');
    this.#running.every('camera countdown', 1000, () => {
      this.maxTime.update((left) => left - 1);
      if (!this.maxTime()) this.#endCountdown();
    });
    this.#running.listen('camera', this.#devices.subjectCAMHR, ([, beats]) => {
      this.#endCountdown();
      this.show.set(false);
      const rate = Number(beats);
      this.#countShare();
      this.#keep(rate);
      this.#board.shareHeartRate(rate);
    });
  }

  isEanbleCameraHR(): void {
    const date = stored(CAMHR_LASTDATE);
    const isValid = !!date && Date.now() - Date.parse(date) < CAMERA_VALID_MS;
    this.userHr.set((isValid && stored(CAMHR)) || '--');
    if (!date) LocalStorageUtils.storeValue(CAMHR_LASTDATE, new Date().toISOString());
    else if (!isValid) this.#running.end('wearable');
  }

  #endCountdown(): void {
    this.#running.end('camera countdown');
    this.maxTime.set(CAMERA_SECONDS);
  }

  #widgets() {
    return this.#board.widgetsData().filter(({ feeds }) => feeds.includes('heartRate'));
  }

  #keep(hrTotal: number): void {
    for (const widget of this.#widgets()) this.#board.write(widget, { hrTotal });
    this.#board.share('HEART_RATE', hrTotal);
  }

  #countShare(): void {
    for (const widget of this.#widgets())
      this.#board.write(widget, { hrSharedCount: countIn(this.#board.figuresOf(widget), 'hrSharedCount') + 1 });
  }
}
