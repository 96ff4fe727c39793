import { expect, test } from 'vitest';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { landingRequest, nextScreen } from './next-screen.ts';

const NOW = '2026-05-04 12:00:00';
const home = { homeScreen: { shortcutFilter: { home_screen_path: '/home' } } };
const noGuests = { guest_user_settings: { is_guest_user_enabled: false } };
const rules = { ...home, screens: { rules_remainder: { is_screen_enabled: true } } };

test.for([
  ['a plain visit goes to the enterprise’s home', {}, home, undefined, '/home'],
  ['an enterprise without a home shows its posts', {}, {}, undefined, '/posts/posts/list'],
  [
    'registration comes before everything',
    { enterpriseId: '3', registrationEnterpriseId: '4', login: 'true' },
    rules,
    undefined,
    '/register',
  ],
  [
    'a sign-in comes before a school’s registration',
    { enterpriseId: '3', login: 'true', school: 'true' },
    home,
    undefined,
    '/login',
  ],
  ['a school registers', { enterpriseId: '3', school: 'true' }, rules, undefined, '/enterpriseregister'],
  ['rules that were never shown are shown', {}, rules, undefined, '/driverules'],
  ['rules are shown again when their time has come', {}, rules, NOW, '/driverules'],
  ['without guests there is only the sign-in', {}, { ...rules, ...noGuests }, undefined, '/login'],
  ['people register all the same', { registrationEnterpriseId: '4' }, noGuests, undefined, '/register'],
  ['rules rest until then', {}, rules, '2026-05-04 12:00:01', '/home'],
] as const)('%s', ([, params, settings, rest, expected]) => {
  expect(nextScreen(landingRequest(params), settings as unknown as DefaultUiSettings, NOW, rest)).toBe(expected);
});

test.for([
  [{ enterpriseId: '3', registrationEnterpriseId: '4' }, '3'],
  [{ enterpriseId: 'list', registrationEnterpriseId: '4' }, '4'],
  [{ enterpriseId: 'list' }, null],
] as const)('%o enters %s', ([params, enterprise]) => {
  expect(landingRequest(params).enterpriseId).toBe(enterprise);
});
