import { TestBed } from '@angular/core/testing';
import { Router, type Routes } from '@angular/router';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { MenuItem, SubmenuItem } from '../../../domain/admin/config/menu.ts';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { EventBusService } from '../event-bus.ts';
import { LocalStorageUtils, storedObject } from '../local-storage.ts';
import { SharedService } from '../shared-service.ts';
import { area } from './area-route.ts';
import { MenuNavigation, type MenuTap } from './menu-navigation.ts';
import { PageNavigation } from './page-navigation.ts';

const entry = {
  submenu_id: 3,
  submenu_display_name: 'Feed',
  navigation_path: '/posts/posts/list',
  default_view: 'GRID_VIEW',
} as SubmenuItem;
const messages = { ...entry, navigation_path: '/messages/messages/list' };
const menu = { _id: 7, menu_name: 'SOCIAL', submenu: [entry] } as unknown as MenuItem;
const query = { default_view: 'GRID_VIEW', selectedMenuId: 7, selectedSubMenuId: 3 };

const load = () => Promise.resolve({ default: [] });
const config: Routes = [
  area(['', 'login'], load),
  { path: '', children: [area(['posts', 'config/finance'], load), { path: '**' }] },
];

const pages = { redirectToUrl: vi.fn(), changeMessage: vi.fn() };
const isWide = vi.fn(() => true);

beforeEach(() => {
  localStorage.clear();
  vi.clearAllMocks();
  vi.stubGlobal('matchMedia', () => ({ matches: isWide() }));
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({
    providers: [
      { provide: PageNavigation, useValue: pages },
      { provide: Router, useValue: { config } },
    ],
  });
});

describe('a tap on a menu entry', () => {
  test.for<[tap: MenuTap, stores: boolean]>([
    ['topMenu', true],
    ['sidebarMenu', true],
    ['sidebarEntry', false],
    ['phoneMenu', true],
    ['phoneEntry', false],
  ])('%s opens the page, and stores the choice: %s', async ([tap, stores]) => {
    const heard: unknown[] = [];
    for (const topic of [eventTopicsEnum.sidebarUpdate, eventTopicsEnum.facilityTypesUpdate])
      TestBed.inject(EventBusService).subscribe(topic, (chosen) => heard.push([topic, chosen]));
    LocalStorageUtils.storeValue(storageKeysEnum.SUBMENU_BACK, 'submenuback');

    await TestBed.inject(MenuNavigation).openEntry(menu, entry, tap);
    expect(pages.redirectToUrl).toHaveBeenCalledWith(['', 'posts', 'posts', 'list'], false, false, query);
    expect(TestBed.inject(SharedService).getSubMenuDisplayName()).toBe('Feed');
    expect(storedObject(storageKeysEnum.MENU_CLICK_ITEM)).toEqual(stores ? entry : undefined);
    expect(storedObject(storageKeysEnum.SELECTED_MENU)).toEqual(
      stores ? { _id: 7, menu_name: 'SOCIAL', isTopMenuClicked: true } : undefined,
    );
    expect(heard).toEqual(
      stores
        ? [
            ['sidebarUpdate', menu],
            ['facilityTypesUpdate', menu],
          ]
        : [],
    );
    expect(LocalStorageUtils.hasValue(storageKeysEnum.SUBMENU_BACK)).toBe(!stores);
  });

  test('leads out of the app without a trace in it', async () => {
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    await TestBed.inject(MenuNavigation).openEntry(
      menu,
      { ...entry, navigation_path: 'www.example.org/shop' },
      'topMenu',
    );
    expect(open).toHaveBeenCalledWith('https://www.example.org/shop', '_blank', 'noopener');
    expect(pages.redirectToUrl).not.toHaveBeenCalled();
    expect(localStorage).toHaveLength(0);
  });

  test.for<[tap: MenuTap, wide: boolean, path: string]>([
    ['phoneEntry', true, '/messages/messages/list'],
    ['phoneEntry', false, '/messages/chatsummary'],
    ['sidebarEntry', false, '/messages/messages/list'],
  ])('%s on messages in a wide window (%s) opens %s', async ([tap, wide, path]) => {
    isWide.mockReturnValue(wide);
    await TestBed.inject(MenuNavigation).openEntry(menu, messages, tap);
    expect(pages.redirectToUrl).toHaveBeenCalledWith(path.split('/'), false, false, query);
  });
});

test.for([
  ['/posts/posts/list', true],
  ['/config/finance/years', true],
  ['/config/other', false],
  ['/events/events/list', false],
  ['https://example.org', true],
  ['', false],
] as const)('the app knows %s: %s', ([path, known]) => {
  expect(TestBed.inject(MenuNavigation).leads(path)).toBe(known);
});
