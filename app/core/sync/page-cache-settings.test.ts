/*
 * Checks how a page's cache and sync flags are derived from published pages, role rights and
 * server records, and what is written back to local storage. The stubs answer from `pages` and
 * `serverRows`, which a test sets as it needs. One storage key serves two shapes:
 * `getCacheSettings` leaves a single object there, while `getSyncSettings` expects an array of
 * rows. Repeated calls matter, since a call compares dates with what an earlier one stored.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { ConfigOptionsService } from '../configuration/config-options-service.ts';
import { ConfigurationService, type PublishedPage } from '../configuration/configuration-service.ts';
import { PublishedFiles } from '../configuration/published-files.ts';
import { PageCacheSettings } from './page-cache-settings.ts';

/**
 * Both parameters can be left out: without a frequency the service falls back to 600 seconds, and
 * a missing date never counts as later.
 */
const sports = (lastSync?: string, frequency?: number) => ({
  module: { page_name: 'SPORTS' },
  cache_settings: { is_enabled: true },
  sync_settings: { is_enabled: true, is_publishable: false },
  page_configurations: { sync_config: { last_synced_date: lastSync }, cache_config: { cache_frequency: frequency } },
});
const rights = (enabled: boolean, mayCache: boolean) => ({
  SPORTS: { enabled, page_settings: { cache_settings: { setting_fields: { is_enabled: mayCache } } } },
});

let pages: object[];
/**
 * Undefined makes the server fail to answer: the stub's `slice` then throws inside an async
 * function, which rejects the promise.
 */
let serverRows: object[] | undefined;
let settings: PageCacheSettings;
const store = (key: string, value: object) => localStorage.setItem(key, JSON.stringify(value));
const kept = () => JSON.parse(localStorage.getItem(storageKeysEnum.SYNC_SETTINGS)!) as unknown;

beforeEach(() => {
  localStorage.clear();
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      {
        provide: PublishedFiles,
        useValue: { getDynamicJson: async () => ({ CORE: [{ module: { page_name: 'TEAMS' } }], PLAY: pages }) },
      },
      {
        provide: ConfigurationService,
        useValue: { getAllPagesFromModuleManagerJSON: async (json: object) => Object.values(json).flat() as unknown },
      },
      { provide: ConfigOptionsService, useValue: { getsyncSettingsData: async () => ({ rows: serverRows!.slice() }) } },
    ],
  });
  settings = TestBed.inject(PageCacheSettings);
});

test('a page is told to load anew when its data changed since it was last asked for', async () => {
  store(storageKeysEnum.ROLE_BY_PAGE_JSON, rights(true, true));
  // The server's own rows lie under the same key until the first page asks.
  store(storageKeysEnum.SYNC_SETTINGS, [{ page: { page_name: 'SPORTS' } }]);
  // An array has no `storageSyncDate`, so the first call finds no earlier date and forces a
  // refresh.
  pages = [sports('2026-12-01')];
  const first = {
    storageSyncDate: '2026-12-01',
    forceRefresh: true,
    syncEnabled: true,
    cacheEnabled: true,
    syncFreq: 600,
    publishEnabled: false,
  };
  expect(await settings.getCacheSettings('SPORTS')).toEqual(first);
  expect(kept()).toEqual(first);
  // The first call stored '2026-12-01', and an equal date is not later, so nothing is forced. The
  // next one, '2026-12-02', is greater as a string.
  expect(await settings.getCacheSettings('SPORTS')).toEqual({ ...first, forceRefresh: false });
  pages = [sports('2026-12-02', 60)];
  expect(await settings.getCacheSettings('SPORTS')).toMatchObject({ forceRefresh: true, syncFreq: 60 });
});

test.for([
  ['the role may not open the page', rights(false, true), 'SPORTS'],
  ['the role may not cache it', rights(true, false), 'SPORTS'],
  ['the enterprise does not have it', rights(true, true), 'EVENTS'],
] as const)('a page is not cached when %s', async ([, given, name]) => {
  store(storageKeysEnum.ROLE_BY_PAGE_JSON, given);
  pages = [sports('2026-12-01')];
  expect(await settings.getCacheSettings(name)).toEqual({});
  // The empty object is stored too, so the next permitted call finds no earlier date and forces a
  // refresh.
  expect(kept()).toEqual({});
});

test('the flags of the packaged settings and of the server rows have the same defaults', async () => {
  const none = { syncEnabled: false, syncFreq: 600, forceRefresh: false, publishEnabled: false };
  serverRows = [];
  // An object in place of the list is read as no rows at all, which gives the defaults instead of
  // an error.
  store(storageKeysEnum.SYNC_SETTINGS, { storageSyncDate: '2026-12-01' });
  expect([settings.getSyncSettingsForOffileApk('SPORTS'), await settings.getSyncSettings('SPORTS')]).toEqual([
    none,
    none,
  ]);
  settings.keepSyncFlags([sports(undefined, 30)] as unknown as PublishedPage[]);
  expect(settings.getSyncSettingsForOffileApk('SPORTS')).toEqual({ ...none, syncEnabled: true, syncFreq: 30 });
});

test('a newer date of the server is kept with the stored row; without an answer the row counts as it is', async () => {
  const row = {
    page: { page_name: 'SPORTS' },
    is_syncable: true,
    is_publishable: true,
    sync_frequency: 30,
    last_synced_date: '2026-12-01',
  };
  const flags = { syncEnabled: true, syncFreq: 30, forceRefresh: false, publishEnabled: true };
  store(storageKeysEnum.SYNC_SETTINGS, [row]);
  serverRows = undefined;
  expect(await settings.getSyncSettings('SPORTS')).toEqual(flags);
  serverRows = [{ ...row, last_synced_date: '2026-12-02' }];
  expect(await settings.getSyncSettings('SPORTS')).toEqual({ ...flags, forceRefresh: true });
  expect(kept()).toEqual(serverRows);
  // The call before wrote the server's date into the stored row, so the dates are now equal and
  // the refresh is asked for just once.
  expect(await settings.getSyncSettings('SPORTS')).toEqual(flags);
});
