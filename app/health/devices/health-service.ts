import type { AuthorizationOptions, AuthorizationStatus, HealthDataType } from '@capgo/capacitor-health';
import { inject, Injectable } from '@angular/core';
import { sleepIn, type SleepSummary } from '../../../domain/health/sleep.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { Platform } from '../../core/platform/platform.ts';

const DAY = 86_400_000;
/** How old a heart rate or blood pressure may be. */
const RECENT = 3 * DAY;

/**
 * "nutrition" is the energy that was eaten, and "activity" the energy that was burned, with the sleep. An Android project
 * asks for no others: see `HEALTH_PERMISSIONS`.
 */
export const dataTypes: AuthorizationOptions = {
  read: ['distance', 'dietaryEnergyConsumed', 'calories', 'sleep', 'steps', 'heartRate', 'bloodPressure'],
  write: ['height', 'weight'],
};

// A promise must not resolve to a plug-in, so the module is handed on whole.
const plugin = () => import('@capgo/capacitor-health');
const ago = (ms: number) => new Date(Date.now() - ms).toISOString();

/** The phone's health store: the Health app on iOS, Health Connect on Android. */
@Injectable({ providedIn: 'root' })
export class HealthService {
  readonly #platform = inject(Platform);
  readonly #dialogs = inject(Dialogs);
  readonly #logger = inject(LoggerService);

  /** Browsers have none. */
  readonly isSupported = this.#platform.isHandheld() && !this.#platform.isBrowserApp();

  async isHealthKitAvailable(): Promise<boolean> {
    try {
      return (await (await plugin()).Health.isAvailable()).available;
    } catch {
      throw false;
    }
  }

  /** Rejects when the store can't be used, and when it gives the app nothing to read. */
  async requestAuthorization(): Promise<AuthorizationStatus> {
    if (!(await this.isHealthKitAvailable())) {
      const app = this.#platform.is('ios') ? 'HEALTH' : 'GOOGLE_FIT';
      await this.#dialogs.alert(`HEALTH_DEVICES.INSTALL_${app}`);
      throw false;
    }
    return this.#ask('requestAuthorization');
  }
  async isAuthorized(): Promise<AuthorizationStatus> {
    if (!(await this.isHealthKitAvailable())) throw false;
    return this.#ask('isAuthorized');
  }

  async heartRate(): Promise<number | undefined> {
    return (await this.#samples('heartRate', RECENT))[0]?.value;
  }
  /** Systolic and diastolic with a colon between. */
  async bloodPressure(): Promise<string | undefined> {
    const [latest] = await this.#samples('bloodPressure', RECENT);
    return latest && `${latest.systolic}:${latest.diastolic}`;
  }
  steps(): Promise<number | undefined> {
    return this.#today('steps');
  }
  /** In kilometres. */
  async distance(): Promise<string | undefined> {
    const metres = await this.#today('distance');
    return metres === undefined ? undefined : (metres / 1000).toFixed(2);
  }
  /** In kilocalories. */
  async calories(): Promise<string | undefined> {
    return (await this.#today('calories'))?.toFixed(2);
  }
  async sleep(): Promise<SleepSummary | undefined> {
    return sleepIn(await this.#samples('sleep', DAY));
  }

  async #ask(operation: 'requestAuthorization' | 'isAuthorized'): Promise<AuthorizationStatus> {
    try {
      const { Health } = await plugin();
      const status = await (operation === 'isAuthorized'
        ? Health.checkAuthorization(dataTypes)
        : Health.requestAuthorization(dataTypes));
      // iOS hides what was refused, and then just has no data.
      if (!status.readAuthorized.length) throw new Error('Nothing may be read');
      return status;
    } catch (error) {
      this.#logger.setLoggerError('HealthService', operation, error);
      throw error;
    }
  }

  /** Newest first. */
  async #samples(dataType: HealthDataType, period: number) {
    const { Health } = await plugin();
    return (await Health.readSamples({ dataType, startDate: ago(period), endDate: ago(0), limit: 1000 })).samples;
  }
  async #today(dataType: HealthDataType): Promise<number | undefined> {
    const { Health } = await plugin();
    const startDate = new Date(new Date().setHours(0, 0, 0, 0)).toISOString();
    const query = { dataType, startDate, endDate: ago(0), bucket: 'day', aggregation: 'sum' } as const;
    return (await Health.queryAggregated(query)).samples.at(-1)?.value;
  }
}
