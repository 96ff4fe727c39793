import { inject, Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { LoggerService } from '../../core/logger.ts';
import { Bluetooth, type BleDevice } from '../../core/platform/bluetooth.ts';

const MAXSCANTIME = 10_000;

const now = () => new Date().toISOString();

/** The app's one scan for Bluetooth LE devices, which all who look for one share. */
@Injectable({ providedIn: 'root' })
export class HealthDeviceService {
  readonly #bluetooth = inject(Bluetooth);
  readonly #logger = inject(LoggerService);
  #isScanning = false;
  #isWatching = false;

  /** Those of the current scan, in the order found. */
  devices: BleDevice[] = [];
  readonly bluetoothOK = signal(false);
  readonly subjectBLUETOOTH = new Subject<[time: string, state: 'on' | 'off']>();
  readonly subjectFOUNDDEVICE = new Subject<[time: string, index: number]>();
  readonly subjectENDSCAN = new Subject<string>();

  /** Reports that it has started; what it finds, and its end, come on the streams. */
  forceScanBLEDevices(): true {
    if (!this.#isScanning) void this.#scan();
    return true;
  }

  async #scan(): Promise<void> {
    this.#isScanning = true;
    this.#log('Scanning for Bluetooth LE Devices');
    this.devices = [];
    try {
      this.#switched(await this.#bluetooth.isOn());
      if (!this.bluetoothOK()) return;
      if (!this.#isWatching) await this.#bluetooth.onSwitched((isOn) => this.#switched(isOn));
      this.#isWatching = true;
      await this.#bluetooth.startScan((device) => this.#discovered(device));
      await new Promise((resolve) => setTimeout(resolve, MAXSCANTIME));
      this.#log('Scan complete');
      await this.#bluetooth.stopScan();
    } catch (error) {
      this.#logger.setLoggerError('HealthDeviceService', 'forceScanBLEDevices', error);
    } finally {
      this.#isScanning = false;
      this.subjectENDSCAN.next(now());
    }
  }

  #discovered(device: BleDevice): void {
    const known = this.devices.findIndex(({ id }) => id === device.id);
    const index = known < 0 ? this.devices.length : known;
    this.devices[index] = device;
    this.subjectFOUNDDEVICE.next([now(), index]);
  }

  #switched(isOn: boolean): void {
    this.bluetoothOK.set(isOn);
    this.subjectBLUETOOTH.next([now(), isOn ? 'on' : 'off']);
  }

  #log(text: string): void {
    this.#logger.setLoggerInfo(1, 'HealthDeviceService', 'forceScanBLEDevices', text);
  }
}
