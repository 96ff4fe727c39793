import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import { isPrivileged } from '../../../domain/records/actor.ts';
import { session } from './session.ts';

beforeEach(() => localStorage.clear());
afterEach(() => vi.restoreAllMocks());

test('a missing id is nobody’s: least of all the platform’s, whose people may do everything', () => {
  for (const text of [undefined, '', 'null', 'undefined']) {
    if (text !== undefined) for (const key of Object.values(keys)) localStorage.setItem(key, text);
    expect([session.me, session.userId, session.enterpriseId]).toEqual([NaN, NaN, NaN]);
    expect(isPrivileged(session)).toBe(false);
    expect([session.token, session.user, session.contentEnterpriseId]).toEqual([undefined, undefined, undefined]);
    expect([session.hasSelectedEnterprise, session.selectedEnterpriseId]).toEqual([false, 0]);
  }
});

test('each read follows the storage, which other tabs change too', () => {
  localStorage.setItem(keys.SELECTED_ENTERPRISE, '0');
  localStorage.setItem(keys.PARENT_ENTERPRISE_ID, '7');
  expect([session.hasSelectedEnterprise, session.selectedEnterpriseId, session.contentEnterpriseId]).toEqual([
    true,
    0,
    0,
  ]);
  localStorage.removeItem(keys.SELECTED_ENTERPRISE);
  expect(session.contentEnterpriseId).toBe(7);
});

test.each([
  [['te-IN', 'en-IN'], 'te'],
  [['fr', 'es-MX'], 'sp'],
  [['fr'], 'en'],
])('whoever has not signed in yet reads the app in the browser’s language: %j', (tags, language) => {
  vi.spyOn(navigator, 'languages', 'get').mockReturnValue(tags);
  expect(session.language).toBe(language);
  localStorage.setItem(keys.LOGIN_USER_LANGUAGE, 'hd');
  expect(session.language).toBe('hd');
});
