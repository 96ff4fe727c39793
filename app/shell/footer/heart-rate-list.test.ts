import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { HealthDeviceService } from '../../core/devices/health-device-service.ts';
import { HeartRateListComponent } from './heart-rate-list.component.ts';

const readings = new Subject<[string, string]>();
const device = {
  reachDevice: vi.fn(async () => true),
  deviceSupportsHR: () => true,
  getBLEHR: () => true,
  getCAMHR: () => true,
  subjectBLEHR: readings,
  subjectCAMHR: readings,
};
let shown: string[];
let list: HeartRateListComponent;

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  shown = [];
  const show = (text: string) => void shown.push(text);
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: HealthDeviceService, useValue: device },
      { provide: UiUtilsService, useValue: { displayNotice: show } },
    ],
  });
  list = TestBed.runInInjectionContext(() => new HeartRateListComponent());
});
afterEach(() => vi.useRealTimers());

test('a reading needs an enterprise and a device', async () => {
  await list.bandclick();
  localStorage.setItem(storageKeysEnum.SELECTED_ENTERPRISE, '1');
  device.reachDevice.mockResolvedValueOnce(false);
  await list.bandclick();
  expect(shown).toEqual([
    'COMMON_VALIDATION_MESSAGES.VALID_ENTERPRISE_SELECTION',
    'COMMON_VALIDATION_MESSAGES.VALID_DEVICE_CONNECTION',
  ]);
});

test('the seconds count down until the reading is there, or until it has taken too long', async () => {
  localStorage.setItem(storageKeysEnum.SELECTED_ENTERPRISE, '1');
  const left = () => (list as unknown as { bandClickTimer(): number }).bandClickTimer();
  const reading = list.bandclick();
  await vi.advanceTimersByTimeAsync(3000);
  expect(left()).toBeLessThan(13);
  readings.next(['now', '72']);
  await reading;
  expect(left()).toBe(15);

  const none = list.bandclick();
  await vi.advanceTimersByTimeAsync(15_000);
  await none;
  expect(left()).toBe(15);
});
