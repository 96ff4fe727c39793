import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { tellParentWindow } from '../navigation/parent-window.ts';
import { HeartRate, type Wearable } from '../platform/heart-rate.ts';

/** A measurement's duration and camera frame rate. */
export const CAMSECONDS = 15;
const CAMFPS = 30;

/** The heart rate from a wearable or from the phone's camera. */
@Injectable({ providedIn: 'root' })
export class HealthDeviceService {
  readonly #heartRate = inject(HeartRate);
  readonly #logger = inject(LoggerService);
  #wearable?: Wearable;

  lastBLEHR: number | '--' = '--';
  lastCAMHR?: number;
  /** When a reading ended, and what it gave. */
  readonly subjectBLEHR = new Subject<[time: string, value: string]>();
  readonly subjectCAMHR = new Subject<[time: string, value: string]>();

  /** Whether there is a wearable to read, which the person may choose now. */
  async connBLE(): Promise<boolean> {
    if (!this.#wearable?.isConnected()) this.#wearable = await this.#heartRate.connect();
    return this.#wearable !== undefined;
  }

  /** One reading of the connected wearable; false when there is none. */
  getBLEHR(): boolean {
    if (!this.#wearable?.isConnected()) return false;
    void this.#wearable.reading().then((value) => {
      this.lastBLEHR = value;
      this.subjectBLEHR.next([new Date().toISOString(), String(value)]);
    });
    return true;
  }

  /** False where the app can't measure with the camera. */
  getCAMHR(): boolean {
    if (!this.#heartRate.hasCamera) return false;
    this.#heartRate.take(CAMSECONDS, CAMFPS).then(
      (value) => this.camSuccessCallback(value),
      (error: unknown) => this.#logger.setLoggerError('HealthDeviceService', 'getCAMHR', error),
    );
    return true;
  }

  camSuccessCallback(value: number): void {
    const time = new Date().toISOString();
    LocalStorageUtils.storeValue(storageKeysEnum.CAMHR, value);
    LocalStorageUtils.storeValue(storageKeysEnum.CAMHR_LASTDATE, time);
    tellParentWindow('bpm-event');
    this.lastCAMHR = value;
    this.subjectCAMHR.next([time, String(value)]);
  }
}
