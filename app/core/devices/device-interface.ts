import type { BleDevice } from '../platform/bluetooth.ts';

export const STATECONNECTED = 'connected';
export const STATERECONNECTING = 'reconnecting';
export const STATEDISCONNECTED = 'disconnected';

export interface WearableDevice {
  /** Selects the interface that drives it; empty for what isn't a health device. */
  readonly type: string;
  readonly name: string;
  readonly id: string;
  readonly rssi?: number;
  readonly state: '' | typeof STATECONNECTED | typeof STATERECONNECTING | typeof STATEDISCONNECTED;
}

export const NO_DEVICE: WearableDevice = { type: '', name: '', id: '', state: '' };

/** How one type of device is driven. The device service keeps which device it is, and its state. */
export interface DeviceInterface {
  readonly type: string;
  /** Whether a device that was found is of this type. */
  drives(found: BleDevice): boolean;
  /** A device of this type that the phone is connected with already. */
  getConnectedDevice?(): Promise<{ name: string; id: string } | undefined>;

  /** `ended` is called when the connection ends by itself. */
  connect(device: WearableDevice, ended: () => void): Promise<void>;
  disconnectDevice(device: WearableDevice): Promise<void>;
  /** Of the connected device. */
  deviceSupportsHR(): boolean;
  deviceSupportsBP(): boolean;
  /** One reading each: beats per minute, and systolic and diastolic with a colon between. */
  getHR(): Promise<number>;
  getBP(): Promise<string>;
  /** The version, the battery's percentage and, if known, "1" while it is charging: "1.4.0 85% 1". */
  getFirmwareAndBattery?(): Promise<string>;
  /** Hands on what the device has kept, as the JSON text of a `BandSyncReading`. */
  startSync?(received: (text: string) => void): void;
}
