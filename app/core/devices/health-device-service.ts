import { computed, inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { deviceEventsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import {
  type BandSyncReading,
  emptySeries,
  type HealthTimeSeries,
  isSeries,
  withReadings,
} from '../../../domain/health/band-series.ts';
import { connectedDevice, type ConnectedDevice } from '../../../domain/health/connected-device.ts';
import type { ReadingKind } from '../../../domain/health/reading-kinds.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { LocalStorageUtils, stored } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { tellParentWindow } from '../navigation/parent-window.ts';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { type BleDevice, Bluetooth } from '../platform/bluetooth.ts';
import { DeviceStorage } from '../platform/device-storage.ts';
import { Platform } from '../platform/platform.ts';
import { Collections } from '../rest/collections.ts';
import { session } from '../session/session.ts';
import { demoDevice, demoRecord } from './demo-device.ts';
import {
  type DeviceInterface,
  NO_DEVICE,
  STATECONNECTED,
  STATEDISCONNECTED,
  STATERECONNECTING,
  type WearableDevice,
} from './device-interface.ts';
import { heartbeat } from './heartbeat.ts';
import { ReadingRecorder } from './reading-recorder.ts';
import { FURTHER_SERVICES, HEALTH_SERVICES, StandardSensor } from './standard-sensor.ts';
import { wristband } from './wristband.ts';

const MAXSCANTIME = 10_000;
const BLEHRINTERVAL = 60_000;
/** Longer than any measurement. */
const MAXSPINNERTIMER = 60_000;
/** How long the camera measures, and its frames in a second. */
export const CAMSECONDS = 15;
const CAMFPS = 30;

const CAMHRSPINNER = 'CAMHR';
const BLEHRSPINNER = 'BLEHR';
const BLEBPSPINNER = 'BLEBP';
const BLESCANSPINNER = 'BLESCAN';
type Spinner = typeof CAMHRSPINNER | typeof BLEHRSPINNER | typeof BLEBPSPINNER | typeof BLESCANSPINNER;

const PERSISTEDDEVKEY = 'wearable';
const SERIES = 'health_series';

const now = () => new Date().toISOString();
/** Of the signed-in person, since others may use the same phone. */
const ofPerson = (name: string) => `${name}_${session.me}`;

/** The app's one link to health devices: wearables over Bluetooth, and the phone's camera. */
@Injectable({ providedIn: 'root' })
export class HealthDeviceService {
  readonly #bluetooth = inject(Bluetooth);
  readonly #platform = inject(Platform);
  readonly #storage = inject(DeviceStorage);
  readonly #recorder = inject(ReadingRecorder);
  readonly #details = inject(Collections).of(connectedDevice);
  readonly #logger = inject(LoggerService);
  readonly #notices = inject(UiUtilsService);
  readonly #translate = inject(TranslateService);

  /** The first that drives a found device gets it. */
  readonly supportedDevices: readonly DeviceInterface[] = [inject(StandardSensor), wristband, demoDevice];
  #current?: DeviceInterface;
  #isScanning = false;
  #isFollowing = false;
  #polling?: ReturnType<typeof setInterval>;
  #spinnerTimer?: ReturnType<typeof setTimeout>;

  /** Those of the current scan, in the order found. */
  readonly devices = signal<readonly WearableDevice[]>([]);
  readonly bluetoothOK = signal(false);
  /** Also one that has been disconnected since. */
  readonly connectedDevice = signal(NO_DEVICE);
  readonly deviceIsConnected = computed(() => this.connectedDevice().state === STATECONNECTED);
  readonly deviceSupportsHR = computed(() => !!this.connectedDevice().type && this.#current!.deviceSupportsHR());
  readonly deviceSupportsBP = computed(() => !!this.connectedDevice().type && this.#current!.deviceSupportsBP());
  /** Whether the device counts steps, and so fills the series. */
  readonly deviceSyncs = computed(() => !!this.connectedDevice().type && !!this.#current!.startSync);

  readonly lastCAMHR = signal<number | '--'>('--');
  readonly lastBLEHR = signal<number | '--'>('--');
  readonly lastBLEBP = signal<string>('--');
  /** The version, the battery's percentage and, if known, "1" while it is charging: "1.4.0 85% 1". */
  readonly lastBLEFWBATT = signal('');
  readonly healthTimeSeriesData = signal(emptySeries());

  readonly #spinner = signal<Spinner | undefined>(undefined);
  readonly showCAMSpinner = computed(() => this.#spinner() === CAMHRSPINNER);
  readonly showBLEHRSpinner = computed(() => this.#spinner() === BLEHRSPINNER);
  readonly showBLEBPSpinner = computed(() => this.#spinner() === BLEBPSPINNER);
  readonly showBLESCANSpinner = computed(() => this.#spinner() === BLESCANSPINNER);

  readonly subjectBLUETOOTH = new Subject<[time: string, state: 'on' | 'off']>();
  readonly subjectCAMHR = new Subject<[time: string, value: string]>();
  readonly subjectSTARTBLEHR = new Subject<string>();
  readonly subjectBLEHR = new Subject<[time: string, value: string]>();
  readonly subjectBLEBP = new Subject<[time: string, value: string]>();
  readonly subjectFOUNDDEVICE = new Subject<[time: string, index: number]>();
  readonly subjectCONNDEVICE = new Subject<string>();
  readonly subjectCONNDEVEXISTS = new Subject<string>();
  readonly subjectENDSCAN = new Subject<string>();
  readonly subjectBLEFWBATT = new Subject<[time: string, text: string]>();
  readonly subjectDATAPUBLISH = new Subject<'bandClick'>();

  /** Settles once the device of the last time is connected again, or can't be. */
  readonly restored: Promise<void>;

  constructor() {
    this.initHealthTimeSeriesData(stored(ofPerson(SERIES)));
    this.restored = this.getDeviceFromStorageAndConnect();
  }

  initHealthTimeSeriesData(text?: string): void {
    let kept: HealthTimeSeries | undefined;
    try {
      kept = text ? (JSON.parse(text) as HealthTimeSeries) : undefined;
    } catch (error) {
      this.#failed('initHealthTimeSeriesData')(error);
    }
    this.#setSeries(isSeries(kept) ? kept : emptySeries());
  }

  /** Tells whether Bluetooth is on, from now on too. The installed app may ask for the permission. */
  async setBluetoothStateHandler(): Promise<void> {
    const state = await this.#bluetooth.state();
    this.#setBluetoothOK(state === 'on');
    if (this.#isFollowing || (state !== 'on' && state !== 'off')) return;
    this.#isFollowing = true;
    await this.#bluetooth.onSwitched((isOn) => {
      this.#setBluetoothOK(isOn);
      if (isOn) return void this.getDeviceFromStorageAndConnect();
      if (this.#isTaken()) this.#ended(this.connectedDevice());
      this.connectedDevice.set(NO_DEVICE);
    });
  }

  /** Has Bluetooth switched on where that is possible, and says why it can't be used. */
  async checkBluetoothDetailed(): Promise<boolean> {
    let state = await this.#bluetooth.state();
    if (state === 'off') {
      await this.#bluetooth.requestOn().catch(this.#failed('checkBluetoothDetailed'));
      state = await this.#bluetooth.state();
    }
    this.#setBluetoothOK(state === 'on');
    if (state !== 'on') this.#notices.displayWarningMessage(`HEALTH_DEVICES.BLUETOOTH_${state.toUpperCase()}`);
    return state === 'on';
  }

  async getDeviceFromStorageAndConnect(): Promise<void> {
    try {
      const text = await this.#storage.get(ofPerson(PERSISTEDDEVKEY));
      if (!text || !this.#bluetooth.canReconnect || this.#isTaken()) return;
      const device = JSON.parse(text) as WearableDevice;
      this.#current = this.#interfaceOf(device);
      await this.setBluetoothStateHandler();
      if (this.#current && this.bluetoothOK() && !this.#isTaken()) await this.connBLE(device, true);
    } catch (error) {
      this.#failed('getDeviceFromStorageAndConnect')(error);
    }
  }

  /** Reports that it has started; what it finds, and its end, come on the streams. */
  forceScanBLEDevices(): true {
    if (!this.#isScanning) void this.#scan();
    return true;
  }

  /** A scan that the person asks for; a browser lets them choose a device instead, which is then connected. */
  async scanBLEDevices(): Promise<boolean> {
    if (this.checkIfAnySpinnerOn() || !(await this.checkBluetoothDetailed())) return false;
    if (!this.#platform.isBrowserApp()) return this.forceScanBLEDevices();
    return this.#pickDevice();
  }

  /** The connected device, else the last one or, in a browser, one that the person chooses now. */
  async reachDevice(): Promise<boolean> {
    if (this.deviceIsConnected()) return true;
    if (this.#isTaken()) return false;
    if (this.#current && this.#current !== demoDevice) return this.connBLE(this.connectedDevice());
    return this.#platform.isBrowserApp() && (await this.checkBluetoothDetailed()) && this.#pickDevice();
  }

  checkAndAddDevice(device: WearableDevice): false {
    if (!this.devices().some(({ id }) => id === device.id)) this.devices.update((all) => [...all, device]);
    this.subjectFOUNDDEVICE.next([now(), this.devices().length - 1]);
    return false;
  }

  getConnectedDevices(): void {
    for (const one of this.supportedDevices)
      one.getConnectedDevice?.().then((device) => {
        if (!device || this.#isTaken()) return;
        this.#current = one;
        this.#connected({ ...device, type: one.type, state: STATECONNECTED });
      }, this.#failed('getConnectedDevices'));
  }

  async deviceSelected(device: WearableDevice): Promise<boolean> {
    if (this.#isTaken()) {
      this.subjectCONNDEVEXISTS.next(now());
      this.#warn('DISCONNECT_FIRST', { name: this.connectedDevice().name });
      return false;
    }
    this.#current = this.#interfaceOf(device);
    return !!this.#current && this.connBLE(device);
  }

  /** Connects it with the current interface. `isQuiet` when the person has not asked for it. */
  async connBLE(device: WearableDevice, isQuiet = false): Promise<boolean> {
    const driver = this.#current!;
    const isWanted = () => this.connectedDevice().id === device.id && this.#isTaken();
    this.connectedDevice.set({ ...device, state: STATERECONNECTING });
    try {
      await driver.connect(device, () => isWanted() && this.#ended(device));
      if (!isWanted()) {
        await driver.disconnectDevice(device);
        return false;
      }
    } catch (error) {
      this.#failed('connBLE')(error);
      if (!isWanted()) return false;
      this.connectedDevice.set({ ...device, state: STATEDISCONNECTED });
      this.subjectCONNDEVICE.next(now());
      if (!isQuiet) this.#warn('NOT_CONNECTED', { name: device.name });
      return false;
    }
    this.#connected({ ...device, state: STATECONNECTED });
    if (driver !== demoDevice)
      this.#storage.set(ofPerson(PERSISTEDDEVKEY), JSON.stringify(device)).catch(this.#failed('connBLE'));
    return true;
  }

  /** Disconnects the device, or connects it again when it is disconnected. */
  disconnectDevice({ id }: WearableDevice): boolean {
    const device = this.connectedDevice();
    if (id !== device.id) this.#failed('disconnectDevice')(id);
    const driver = this.#current;
    if (!driver || !device.type) return false;
    this.stopAllSpinners();
    if (device.state === STATEDISCONNECTED) void this.connBLE(device);
    else {
      this.connectedDevice.set({ ...device, state: STATEDISCONNECTED });
      this.lastBLEHR.set('--');
      this.clearBleHrInterval();
      driver.disconnectDevice(device).catch(this.#failed('disconnectDevice'));
      // It would come back by itself otherwise.
      this.#storage.remove(ofPerson(PERSISTEDDEVKEY)).catch(this.#failed('disconnectDevice'));
    }
    this.subjectCONNDEVICE.next(now());
    return true;
  }

  /** False when no reading can be taken now. With the origin `DEVICE_DETECT`, "bandClick" follows the reading. */
  getBLEHR(origin?: string): boolean {
    if (this.checkIfAnySpinnerOn() || !this.deviceIsConnected() || !this.deviceSupportsHR()) return false;
    if (this.#isSwitchedOff('HR')) return false;
    this.startSpinner(BLEHRSPINNER);
    this.subjectSTARTBLEHR.next(now());
    void this.#read('HR', this.#current!.getHR(), (value) => {
      this.lastBLEHR.set(value);
      if (origin === deviceEventsEnum.DEVICE_DETECT && value !== '--') this.subjectDATAPUBLISH.next('bandClick');
      this.subjectBLEHR.next([now(), String(value)]);
    });
    return true;
  }
  /** Renews the last heart rate for a page that follows it, without a message or a record. */
  async renewBLEHR(): Promise<void> {
    if (this.#spinner() || !this.deviceIsConnected() || !this.deviceSupportsHR()) return;
    if (this.#recorder.off().includes('HR')) return;
    this.startSpinner(BLEHRSPINNER);
    this.lastBLEHR.set(await this.#current!.getHR().catch(() => '--' as const));
    this.stopAllSpinners();
  }
  getBLEBP(): boolean {
    if (this.checkIfAnySpinnerOn() || !this.deviceIsConnected() || !this.deviceSupportsBP()) return false;
    if (this.#isSwitchedOff('BPM')) return false;
    this.startSpinner(BLEBPSPINNER);
    void this.#read('BPM', this.#current!.getBP(), (value) => {
      this.lastBLEBP.set(value);
      this.subjectBLEBP.next([now(), value]);
    });
    return true;
  }

  setBleHrInterval(period = BLEHRINTERVAL): void {
    this.clearBleHrInterval();
    this.lastBLEHR.set('--');
    this.#polling = setInterval(() => {
      this.getBLEHR();
      this.#tell('CHECKING_HR', { period });
    }, period);
    this.#tell('CHECKING_HR_INITIATED', { period });
  }
  clearBleHrInterval(): void {
    clearInterval(this.#polling);
  }

  /** Merges what a wristband has kept. */
  bleSyncSuccessCallback(text: string): void {
    try {
      this.#setSeries(withReadings(this.healthTimeSeriesData(), JSON.parse(text) as BandSyncReading, Date.now()));
    } catch (error) {
      this.#failed('bleSyncSuccessCallback')(error);
    }
  }

  /** False, and the person is told, where the camera can't measure now. */
  getCAMHR(): boolean {
    if (!this.#platform.isHandheld() || this.#platform.isBrowserApp()) {
      this.#notices.displayWarningMessage('NEW_VARIABLES.CAMERA_FEATURE_IS_AVAILABLE_ONLY_IN_MOBILE_APP');
      return false;
    }
    if (this.checkIfAnySpinnerOn() || this.#isSwitchedOff('HR')) return false;
    this.#tell('PLACE_FINGER');
    this.startSpinner(CAMHRSPINNER);
    heartbeat.take(
      { seconds: CAMSECONDS, fps: CAMFPS },
      (value) => this.camSuccessCallback(value),
      (error) => this.camErrorCallback(error),
    );
    return true;
  }
  camSuccessCallback(value: number): void {
    const time = now();
    LocalStorageUtils.storeValue(storageKeysEnum.CAMHR, value);
    LocalStorageUtils.storeValue(storageKeysEnum.CAMHR_LASTDATE, time);
    tellParentWindow('bpm-event');
    this.subjectCAMHR.next([time, String(value)]);
    this.lastCAMHR.set(value);
    this.stopAllSpinners();
    this.#log('camSuccessCallback', `CAMHR:${value}`);
    this.#tell('HR_READING', { value });
    const camera = { ...NO_DEVICE, type: 'camera', name: this.#translate.instant('HEALTH_DEVICES.CAMERA') as string };
    void this.#recorder.record('HR', camera, value);
  }
  camErrorCallback(error: unknown): void {
    this.stopAllSpinners();
    this.#failed('camErrorCallback')(error);
    this.#warn((error as Error | undefined)?.name === 'NotAllowedError' ? 'CAMERA_REFUSED' : 'NO_PULSE');
  }

  startSpinner(kind: Spinner): void {
    this.#spinner.set(kind);
    clearTimeout(this.#spinnerTimer);
    this.#spinnerTimer = setTimeout(() => this.stopAllSpinners(), MAXSPINNERTIMER);
  }
  stopAllSpinners(): void {
    this.#spinner.set(undefined);
  }
  /** Tells what is under way. */
  checkIfAnySpinnerOn(): boolean {
    const kind = this.#spinner();
    if (kind) this.#warn(`WAIT_${kind}`);
    return !!kind;
  }

  /** Reads which readings the enterprise takes. Until then, all can be taken. */
  learnSettings(): void {
    this.#recorder.learn().catch(this.#failed('learnSettings'));
  }
  /** Tells so. */
  #isSwitchedOff(kind: ReadingKind): boolean {
    const isOff = this.#recorder.off().includes(kind);
    if (isOff) this.#warn('SWITCHED_OFF');
    return isOff;
  }

  /** It only shows how a device is connected. */
  addDemoDevice(): void {
    this.checkAndAddDevice(demoRecord(this.#translate.instant('HEALTH_DEVICES.DEMO') as string));
  }

  /** Remembers that the person uses the device. */
  saveDeviceData(details: Omit<ConnectedDevice, keyof StoredRecord>): Promise<ConnectedDevice> {
    return this.#details.create(details);
  }

  async #scan(): Promise<void> {
    this.#isScanning = true;
    const failed = this.#failed('forceScanBLEDevices');
    this.#log('forceScanBLEDevices', 'Scanning for Bluetooth LE Devices');
    this.devices.set([]);
    this.startSpinner(BLESCANSPINNER);
    try {
      await this.setBluetoothStateHandler();
      if (!this.bluetoothOK()) return;
      const found = (device: BleDevice) => this.checkAndAddDevice(this.#recordOf(device));
      this.#bluetooth.paired(HEALTH_SERVICES).then((devices) => devices.forEach(found), failed);
      this.getConnectedDevices();
      await this.#bluetooth.startScan(found);
      await new Promise((resolve) => setTimeout(resolve, MAXSCANTIME));
      this.#log('forceScanBLEDevices', 'Scan complete');
      await this.#bluetooth.stopScan();
    } catch (error) {
      failed(error);
    } finally {
      this.#isScanning = false;
      this.stopAllSpinners();
      this.subjectENDSCAN.next(now());
    }
  }

  async #pickDevice(): Promise<boolean> {
    const device = await this.#bluetooth.pick(FURTHER_SERVICES, HEALTH_SERVICES).catch((error: unknown) => {
      // Who closes the picker knows that they chose none.
      if (!/cancel/i.test(String(error))) this.#warn('BLUETOOTH_REFUSED');
    });
    if (!device) return false;
    const record = this.#recordOf(device);
    this.checkAndAddDevice(record);
    return this.deviceSelected(record);
  }

  #recordOf(found: BleDevice): WearableDevice {
    const type = this.supportedDevices.find((one) => one.drives(found))?.type ?? '';
    return { type, name: found.name ?? '', id: found.id, rssi: found.rssi, state: '' };
  }
  #interfaceOf({ type }: WearableDevice): DeviceInterface | undefined {
    return this.supportedDevices.find((one) => one.type === type);
  }
  #isTaken(): boolean {
    return [STATECONNECTED, STATERECONNECTING].includes(this.connectedDevice().state);
  }

  #connected(device: WearableDevice): void {
    this.connectedDevice.set(device);
    this.learnSettings();
    this.subjectCONNDEVICE.next(now());
    this.lastBLEFWBATT.set('');
    this.#current!.getFirmwareAndBattery?.().then((text) => {
      this.lastBLEFWBATT.set(text);
      this.subjectBLEFWBATT.next([now(), text]);
    }, this.#failed('getFirmwareAndBattery'));
    this.#current!.startSync?.((text) => this.bleSyncSuccessCallback(text));
  }
  /** The device, or the distance to it, has ended the connection. */
  #ended(device: WearableDevice): void {
    this.connectedDevice.set({ ...device, state: STATEDISCONNECTED });
    this.lastBLEHR.set('--');
    this.subjectCONNDEVICE.next(now());
    this.#warn('CONNECTION_ENDED', { name: device.name });
  }

  async #read<T extends number | string>(
    kind: 'HR' | 'BPM',
    reading: Promise<T>,
    publish: (value: T | '--') => void,
  ): Promise<void> {
    const device = this.connectedDevice();
    try {
      const value = await reading;
      const { type, name, id } = device;
      this.bleSyncSuccessCallback(JSON.stringify({ type, name, id, [kind === 'HR' ? 'hr' : 'bp']: value }));
      void this.#recorder.record(kind, device, value);
      publish(value);
      this.#tell(kind === 'HR' ? 'HR_READING' : 'BP_READING', { value: String(value).replace(':', '/') });
    } catch (error) {
      publish('--');
      this.#failed(kind === 'HR' ? 'getBLEHR' : 'getBLEBP')(error);
      if (this.deviceIsConnected()) this.#warn('NO_READING', { name: device.name });
    } finally {
      this.stopAllSpinners();
    }
  }

  #setBluetoothOK(isOn: boolean): void {
    this.bluetoothOK.set(isOn);
    this.subjectBLUETOOTH.next([now(), isOn ? 'on' : 'off']);
  }
  #setSeries(series: HealthTimeSeries): void {
    this.healthTimeSeriesData.set(series);
    LocalStorageUtils.storeValue(ofPerson(SERIES), series);
  }

  #tell(text: string, values?: object): void {
    this.#notices.displaytoastMessage(this.#translate.instant(`HEALTH_DEVICES.${text}`, values) as string);
  }
  #warn(text: string, values?: object): void {
    this.#notices.displayWarningMessage(this.#translate.instant(`HEALTH_DEVICES.${text}`, values) as string);
  }
  #log(operation: string, text: string): void {
    this.#logger.setLoggerInfo(1, 'HealthDeviceService', operation, text);
  }
  #failed(operation: string) {
    return (error: unknown) => this.#logger.setLoggerError('HealthDeviceService', operation, error);
  }
}
