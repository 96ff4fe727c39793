import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { contrast } from './themes.ts';
import { LocalStorageUtils, stored } from '../local-storage.ts';
import { ResponseCache } from '../rest/response-cache.ts';
import { enterpriseTheme } from './enterprise-theme.ts';
import { ThemeService } from './theme-service.ts';

const theme = (lookup_name: string) => ({ default_theme: { lookup_id: 1, lookup_name } });
const headIds = () => [...document.head.children].map((element) => element.id).filter(Boolean);
const textOf = (id: string) => document.getElementById(id)?.textContent ?? '';
const sheet = () => document.getElementById('client-theme')?.getAttribute('href');
const bodyStyle = (name: string) => getComputedStyle(document.body).getPropertyValue(name).trim();

let themes: ThemeService;
beforeEach(() => {
  localStorage.clear();
  document.head.replaceChildren();
  TestBed.resetTestingModule();
  themes = TestBed.inject(ThemeService);
});

describe('the elements of the head', () => {
  test('a theme with a sheet and one without take turns', () => {
    themes.setDefaultTheme(theme('PURPLE_HEART'));
    expect([headIds(), sheet()]).toEqual([['client-theme'], 'assets/css/theme/purpleheart.css']);
    expect(stored('styleName')).toBe('assets/css/theme/purpleheart.css');
    themes.setDefaultTheme(theme('OUR_OWN'));
    themes.setDefaultTheme(theme('BASE'));
    expect([headIds(), sheet()]).toEqual([['client-theme', 'themeadded'], 'assets/css/theme/purpleheart.css']);
    themes.setDefaultTheme(theme('BLUE'));
    expect([headIds(), sheet()]).toEqual([['client-theme'], 'assets/css/theme/indigo-pink.css']);
  });

  test('one mode lies over the theme, also over one that is chosen later, until the default mode is back', () => {
    LocalStorageUtils.storeValue(storageKeysEnum.LOGIN_USER_PREFERENCES, theme('OUR_OWN'));
    themes.dynamicTheme();
    const light = bodyStyle('--background');
    themes.userLightMode();
    themes.userDarkMode();
    expect(headIds()).toEqual(['themeadded', 'userdarkmodeadded']);
    const dark = bodyStyle('--background');
    expect(contrast(dark, '#ffffff')).toBeGreaterThan(12);
    document.head.append(document.getElementById('themeadded')!);
    expect(bodyStyle('--background')).toBe(dark);
    themes.userDefaultMode();
    expect(headIds()).toEqual(['themeadded']);
    expect(bodyStyle('--background')).toBe(light);
  });

  test('fonts are installed once and come last', () => {
    themes.changeDaynamicFontsize('1.1');
    themes.DynamicFontfamily('ROBOTO', true);
    themes.loadtheme('assets/css/theme/dark.css');
    themes.changeDaynamicFontsize(0.9);
    expect(headIds()).toEqual(['fontfamilyadded', 'client-theme', 'fontsizechanged']);
    expect(textOf('fontsizechanged').match(/: 0\.9rem;/g)).toHaveLength(2);
  });
});

test.each([
  ['OPEN_SANS', "'Open Sans'"],
  ['open_sans', "'Open Sans'"],
  ['Open Sans', "'Open Sans'"],
  ['', "'Open Sans'"],
  ['TIMES_NEW_ROMAN', "'Times New_roman'"],
  ["X'; } body { display: none", "'X  Body  Display None'"],
])('the font %j is the family %s', (name, family) => {
  themes.DynamicFontfamily(name);
  expect(textOf('fontfamilyadded')).toContain(`--app-font-family: ${family}, `);
});

test('the sizes of the areas follow from the base size', () => {
  expect(themes.addFontSizesAllElements(1).match(/[\w-]+: [\d.]+rem/g)).toEqual([
    '--bs-body-font-size: 1rem',
    'font-size: 1rem',
    '--topmenu-font-size: 1.37rem',
    '--sidemenu-font-size: 1.37rem',
    '--body-font-size: 1rem',
    '--footer-font-size: 1.1rem',
    '--header-profile-menu-font-size: 1.1400000000000001rem',
    '--header-title-font-size: 1.3rem',
    '--block-title-font-size: 1.8rem',
    '--section-title-font-size: 1.7rem',
    '--accordion-title-font-size: 1.3rem',
    '--modal-title-font-size: 1.3rem',
  ]);
  expect(themes.addFontSizesAllElements(0.875)).toContain('--block-title-font-size: 1.575rem');
});

test('a theme brings the login screen its picture, and drops what was read before', () => {
  const image = () => stored(storageKeysEnum.LOGIN_BACKGROUND_IMAGE);
  const replies = TestBed.inject(ResponseCache);
  replies.set('some', 1);
  document.body.classList.add('loginbody');
  themes.setDefaultTheme(undefined);
  expect([image(), replies.has('some'), document.body.className]).toEqual(['/assets/img/login_bg.jpg', false, '']);

  const settings = (shortcutFilter: object) =>
    LocalStorageUtils.storeValue(storageKeysEnum.DEFAULT_UI_SETTINGS_DATA, { homeScreen: { shortcutFilter } });
  LocalStorageUtils.storeValue(storageKeysEnum.S3_URL, 'https://media.example.org/');
  settings({ imageFilePath: 'a/b', imageName: 'c.jpg' });
  themes.setDefaultTheme(undefined);
  expect(image()).toBe('https://media.example.org/a/b/c.jpg');
  settings({ imageFilePath: '', imageName: '' });
  themes.setDefaultTheme(undefined);
  expect(image()).toBe('https://media.example.org/a/b/c.jpg');
});

test('what is stored is put back at the start', () => {
  const preferences = {
    ...theme('VERDIGRIS'),
    default_font_size: '1.1',
    default_font: { lookup_id: 2, lookup_name: 'GEORGIA' },
  };
  LocalStorageUtils.storeValue(storageKeysEnum.LOGIN_USER_PREFERENCES, preferences);
  LocalStorageUtils.storeValue(storageKeysEnum.LIGHT_MODE, 'DARK_MODE');
  themes.applyStoredLook();
  expect(headIds()).toEqual([
    'client-theme',
    'userdarkmodeadded',
    'areafontsizes',
    'fontsizechanged',
    'fontfamilyadded',
  ]);
  localStorage.clear();
  LocalStorageUtils.storeValue(storageKeysEnum.DEFAULT_FONT_SIZE, '1');
  LocalStorageUtils.storeValue(storageKeysEnum.DEFAULT_FONT, 'Open Sans');
  themes.applyStoredLook();
  expect(document.getElementById('userdarkmodeadded')).toBeNull();
  expect(textOf('fontsizechanged')).toContain(' 1rem');
  expect(textOf('fontfamilyadded')).toContain("'Open Sans'");
});

test("an enterprise's colours are taken as set, and its texts stay readable on them", () => {
  const { variables } = enterpriseTheme({
    theme_settings: {
      header_bg_color: '#FFD400',
      header_text_color: '#ffffff',
      table_header_bg_color: '#222',
      button_primary_bg_color: 'red;}',
    },
    application_color: '#8a0f2c',
  });
  expect(variables).toMatchObject({
    '--header-bg-color': '#FFD400',
    '--header-bg-color-rgb': '255, 212, 0',
    '--table-header-bg-color': '#222',
    '--button-primary-bg-color': '#8a0f2c',
  });
  for (const area of ['header', 'table-header', 'tab-header', 'accordion-header', 'button-primary', 'button-secondary'])
    expect(contrast(variables[`--${area}-text-color`]!, variables[`--${area}-bg-color`]!), area).toBeGreaterThanOrEqual(
      4.5,
    );
});
