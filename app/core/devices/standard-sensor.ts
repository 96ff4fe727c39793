/*
 * Reads heart rate, blood pressure, battery level and firmware version from a Bluetooth device
 * through the standard services it offers. Connecting comes first, since it stores the device and
 * the list of services that the support checks and the reads rely on. A measurement is the first
 * notification that yields a figure; the time limit or the end of the connection fails the wait.
 */
import { inject, Injectable } from '@angular/core';
import { bloodPressureIn, heartRateIn } from '../../../domain/health/sensor-data.ts';
import { type BleDevice, Bluetooth, type Characteristic } from '../platform/bluetooth.ts';
import type { DeviceInterface, WearableDevice } from './device-interface.ts';

/**
 * Puts a four-digit short code into Bluetooth's base UUID: '180d' becomes
 * 0000180d-0000-1000-8000-00805f9b34fb.
 */
const uuid = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`;
const HEART_RATE: Characteristic = [uuid('180d'), uuid('2a37')];
const BLOOD_PRESSURE: Characteristic = [uuid('1810'), uuid('2a35')];
const BATTERY: Characteristic = [uuid('180f'), uuid('2a19')];
const FIRMWARE: Characteristic = [uuid('180a'), uuid('2a26')];

export const HEALTH_SERVICES = [HEART_RATE[0], BLOOD_PRESSURE[0]];
export const FURTHER_SERVICES = [BATTERY[0], FIRMWARE[0]];

/** A cuff needs most of it to inflate and deflate. */
const READING_MS = 55_000;

/** Heart-rate monitors and blood-pressure cuffs of any maker, over Bluetooth's standard profiles. */
@Injectable({ providedIn: 'root' })
export class StandardSensor implements DeviceInterface {
  readonly #bluetooth = inject(Bluetooth);
  #device?: WearableDevice;
  #services: readonly string[] = [];
  /** Fails the readings that are under way. */
  readonly #ended = new Set<(error: Error) => void>();
  readonly type = 'sensor';

  drives({ services, name }: BleDevice): boolean {
    // Of a paired device, its services are only known once it is connected.
    return services ? services.some((one) => HEALTH_SERVICES.includes(one)) : !!name;
  }

  async connect(device: WearableDevice, ended: () => void): Promise<void> {
    await this.#bluetooth.connect(device, () => {
      // Readings under way fail here at once instead of waiting for their time limit.
      for (const fail of this.#ended) fail(new Error('The connection has ended'));
      ended();
    });
    this.#services = await this.#bluetooth.servicesOf(device);
    this.#device = device;
    // A device accepted by its name alone may turn out to offer neither service; it is
    // disconnected before the error goes to the caller.
    if (this.deviceSupportsHR() || this.deviceSupportsBP()) return;
    await this.#bluetooth.disconnect(device);
    throw new Error('It measures neither heart rate nor blood pressure');
  }
  disconnectDevice(device: WearableDevice): Promise<void> {
    return this.#bluetooth.disconnect(device);
  }

  deviceSupportsHR(): boolean {
    return this.#services.includes(HEART_RATE[0]);
  }
  deviceSupportsBP(): boolean {
    return this.#services.includes(BLOOD_PRESSURE[0]);
  }
  getHR(): Promise<number> {
    return this.#next(HEART_RATE, heartRateIn);
  }
  getBP(): Promise<string> {
    return this.#next(BLOOD_PRESSURE, bloodPressureIn);
  }

  async getFirmwareAndBattery(): Promise<string> {
    // An absent service or a failed read gives '--', so one missing part still leaves the other:
    // '1.4.0 --%'.
    const ask = async (one: Characteristic, text: (data: DataView) => string) =>
      this.#services.includes(one[0]) ? this.#bluetooth.read(this.#device!, one).then(text, () => '--') : '--';
    const version = await ask(FIRMWARE, (data) => new TextDecoder().decode(data).replace(/\0|\s/g, '') || '--');
    return `${version} ${await ask(BATTERY, (data) => String(data.getUint8(0)))}%`;
  }

  /** The next figure that the device sends. */
  async #next<T>(of: Characteristic, figureIn: (data: DataView) => T | undefined): Promise<T> {
    const { promise, resolve, reject } = Promise.withResolvers<T>();
    const timer = setTimeout(() => reject(new Error('The device sent no reading')), READING_MS);
    this.#ended.add(reject);
    const listening = this.#bluetooth.listen(this.#device!, of, (data) => {
      const figure = figureIn(data);
      // Data without a figure keeps the wait going; once a figure has settled the promise, later
      // ones change nothing.
      if (figure !== undefined) resolve(figure);
    });
    try {
      // Waiting for both makes a failed subscription reject at once, not after 55 seconds.
      return (await Promise.all([promise, listening]))[0];
    } finally {
      clearTimeout(timer);
      this.#ended.delete(reject);
      // Chained on the promise, so that a subscription which completes only after the reading has
      // failed is still stopped. It isn't awaited and so doesn't delay the result.
      listening.then((stop) => stop()).catch(() => undefined);
    }
  }
}
