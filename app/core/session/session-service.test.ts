import { HttpHeaders, HttpResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { LoginReplyBody } from '../../../domain/admin/users/login.ts';
import type { ShownProfile } from '../../../domain/admin/users/user-profile.ts';
import { CallService } from '../calls/call-service.ts';
import { ConfigurationService } from '../configuration/configuration-service.ts';
import { PublishedFiles } from '../configuration/published-files.ts';
import { INSTANCE_NAME } from '../environment.ts';
import { UnsavedInput } from '../navigation/unsaved-input.ts';
import { RecordLookups } from '../records/record-lookups.ts';
import { RightsService } from '../rights/rights-service.ts';
import { SessionService, type StoredLogin } from './session-service.ts';
import { StoredAccounts } from './stored-accounts.ts';

const reply = (user_account: string, token: string, enterprise_id = 3) =>
  new HttpResponse({
    headers: new HttpHeaders({ token }),
    body: {
      s3BucketUrl: 'https://bucket/',
      user: {
        user_id: user_account.length,
        user_profile_id: 70 + user_account.length,
        user_account,
        user_alias_name: '',
        user_role: { lookup_id: 1, lookup_name: 'END_USER' },
        user_types: [],
        enterprise: { enterprise_id, enterprise_name: 'Harbour Works', short_name: 'Harbour' },
      },
    } as unknown as LoginReplyBody,
  });
const value = (key: keyof typeof storageKeysEnum) => localStorage.getItem(storageKeysEnum[key]);
const accounts = () =>
  (JSON.parse(value('LOGIN_INFO_ARRAY') ?? '[]') as StoredLogin[]).map(
    (one) => `${one.user_name} ${one.user_signin_info} ${one.user_token}`,
  );

let settings: () => Promise<object>;
let session: SessionService;
const configuration = { isDemoEnterprisesEnabled: true, getDefaultSettingsData: () => settings() };

beforeEach(() => {
  localStorage.clear();
  settings = async () => ({ homeScreen: { shortcutFilter: { home_screen_path: '/home/home' } } });
  configuration.isDemoEnterprisesEnabled = true;
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: INSTANCE_NAME, useValue: 'DEMO' },
      { provide: ConfigurationService, useValue: configuration },
      { provide: PublishedFiles, useValue: { getDynamicJsonByPath: async () => [{ _id: 1 }] } },
      { provide: CallService, useValue: { unSubscribeForSocketCall: () => undefined } },
      { provide: RightsService, useValue: { readAll: async () => undefined, keep: () => undefined } },
    ],
  });
  vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  session = TestBed.inject(SessionService);
});

test('a sign-in stores the session of its own reply; an account that must sign in again is found, not doubled', async () => {
  await session.afterLoginSetup(reply('maya', 'one'));
  expect([value('TOKEN'), value('LOG_IN_USER_ID'), value('SELECTED_ENTERPRISE'), value('S3BUCKETURL')]).toEqual([
    'one',
    '74',
    '3',
    'https://bucket/',
  ]);
  const stored = TestBed.inject(StoredAccounts);
  const [maya] = stored.list();
  expect(stored.replyOf(maya!)?.body.user.token).toBe('one');
  stored.expire(maya!);
  expect(stored.replyOf(maya!)).toBeUndefined();
  await session.afterLoginSetup(reply('maya', 'again'));
  await session.afterLoginSetup(reply('maya', 'two'));
  await session.afterLoginSetup(reply('otto.h', 'three'));
  expect(accounts()).toEqual(['maya logout two', 'otto.h logout three']);
  await expect(session.afterLoginSetup(new HttpResponse({ body: {} as LoginReplyBody }))).rejects.toThrow();
  expect(value('TOKEN')).toBe('three');
});

test('a switch that is cut off after any of its writes leaves one session or the other', async () => {
  const write = Storage.prototype.setItem;
  const found = new Set<string>();
  for (let most = 0; !found.has('otto.h two 5 5 at once'); most++) {
    vi.restoreAllMocks();
    localStorage.clear();
    await session.afterLoginSetup(reply('maya', 'one'));
    let writes = 0;
    const cutOff = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
      if (writes++ < most) write.call(this, key, text);
    });
    await session.afterLoginSetup(reply('otto.h', 'two', 5));
    cutOff.mockRestore();
    const isTorn = session.isTorn();
    if (isTorn) await session.complete();
    const { user_account } = JSON.parse(value('USER')!) as { user_account: string };
    found.add(
      [user_account, value('TOKEN'), value('SELECTED_ENTERPRISE'), value('LOG_IN_ENTERPRISE_ID')].join(' ') +
        (isTorn ? ' completed' : writes <= most ? ' at once' : ''),
    );
  }
  expect([...found]).toEqual(['maya one 3 3', 'otto.h two 5 5 completed', 'otto.h two 5 5 at once']);
});

test('a session of which the browser has lost a part is completed', async () => {
  await session.afterLoginSetup(reply('maya', 'one'));
  const lookups = TestBed.inject(RecordLookups);
  const whole = lookups.getSelcetedEnterpriseObj();
  expect(session.isTorn()).toBe(false);
  localStorage.removeItem(storageKeysEnum.SELECTED_ENTERPRISE_OBJ);
  expect([session.isTorn(), lookups.getSelcetedEnterpriseObj().enterprise_id]).toEqual([true, 3]);
  await session.complete();
  expect([session.isTorn(), lookups.getSelcetedEnterpriseObj()]).toEqual([false, whole]);
  session.renew('two');
  expect([session.isTorn(), value('TOKEN')]).toEqual([false, 'two']);
});

test('readings that the device remembers are not shown to the next person who signs in', async () => {
  const keys = ['camhr', 'wellness_element_Heart_Rate_value', 'board_share_figures', 'dashboard_4_widget_9_data'];
  await session.afterLoginSetup(reply('maya', 'one'));
  for (const key of keys) localStorage.setItem(key, '71');
  await session.afterLoginSetup(reply('maya', 'again'));
  expect(keys.map((key) => localStorage.getItem(key))).toEqual(keys.map(() => '71'));
  await session.afterLoginSetup(reply('otto.h', 'two'));
  expect(keys.map((key) => localStorage.getItem(key))).toEqual(keys.map(() => null));
});

test('texts are in the language of the person who signs in, until the sign-out', async () => {
  const texts = TestBed.inject(TranslateService);
  const { headers, body } = reply('lucia', 'one');
  const preferences = { default_language: { language_id: 3, language_name: 'SPANISH', language_code: 'sp' } };
  await session.afterLoginSetup(
    new HttpResponse({ headers, body: { ...body, user: { ...body!.user, preferences } } as unknown as LoginReplyBody }),
  );
  expect([texts.getCurrentLang(), document.documentElement.lang]).toEqual(['sp', 'es']);
  session.logoutUser();
  expect([texts.getCurrentLang(), document.documentElement.lang]).toEqual(['en', 'en']);
});

test('a language chosen in the header outlasts a switch of the enterprise, but not another person', async () => {
  const chosen = { default_language: { language_id: 3, language_name: 'SPANISH', language_code: 'sp' } };
  await session.afterLoginSetup(reply('maya', 'one'));
  localStorage.setItem(storageKeysEnum.LOGIN_USER_PREFERENCES, JSON.stringify(chosen));
  for (const enterpriseId of [5, 3]) {
    await session.afterLoginSetup(reply('maya', 'two', enterpriseId));
    expect(value('LOGIN_USER_LANGUAGE')).toBe('sp');
  }
  await session.afterLoginSetup(reply('otto.h', 'three'));
  expect(value('LOGIN_USER_LANGUAGE')).toBe('en');
});

const onboarding = { screens: { onBoardingScreen: { is_screen_enabled: true } } } as never;
test.for([
  [
    'the slides, at the first sign-in',
    'maya',
    onboarding,
    true,
    { navigationURL: '/onboardingui/list', isOnboarding: true },
    '/events/7',
  ],
  ['the page that was asked for', 'maya', onboarding, false, { navigationURL: '/events/7' }, null],
] as const)('a person comes to %s', async ([, account, given, isFirst, expected, left]) => {
  await session.afterLoginSetup(reply(account, 'one'));
  localStorage.setItem(storageKeysEnum.REQUEST_URL, '/events/7');
  expect(await session.getLoadingPageURLAfterLogin(3, given, isFirst)).toEqual(expected);
  expect(value('REQUEST_URL')).toBe(left);
});

test.for([
  ['the enterprise names', 'maya', undefined, '/home/home', '/home/home'],
  ['all have', 'maya', async () => ({}), '/posts/posts/list', '/posts/posts/list'],
  [
    'all have, when the settings cannot be read',
    'maya',
    () => Promise.reject(new Error('offline')),
    '/posts/posts/list',
    '/posts/posts/list',
  ],
  ['shows the industries, to a demo user', 'demo.user', undefined, '/industries/industries/list', 'before'],
] as const)('the home is the one that %s', async ([, account, given, home, kept]) => {
  if (given) settings = given as typeof settings;
  await session.afterLoginSetup(reply(account, 'one'));
  localStorage.setItem(storageKeysEnum.LANDING_PAGE_URL, 'before');
  expect(await session.getLoadingPageURLAfterLogin(3, undefined, false)).toEqual({ navigationURL: home });
  expect(value('LANDING_PAGE_URL')).toBe(kept);
});

test('a sign-out leaves nothing but the look of the login screen', async () => {
  await session.afterLoginSetup(reply('maya', 'one'));
  for (const [key, text] of Object.entries({ API_END_POINT: 'https://server/', DEFAULT_UI_SETTINGS_DATA: '{"a":1}' }))
    localStorage.setItem(storageKeysEnum[key as keyof typeof storageKeysEnum], text);
  session.logoutUser();
  expect([value('TOKEN'), value('LOGIN_INFO_ARRAY'), value('USER'), value('MENU_DATA')]).toEqual([
    null,
    null,
    null,
    null,
  ]);
  expect([
    value('API_END_POINT'),
    value('DEFAULT_UI_SETTINGS_DATA'),
    value('DEFAULT_FONT'),
    value('DEFAULT_FONT_SIZE'),
  ]).toEqual(['https://server/', '{"a":1}', 'Open Sans', '1']);
  expect([value('LOG_IN_ENTERPRISE_ID'), JSON.parse(value('ENTERPRISE')!)]).toEqual([
    '3',
    expect.objectContaining({ _id: 3 }),
  ]);
  const event = value('LOGOUT_EVENT');
  configuration.isDemoEnterprisesEnabled = false;
  session.logoutUser();
  expect([value('LOGOUT_EVENT') === event, value('LOG_IN_ENTERPRISE_ID')]).toEqual([false, null]);
});

test("another time zone of the enterprise's reloads the app once, and never under somebody who is typing", async () => {
  await session.afterLoginSetup(reply('maya', 'one'));
  const reload = vi.spyOn(session, 'reloadApp').mockReturnValue();
  const typing = vi.spyOn(TestBed.inject(UnsavedInput), 'isThere').mockReturnValue(true);
  const profile = { preferences: { default_timezone: { lookup_id: 7, lookup_name: 'CEST' } } } as ShownProfile;
  session.followTimeZone(profile);
  expect([reload.mock.calls.length, value('USER_TIMEZONE_CODE')]).toEqual([0, '']);
  typing.mockReturnValue(false);
  const search = document.body.appendChild(document.createElement('input'));
  search.focus();
  session.followTimeZone(profile);
  expect(reload).not.toHaveBeenCalled();
  search.remove();
  session.followTimeZone(profile);
  session.followTimeZone(profile);
  expect([reload.mock.calls.length, value('USER_TIMEZONE_CODE')]).toEqual([1, 'CEST']);
  // The zone stays when the account comes back after another one.
  const device = TestBed.inject(StoredAccounts);
  device.keepCurrent();
  await session.setLoginInformations(device.replyOf(device.current()!)!);
  expect(value('USER_TIMEZONE_CODE')).toBe('CEST');
});
