import { inject, Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import { Platform } from './platform.ts';

/** A wearable that sends heart-rate notifications. */
export interface Wearable {
  readonly name: string;
  readonly isConnected: () => boolean;
  /** The next reading, in beats per minute. */
  reading(): Promise<number>;
}

interface HeartBeat {
  take(options: { seconds: number; fps: number }): Promise<{ bpm: number }>;
}

/** The subset of Web Bluetooth used here; not every browser has it. */
interface Characteristic extends EventTarget {
  readonly value?: DataView;
  startNotifications(): Promise<Characteristic>;
}
interface BluetoothDevice {
  readonly name?: string;
  readonly gatt: {
    readonly connected: boolean;
    connect(): Promise<{
      getPrimaryService(name: string): Promise<{ getCharacteristic(name: string): Promise<Characteristic> }>;
    }>;
  };
}
interface Bluetooth {
  requestDevice(options: { filters: { services: string[] }[] }): Promise<BluetoothDevice>;
}

/** The first byte says whether the rate takes one byte or two. */
export const heartRateIn = (value: DataView): number =>
  value.getUint8(0) & 1 ? value.getUint16(1, true) : value.getUint8(1);

@Injectable({ providedIn: 'root' })
export class HeartRate {
  readonly #platform = inject(Platform);

  /** Lets the person choose a wearable nearby; nothing when there is none, or no Bluetooth. */
  async connect(): Promise<Wearable | undefined> {
    const { bluetooth } = navigator as Navigator & { bluetooth?: Bluetooth };
    try {
      const device = await bluetooth?.requestDevice({ filters: [{ services: ['heart_rate'] }] });
      if (!device) return undefined;
      const service = await (await device.gatt.connect()).getPrimaryService('heart_rate');
      const readings = await (await service.getCharacteristic('heart_rate_measurement')).startNotifications();
      return {
        name: device.name ?? '',
        isConnected: () => device.gatt.connected,
        reading: () =>
          new Promise((resolve) => {
            readings.addEventListener('characteristicvaluechanged', () => resolve(heartRateIn(readings.value!)), {
              once: true,
            });
          }),
      };
    } catch {
      return undefined;
    }
  }

  /** Only the installed app can measure with the camera. */
  get hasCamera(): boolean {
    return this.#platform.isHandheld() && !this.#platform.isBrowserApp();
  }
  async take(seconds: number, fps: number): Promise<number> {
    return (await registerPlugin<HeartBeat>('HeartBeat').take({ seconds, fps })).bpm;
  }
}
