import { inject, Injectable } from '@angular/core';
import { Platform } from './platform.ts';

export interface BleDevice {
  /** Its address on Android; iOS and browsers make up an id of their own. */
  readonly id: string;
  readonly name?: string;
  readonly rssi?: number;
}

// A promise must not resolve to a plug-in, so the module is handed on whole.
const plugin = () => import('@capacitor-community/bluetooth-le');
const webBluetooth = () => (navigator as Navigator & { bluetooth?: object }).bluetooth;

/** Bluetooth LE. The installed app scans; most browsers only offer their picker. */
@Injectable({ providedIn: 'root' })
export class Bluetooth {
  readonly #platform = inject(Platform);

  get canScan(): boolean {
    return !this.#platform.isBrowserApp() || 'requestLEScan' in (webBluetooth() ?? {});
  }
  get hasPicker(): boolean {
    return !!webBluetooth();
  }

  /** Asks for the permission where needed; false also when that is refused. */
  async isOn(): Promise<boolean> {
    try {
      const { BleClient } = await plugin();
      await BleClient.initialize();
      return await BleClient.isEnabled();
    } catch {
      return false;
    }
  }

  /** Only the installed app learns of it. */
  async onSwitched(handler: (isOn: boolean) => void): Promise<void> {
    await (await plugin()).BleClient.startEnabledNotifications(handler);
  }

  /** Android asks in place; iOS can only be sent to its settings. */
  async requestOn(): Promise<void> {
    if (this.#platform.isBrowserApp()) return;
    const { BleClient } = await plugin();
    await (this.#platform.is('android') ? BleClient.requestEnable() : BleClient.openAppSettings());
  }

  /** Reports every device nearby until `stopScan`. */
  async startScan(found: (device: BleDevice) => void): Promise<void> {
    const { BleClient } = await plugin();
    await BleClient.requestLEScan({}, ({ device, localName, rssi }) =>
      found({ id: device.deviceId, name: localName ?? device.name, rssi }),
    );
  }
  async stopScan(): Promise<void> {
    await (await plugin()).BleClient.stopLEScan();
  }

  /** Lets the person choose among all devices; rejects when they choose none. */
  async pick(optionalServices: readonly string[]): Promise<BleDevice> {
    const { BleClient } = await plugin();
    await BleClient.initialize();
    const { deviceId, name } = await BleClient.requestDevice({ optionalServices: [...optionalServices] });
    return { id: deviceId, name };
  }
  async connect({ id }: BleDevice): Promise<void> {
    await (await plugin()).BleClient.connect(id);
  }
}
