import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { HealthDeviceService } from '../../core/health/health-device-service.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { HeartRateListComponent } from './heart-rate-list.component.ts';

const readings = new Subject<[string, string]>();
const device = {
  connBLE: vi.fn(async () => true),
  getBLEHR: () => true,
  getCAMHR: () => false,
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
      {
        provide: UiUtilsService,
        useValue: { displayNotice: show, displayWarningMessage: show, displaytoastMessage: show },
      },
      {
        provide: TranslateService,
        useValue: { instant: (key: string, { value }: { value: string }) => `${key} ${value}` },
      },
    ],
  });
  list = TestBed.runInInjectionContext(() => new HeartRateListComponent());
});
afterEach(() => vi.useRealTimers());

test('a reading needs an enterprise and a device, and phones only have the camera', async () => {
  await list.bandclick();
  localStorage.setItem(storageKeysEnum.SELECTED_ENTERPRISE, '1');
  device.connBLE.mockResolvedValueOnce(false);
  await list.bandclick();
  await list.cameraClick();
  expect(shown).toEqual([
    'COMMON_VALIDATION_MESSAGES.VALID_ENTERPRISE_SELECTION',
    'COMMON_VALIDATION_MESSAGES.VALID_DEVICE_CONNECTION',
    'NEW_VARIABLES.CAMERA_FEATURE_IS_AVAILABLE_ONLY_IN_MOBILE_APP',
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
  expect([left(), shown]).toEqual([15, ['SHELL.HEART_RATE 72']]);

  const none = list.bandclick();
  await vi.advanceTimersByTimeAsync(15_000);
  await none;
  expect([left(), shown.length]).toEqual([15, 1]);
});
