import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { Platform } from '../platform/platform.ts';
import { AuthService } from '../rest/auth-service.ts';
import { SyncService } from '../sync/sync-service.ts';
import { ConfigurationService } from './configuration-service.ts';
import { LookupNames } from './lookup-names.ts';
import { PublishedFiles } from './published-files.ts';

const files: Record<string, unknown> = {};
let read: string[];
let onDevice = false;
let hasCopy = true;
let lastWrite = 0;
const open = (path: string) => {
  read.push(path.replace('assets/enterprises/', ''));
  return path in files ? of(files[path]) : throwError(() => '{"status":404}');
};
const put = (path: string, content: unknown) => (files[`assets/enterprises/${path}`] = content);
const value = (key: keyof typeof storageKeysEnum) => localStorage.getItem(storageKeysEnum[key]);

beforeEach(() => {
  localStorage.clear();
  for (const path of Object.keys(files)) delete files[path];
  read = [];
  onDevice = false;
  hasCopy = true;
  lastWrite = 0;
  const rest = {
    lastWrite: () => lastWrite,
    file: async (path: string) => open(path).toPromise(),
    read: async () => [],
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: AuthService, useValue: rest },
      { provide: Platform, useValue: { ready: async () => undefined, isBrowserApp: () => !onDevice } },
      {
        provide: SyncService,
        useValue: { checkMobileAssetsFileExist: async () => hasCopy, getMobileAssetsData: async () => '{"copy":1}' },
      },
    ],
  });
});

test("an enterprise's look is kept for the login screen, also that of the platform", async () => {
  const configuration = TestBed.inject(ConfigurationService);
  localStorage.setItem(storageKeysEnum.S3_URL, 'https://media/');
  localStorage.setItem(storageKeysEnum.SELECTED_ENTERPRISE, '3');
  put('3/default_ui_settings/defaultUI.json', {
    enterprise_top_image_file_path: 'logos',
    enterprise_top_image_file_name: 'a.png',
    buildingCode: ['B'],
    general_settings: { group_locate_selection_limit: 5 },
  });
  put('0/default_ui_settings/defaultUI.json', {});
  await configuration.getDefaultSettingsData();
  expect([
    value('ENTERPRISE_WEB_LOGO'),
    value('LOGIN_BACKGROUND_IMAGE'),
    value('BUILDING_CODE'),
    value('SELECT_LIMIT'),
  ]).toEqual(['https://media/logos/a.png', '', 'B', '5']);
  await configuration.getDefaultSettingsData(0);
  expect([read.at(-1), value('DEFAULT_UI_SETTINGS_DATA'), value('ENTERPRISE_WEB_LOGO')]).toEqual([
    '0/default_ui_settings/defaultUI.json',
    '{}',
    'https://media/logos/a.png',
  ]);
  await expect(configuration.getDefaultSettingsData(9)).rejects.toBeTruthy();
});

test('calls are possible where the enterprise has switched them on', async () => {
  const configuration = TestBed.inject(ConfigurationService);
  const settings = (voice_calling: boolean) =>
    put('3/enterprise_settings/enterprise_settings.json', {
      generalConfigOptions: { voice_calling, jitsi_domain_url: `https://${voice_calling}` },
    });
  settings(true);
  expect(await configuration.getgeneralsettings(3)).toEqual({ rows: [{ configoption_json: expect.any(Object) }] });
  settings(false);
  await configuration.getgeneralsettings(3);
  expect([configuration.voiceCallEnabled, value('JITSI_DOMAIN')]).toEqual([false, 'https://true']);
});

test('codes of a lookup type are found by their name and become options', async () => {
  const configuration = TestBed.inject(ConfigurationService);
  put('0/lookup_codes/list/en.json', {
    STATUSES: [
      { lookup_id: 7, lookup_name: 'ACTIVE', lookup_display_name: 'Aktiv' },
      { lookup_id: 8, lookup_name: 'CLOSED' },
    ],
  });
  expect(await configuration.getLookupTypes('STATUSES', undefined, 'act')).toHaveLength(1);
  expect(await configuration.getLookupTypes('OTHERS')).toBeUndefined();
  expect(await configuration.lookupOptions('STATUSES', 'akt')).toEqual([
    expect.objectContaining({ ID: 7, NAME: 'Aktiv', lookup_name: 'ACTIVE' }),
  ]);
});

test('a browser reads published files from the bucket, a device its own copy; what is missing is empty', async () => {
  const published = TestBed.inject(PublishedFiles);
  put('3/menu_manager/hd.json', ['menu']);
  localStorage.setItem(storageKeysEnum.LOGIN_USER_LANGUAGE, 'hd');
  expect(await published.getDynamicJson(3, 'menu_manager')).toEqual(['menu']);
  expect(await published.getDynamicJson(3, 'lookup_codes', 'view')).toEqual([]);
  expect(read).toEqual(['3/menu_manager/hd.json', '3/lookup_codes/view/hd.json']);
  onDevice = true;
  expect([
    await published.getDynamicJson(3, 'menu_manager'),
    await published.getDynamicJson(3, 'menu_manager', '', true),
  ]).toEqual([{ copy: 1 }, ['menu']]);
  // An app is packaged with the files of some enterprises, and people go to others, too.
  hasCopy = false;
  vi.spyOn(published, 'getAppAssetsData').mockRejectedValue(new Error('404'));
  expect(await published.getDynamicJson(3, 'menu_manager')).toEqual(['menu']);
});

test('the module file is read once for all lists, and again after a failure or, with a connection, a change', async () => {
  const pages = () => TestBed.inject(PublishedFiles).getDynamicJson(3, 'module_manager', 'list');
  expect(await pages()).toEqual([]);
  put('3/module_manager/list/en.json', { CORE: [] });
  expect([...(await Promise.all([pages(), pages()])), await pages()]).toEqual(Array(3).fill({ CORE: [] }));
  expect(read).toHaveLength(2);
  put('3/module_manager/list/en.json', { FINANCE: [] });
  lastWrite = Date.now();
  const connection = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  expect(await pages()).toEqual({ CORE: [] });
  connection.mockRestore();
  expect(await pages()).toEqual({ FINANCE: [] });
});

test('names of lookup codes that are newer than the sign-in come with one read, and redraw what asked', async () => {
  const names = TestBed.inject(LookupNames);
  localStorage.setItem(storageKeysEnum.SELECTED_ENTERPRISE, '3');
  localStorage.setItem(storageKeysEnum.LOOKUPS_VIEW_JSON, '{"1":{"lookup_display_name":"Open"}}');
  put('3/lookup_codes/view/en.json', { 7: { lookup_display_name: 'Paused' }, 8: { lookup_display_name: 'Closed' } });
  const drawn = computed(() => [1, 7, 8, 9].map((id) => names.lookupLanguageTranslations(id)));
  expect(drawn()).toEqual(['Open', '', '', '']);
  await expect.poll(drawn).toEqual(['Open', 'Paused', 'Closed', '']);
  expect(read).toEqual(['3/lookup_codes/view/en.json']);

  put('5/lookup_codes/view/en.json', { 12: { lookup_display_name: 'Theirs' } });
  const other = computed(() => names.lookupLanguageTranslations(12, 5));
  await expect.poll(other).toBe('Theirs');
});
