import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { PublishedFiles } from '../configuration/published-files.ts';
import { LocalStorageUtils } from '../local-storage.ts';
import { RightsService } from './rights-service.ts';

const actions = (enabled: boolean, ...granted: string[]) => ({
  enabled,
  page_settings: {
    actions: { setting_fields: { create: false, ...Object.fromEntries(granted.map((name) => [name, true])) } },
  },
});
const FILES: Readonly<Record<string, object>> = {
  'menu_settings_by_role/user_roles/END_USER/': { 1: { 5: { enabled: true } } },
  'role_rights_by_page/user_roles/END_USER/': { EVENTS: actions(true, 'view') },
  'menu_settings_by_role/user_roles/END_USER/user_types/7/': { 1: { 5: { enabled: true }, 6: { enabled: false } } },
  'role_rights_by_page/user_roles/END_USER/user_types/7/': {
    EVENTS: actions(true, 'create'),
    TEAMS: actions(true, 'view'),
  },
  'role_rights_by_page/user_roles/END_USER/user_types/8/': { EVENTS: actions(false, 'edit') },
  'assets/enterprises/5/menu_settings_by_role/user_roles/END_USER/': {},
  'assets/enterprises/5/role_rights_by_page/user_roles/END_USER/': {},
};
let read: string[];
let rights: RightsService;

beforeEach(() => {
  localStorage.clear();
  read = [];
  const getDynamicJsonByPath = async (folder: string) => {
    read.push(folder);
    return FILES[folder.replace('assets/enterprises/3/', '')] ?? [];
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [{ provide: PublishedFiles, useValue: { getDynamicJsonByPath } }],
  });
  rights = TestBed.inject(RightsService);
});

test("what any of a person's types may do is granted; the last one that knows a page decides whether it is open", async () => {
  await rights.getLoginRoleRightsObj(3, 'END_USER', [{ user_type_id: 7 }, { user_type_id: 8 }]);
  expect(read.filter((folder) => !folder.includes('/user_types/'))).toEqual([]);
  expect((['CREATE', 'EDIT', 'VIEW'] as const).map((field) => rights.can('EVENTS', field))).toEqual([
    true,
    true,
    false,
  ]);
  expect([rights.page('EVENTS'), rights.page('TEAMS'), rights.page('GROUPS')]).toEqual([false, true, false]);
  expect([
    rights.getRoleBasedMenuFlagFromJson(1, 5),
    rights.getRoleBasedMenuFlagFromJson(1, 6),
    rights.getRoleBasedMenuFlagFromJson(2, 1),
  ]).toEqual([true, false, false]);
  expect([rights.byMenu('ANY', 'TEAMS', 'VIEW'), rights.byMenu('ANY', 'events', 'ENABLED')]).toEqual([true, false]);
});

test('who has no types has the rights of the role, and nothing when they cannot be read', async () => {
  await rights.getLoginRoleRightsObj(3, 'END_USER');
  expect([rights.can('EVENTS', 'VIEW'), rights.can('EVENTS', 'CREATE')]).toEqual([true, false]);
  const inMenus = (page: string) => rights.getRoleFlagFromJson('MENUS.any.SUBMENUS.any.ENABLED', page);
  expect([inMenus('EVENTS'), inMenus('UNLISTED')]).toEqual([true, false]);
  await rights.getLoginRoleRightsObj(4, 'END_USER');
  expect([rights.can('EVENTS', 'VIEW'), rights.getRoleBasedMenuFlagFromJson(1, 5)]).toEqual([false, false]);
});

test('an open app keeps its rights while they cannot be read, and loses those that were switched off', async () => {
  await rights.getLoginRoleRightsObj(3, 'END_USER');
  const afterwards = async (enterpriseId: number) => {
    LocalStorageUtils.storeValue(storageKeysEnum.USER, { user_role: { lookup_name: 'END_USER' } });
    LocalStorageUtils.storeValue(storageKeysEnum.LOG_IN_ENTERPRISE_ID, enterpriseId);
    await rights.catchUp();
    return rights.can('EVENTS', 'VIEW');
  };
  expect([await afterwards(4), await afterwards(5)]).toEqual([true, false]);
});
