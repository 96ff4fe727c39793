/*
 * Checks SyncDecisions with every service it injects replaced by a small stub, except the logger.
 * The stubs for the published files and the page list hand back what they were asked, so the
 * arguments that reach setIntialFolders also show which settings were requested. Tests steer the
 * outcome through localStorage, the shared build object and isBrowser, all of which are read at
 * the time of a call. Time is faked, so the delayed start takes no real waiting.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { ConfigurationService } from '../configuration/configuration-service.ts';
import { PublishedFiles } from '../configuration/published-files.ts';
import { BUILD_JSON } from '../environment.ts';
import { DeviceFiles } from '../platform/device-files.ts';
import { Platform } from '../platform/platform.ts';
import { PageCacheSettings } from './page-cache-settings.ts';
import { SyncDecisions } from './sync-decisions.ts';
import { SyncService } from './sync-service.ts';

const [setIntialFolders, keepSyncFlags] = [vi.fn(), vi.fn()];
/**
 * The service keeps a reference to this object, so a test can switch the build's consent after the
 * service was created.
 */
const build = { is_sync_enable: false };
let decisions: SyncDecisions;
let isBrowser: boolean;
const generalSettings = (is_offline_sync_enabled: boolean) =>
  localStorage.setItem(
    storageKeysEnum.GENERAL_SETTINGS,
    JSON.stringify({ rows: [{ configoption_json: { generalConfigOptions: { is_offline_sync_enabled } } }] }),
  );
/**
 * Gives the stored switch and the stored media base in that order, as strings: a false switch
 * reads 'false'.
 */
const kept = () =>
  [storageKeysEnum.IS_SYNC_ENABLED, storageKeysEnum.S3BUCKET_URL].map((key) => localStorage.getItem(key));

beforeEach(() => {
  vi.useFakeTimers();
  // Must come before the service is injected, because endPoint takes its first value from storage
  // on creation.
  localStorage.clear();
  setIntialFolders.mockClear();
  isBrowser = false;
  build.is_sync_enable = false;
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: BUILD_JSON, useValue: build },
      { provide: Platform, useValue: { ready: async () => undefined, isBrowserApp: () => isBrowser } },
      { provide: DeviceFiles, useValue: { dataFolder: async () => '/data/' } },
      { provide: PublishedFiles, useValue: { getDynamicJson: async (...asked: unknown[]) => asked } },
      {
        provide: ConfigurationService,
        useValue: { getAllPagesFromModuleManagerJSON: async (asked: unknown) => asked },
      },
      { provide: PageCacheSettings, useValue: { keepSyncFlags } },
      { provide: SyncService, useValue: { setIntialFolders } },
    ],
  });
  decisions = TestBed.inject(SyncDecisions);
});
afterEach(() => void vi.useRealTimers());

test('the switch needs a device and the consent of the enterprise or the build, and decides the media base', async () => {
  expect([await decisions.enterprisesyncEnabled(), ...kept()]).toEqual([false, 'false', '']);
  localStorage.setItem(storageKeysEnum.S3_URL, 'http://bucket/');
  generalSettings(true);
  // When sync is on, the base is "/" although a bucket address is stored; only the switched-off
  // cases below fall back to that address.
  expect([await decisions.enterprisesyncEnabled(), ...kept(), decisions.endPoint]).toEqual([true, 'true', '/', '/']);
  isBrowser = true;
  expect([await decisions.enterprisesyncEnabled(), ...kept(), decisions.endPoint]).toEqual([
    false,
    'false',
    'http://bucket/',
    'http://bucket/',
  ]);
  isBrowser = false;
  generalSettings(false);
  expect(await decisions.enterprisesyncEnabled()).toBe(false);
  build.is_sync_enable = true;
  expect(await decisions.enterprisesyncEnabled()).toBe(true);
});

test('ten seconds after the start a device syncs the selected enterprise, else the parent', async () => {
  const started = async () => {
    decisions.startSyncFromAws();
    // The async variant also lets pending promises settle, so the awaits inside the delayed run
    // finish before the mock is inspected.
    await vi.advanceTimersByTimeAsync(9_999);
    expect(setIntialFolders).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    // The calls are copied before the mock is cleared, so each start in a test is judged by its
    // own calls.
    const calls = [...setIntialFolders.mock.calls];
    setIntialFolders.mockClear();
    return calls;
  };
  // Neither a selected nor a parent enterprise is stored, so the run ends before it asks for a
  // folder.
  expect(await started()).toEqual([]);
  localStorage.setItem(storageKeysEnum.PARENT_ENTERPRISE_ID, '1');
  generalSettings(true);
  expect(await started()).toEqual([['/data/', 1, true, [1, 'module_manager', 'list', true]]]);
  // Without a connection, pages know by it which pictures the device holds.
  expect(keepSyncFlags).toHaveBeenCalledWith([1, 'module_manager', 'list', true]);
  localStorage.setItem(storageKeysEnum.SELECTED_ENTERPRISE, '3');
  generalSettings(false);
  // With sync off the call is still made, passing false, so that the sync service can record that
  // no complete copy is in use.
  expect(await started()).toEqual([['/data/', 3, false, [3, 'module_manager', 'list', true]]]);
  isBrowser = true;
  expect(await started()).toEqual([]);
});
