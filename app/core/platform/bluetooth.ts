import { inject, Injectable } from '@angular/core';
import { Platform } from './platform.ts';

export interface BleDevice {
  /** Its address on Android; iOS and browsers make up an id of their own. */
  readonly id: string;
  readonly name?: string;
  readonly rssi?: number;
  /** The services that it announces, as far as the platform tells. */
  readonly services?: readonly string[];
}

export type BluetoothState = 'on' | 'off' | 'refused' | 'missing';

/** Of a characteristic: its service's UUID and its own. */
export type Characteristic = readonly [service: string, characteristic: string];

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
  /** Whether a device of an earlier session can be connected without choosing it again. */
  get canReconnect(): boolean {
    return !this.#platform.isBrowserApp() || 'getDevices' in (webBluetooth() ?? {});
  }

  /** Asks for the permission where needed. */
  async state(): Promise<BluetoothState> {
    const { BleClient } = await plugin();
    try {
      await BleClient.initialize();
      return (await BleClient.isEnabled()) ? 'on' : 'off';
    } catch (error) {
      if (this.hasPicker && this.#platform.isBrowserApp()) return 'off';
      return /denied/i.test(String(error)) ? 'refused' : 'missing';
    }
  }
  async isOn(): Promise<boolean> {
    return (await this.state()) === 'on';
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
    await BleClient.requestLEScan({}, ({ device, localName, rssi, uuids }) =>
      found({ id: device.deviceId, name: localName ?? device.name, rssi, services: uuids }),
    );
  }
  async stopScan(): Promise<void> {
    await (await plugin()).BleClient.stopLEScan();
  }

  /** The phone's devices that a scan may not report: on iOS those connected with one of the services, else the paired. */
  async paired(services: readonly string[]): Promise<BleDevice[]> {
    if (this.#platform.isBrowserApp()) return [];
    const { BleClient } = await plugin();
    const isIos = this.#platform.is('ios');
    const devices = await (isIos ? BleClient.getConnectedDevices([...services]) : BleClient.getBondedDevices());
    return devices.map(({ deviceId, name }) => ({ id: deviceId, name, services: isIos ? services : undefined }));
  }

  /** Lets the person choose among the devices with one of the services, or all; rejects when they choose none. */
  async pick(optionalServices: readonly string[], services: readonly string[] = []): Promise<BleDevice> {
    const { BleClient } = await plugin();
    await BleClient.initialize();
    const { deviceId, name } = await BleClient.requestDevice({
      services: [...services],
      optionalServices: [...optionalServices],
    });
    return { id: deviceId, name };
  }

  /** Calls back when the connection ends, whoever ends it. */
  async connect({ id }: BleDevice, ended?: () => void): Promise<void> {
    const { BleClient } = await plugin();
    await BleClient.initialize();
    // The platforms only know devices that they have met since the start.
    if (!this.#platform.is('android')) await BleClient.getDevices([id]).catch(() => undefined);
    await BleClient.connect(id, ended);
  }
  async disconnect({ id }: BleDevice): Promise<void> {
    await (await plugin()).BleClient.disconnect(id);
  }

  /** The UUIDs of what the connected device offers. */
  async servicesOf({ id }: BleDevice): Promise<string[]> {
    return (await (await plugin()).BleClient.getServices(id)).map(({ uuid }) => uuid);
  }
  async read({ id }: BleDevice, [service, characteristic]: Characteristic): Promise<DataView> {
    return (await plugin()).BleClient.read(id, service, characteristic);
  }
  /** Resolves with a function that ends it. */
  async listen(
    { id }: BleDevice,
    [service, characteristic]: Characteristic,
    handler: (value: DataView) => void,
  ): Promise<() => Promise<void>> {
    const { BleClient } = await plugin();
    await BleClient.startNotifications(id, service, characteristic, handler);
    return () => BleClient.stopNotifications(id, service, characteristic);
  }
}
