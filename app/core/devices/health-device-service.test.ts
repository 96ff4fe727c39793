import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { ConfigurationService } from '../configuration/configuration-service.ts';
import { LoggerService } from '../logger.ts';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { type BleDevice, Bluetooth } from '../platform/bluetooth.ts';
import { DeviceStorage } from '../platform/device-storage.ts';
import { Platform } from '../platform/platform.ts';
import { Collections } from '../rest/collections.ts';
import { HealthDeviceService } from './health-device-service.ts';

const uuid = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`;
const strap: BleDevice = { id: 'AA', name: 'Strap', services: [uuid('180d')] };
const beacon: BleDevice = { id: 'BB', name: 'Hall', services: [] };

/** The radio with one heart-rate strap nearby. */
let radio: {
  found: (device: BleDevice) => void;
  ended: () => void;
  switched: (isOn: boolean) => void;
  send: (...bytes: number[]) => void;
};
let shown: string[];
let sent: { wellness_element: { wellness_element_name: string }; value: unknown; source: unknown }[];
let elements: { _id: number; wellness_element_name: string }[];
let settings: {
  wellness_element: { wellness_element_id: number };
  settings?: { data_sync_frequency_in_sec: number };
  is_enabled: boolean;
}[];
let renewed: [id: number, value: unknown][];
let codes: { lookup_id: number; lookup_name: string }[];
let memory: Map<string, string>;

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  const user = {
    user_profile_id: 7,
    enterprise: { enterprise_id: 1, enterprise_name: 'Ridge School', short_name: 'Ridge' },
  };
  localStorage.setItem(storageKeysEnum.USER, JSON.stringify(user));
  radio = { found: () => undefined, ended: () => undefined, switched: () => undefined, send: () => undefined };
  shown = [];
  sent = [];
  elements = [
    { _id: 1, wellness_element_name: 'Steps' },
    { _id: 2, wellness_element_name: 'Heart Rate' },
  ];
  settings = [];
  renewed = [];
  codes = [
    { lookup_id: 5, lookup_name: 'MANUAL' },
    { lookup_id: 6, lookup_name: 'AUTOMATED' },
  ];
  memory = new Map();
  const show = (text: string) => void shown.push(text.replace('HEALTH_DEVICES.', ''));
  const bluetooth = {
    canReconnect: true,
    state: async () => 'on',
    isOn: async () => true,
    onSwitched: async (handler: (isOn: boolean) => void) => void (radio.switched = handler),
    paired: async () => [strap],
    startScan: async (found: (device: BleDevice) => void) => void (radio.found = found),
    stopScan: async () => undefined,
    connect: async (_device: BleDevice, ended: () => void) => void (radio.ended = ended),
    disconnect: async () => radio.ended(),
    servicesOf: async () => strap.services,
    listen: async (_device: BleDevice, _of: unknown, handler: (data: DataView) => void) => {
      radio.send = (...bytes) => handler(new DataView(Uint8Array.from(bytes).buffer));
      return async () => undefined;
    },
  };
  const provide = (token: unknown, useValue: object) => ({ provide: token, useValue });
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provide(Bluetooth, bluetooth),
      provide(Platform, { isBrowserApp: () => false, isHandheld: () => true }),
      provide(DeviceStorage, {
        get: async (key: string) => memory.get(key),
        set: async (key: string, value: string) => void memory.set(key, value),
        remove: async (key: string) => void memory.delete(key),
      }),
      provide(Collections, {
        of: ({ path }: { path: string }) => ({
          list: async () => ({ rows: path === 'wellnesselements' ? elements : settings }),
          create: async (record: never) => ({ _id: sent.push(record) }),
          update: async (id: number, { value }: { value: unknown }) => ({ _id: renewed.push([id, value]) }),
        }),
      }),
      provide(ConfigurationService, { lookupOptions: async () => codes }),
      provide(LoggerService, { setLoggerInfo: () => undefined, setLoggerError: () => undefined }),
      provide(UiUtilsService, { displaytoastMessage: show, displayWarningMessage: show }),
      provide(TranslateService, { instant: (key: string) => key }),
    ],
  });
});
afterEach(() => vi.useRealTimers());

const settled = () => vi.advanceTimersByTimeAsync(0);

async function connected(): Promise<HealthDeviceService> {
  const service = TestBed.inject(HealthDeviceService);
  service.forceScanBLEDevices();
  await settled();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await service.deviceSelected(service.devices()[0]!)).toBe(true);
  return service;
}

test('a scan lists each device once, and tells health devices from others', async () => {
  const service = TestBed.inject(HealthDeviceService);
  const reports: number[] = [];
  service.subjectFOUNDDEVICE.subscribe(([, index]) => reports.push(index));
  service.forceScanBLEDevices();
  expect(service.showBLESCANSpinner()).toBe(true);
  await settled();
  for (const device of [strap, beacon, strap]) radio.found(device);
  expect(service.devices().map(({ id, type }) => [id, type])).toEqual([
    ['AA', 'sensor'],
    ['BB', ''],
  ]);
  expect(reports).toEqual([0, 0, 1, 1]);
  expect(service.getBLEHR()).toBe(false);
  expect(shown).toEqual(['WAIT_BLESCAN']);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(service.checkIfAnySpinnerOn()).toBe(false);
});

test('a heart rate is shown, kept for the boards and recorded for its element', async () => {
  const service = await connected();
  expect(service.getBLEHR()).toBe(true);
  await settled();
  // No contact with the skin yet.
  radio.send(0x04, 60);
  await settled();
  expect(service.lastBLEHR()).toBe('--');
  radio.send(0x06, 72);
  await settled();
  expect([service.lastBLEHR(), service.showBLEHRSpinner()]).toEqual([72, false]);
  expect(service.healthTimeSeriesData().HR[0]).toMatchObject({ deviceaddress: 'AA', value: 72 });
  expect(localStorage.getItem('wellness_element_Heart_Rate_value')).toBe('72');
  expect(sent).toMatchObject([
    {
      wellness_element: { wellness_element_id: 2, wellness_element_name: 'Heart Rate' },
      source: { source_name: 'Strap', source_type: 'sensor', source_id: 'AA' },
      entry_mode: { lookup_name: 'AUTOMATED' },
      value: 72,
    },
  ]);
});

test.for([
  ['without an element of its own', () => (elements = elements.slice(0, 1))],
  ['without an entry mode for devices', () => (codes = codes.slice(0, 1))],
] as const)('a reading %s is not recorded as something else', async ([, change]) => {
  change();
  const service = await connected();
  service.getBLEHR();
  await settled();
  radio.send(0, 72);
  await settled();
  expect([service.lastBLEHR(), sent]).toEqual([72, []]);
});

test('what the enterprise has switched off is not measured', async () => {
  settings = [{ wellness_element: { wellness_element_id: 2 }, is_enabled: false }];
  const service = await connected();
  await settled();
  expect([service.getBLEHR(), service.getCAMHR(), service.checkIfAnySpinnerOn()]).toEqual([false, false, false]);
  expect(shown).toEqual(['SWITCHED_OFF', 'SWITCHED_OFF']);
});

test('an element has one record in each interval, with the last of its readings', async () => {
  vi.setSystemTime(new Date().setHours(12));
  settings = [
    { wellness_element: { wellness_element_id: 2 }, settings: { data_sync_frequency_in_sec: 60 }, is_enabled: true },
  ];
  const service = await connected();
  for (const rate of [70, 71, 72]) {
    service.getBLEHR();
    await settled();
    radio.send(0, rate);
    await vi.advanceTimersByTimeAsync(25_000);
  }
  expect([sent.map(({ value }) => value), renewed]).toEqual([
    [70],
    [
      [1, 71],
      [1, 72],
    ],
  ]);
  service.getBLEHR();
  await settled();
  radio.send(0, 73);
  await settled();
  expect(sent.map(({ value }) => value)).toEqual([70, 73]);
});

test('a connection that is lost ends the reading without a figure, and says so', async () => {
  const service = await connected();
  const values: string[] = [];
  service.subjectBLEHR.subscribe(([, value]) => values.push(value));
  service.getBLEHR();
  await settled();
  radio.ended();
  await settled();
  expect([values, service.connectedDevice().state, shown]).toEqual([['--'], 'disconnected', ['CONNECTION_ENDED']]);
  expect([service.getBLEHR(), service.showBLEHRSpinner(), sent]).toEqual([false, false, []]);
});

test('without Bluetooth there is no device and no last figure, until it is on again', async () => {
  const service = await connected();
  service.getBLEHR();
  await settled();
  radio.send(0, 72);
  await settled();
  const states: string[] = [];
  service.subjectCONNDEVICE.subscribe(() => states.push(service.connectedDevice().state));
  radio.switched(false);
  radio.ended();
  expect([service.connectedDevice().id, service.lastBLEHR(), states]).toEqual(['', '--', ['disconnected']]);
  radio.switched(true);
  await settled();
  expect(service.connectedDevice()).toMatchObject({ id: 'AA', state: 'connected' });
});

test('one device at a time, which is remembered until the person disconnects it', async () => {
  const service = await connected();
  expect(await service.deviceSelected(service.devices()[0]!)).toBe(false);
  expect(shown).toEqual(['DISCONNECT_FIRST']);
  expect(memory.size).toBe(1);

  service.disconnectDevice(service.connectedDevice());
  await settled();
  expect([service.connectedDevice().state, memory.size, shown.length]).toEqual(['disconnected', 0, 1]);
  service.disconnectDevice(service.connectedDevice());
  await settled();
  expect([service.connectedDevice().state, memory.size]).toEqual(['connected', 1]);
});

test('the demonstration device has no readings and is not remembered', async () => {
  const service = TestBed.inject(HealthDeviceService);
  service.addDemoDevice();
  await service.deviceSelected(service.devices()[0]!);
  expect([service.deviceIsConnected(), service.deviceSupportsHR(), service.getBLEHR(), memory.size]).toEqual([
    true,
    false,
    false,
    0,
  ]);
});
