import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { themeModesEnum, uiThemesEnum } from '../../../domain/constants/vocabulary.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { UserPreferences } from '../../../domain/admin/users/preferences.ts';
import { session } from '../session/session.ts';
import { BASE_THEME, dark, light, type Palette, styleRule, THEMES, themeStyle, themeVariables } from './themes.ts';
import { LocalStorageUtils, stored } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { AppRouteReuseStrategy } from '../navigation/route-reuse.ts';
import { ResponseCache } from '../rest/response-cache.ts';
import { enterpriseTheme } from './enterprise-theme.ts';
import { areaFontSizes, areaSizesRule, fontFamily } from './font-scaling.ts';

const SHEET = 'client-theme';
const DYNAMIC_THEME = 'themeadded';
const LIGHT_MODE = 'userlightmodeadded';
const DARK_MODE = 'userdarkmodeadded';

/** How the app looks for a person: the theme, the mode laid over it, and the font. */
@Injectable({ providedIn: 'root' })
export class ThemeService {
  readonly #logger = inject(LoggerService);
  readonly #routes = inject(AppRouteReuseStrategy);
  readonly #replies = inject(ResponseCache);

  /** Puts back the look that is stored: when the app starts, and after each change of who is signed in. */
  applyStoredLook(): void {
    const preferences = session.preferences;
    this.#removeModes();
    this.#applyTheme(preferences.default_theme);
    const mode = stored(storageKeysEnum.LIGHT_MODE);
    if (mode === themeModesEnum.LIGHT_MODE) this.userLightMode();
    if (mode === themeModesEnum.DARK_MODE) this.userDarkMode();
    // The person's base size is set on the root, which scales every rem: the areas must not multiply by it again.
    install('areafontsizes', areaSizesRule(1));
    const size = preferences.default_font_size || stored(storageKeysEnum.DEFAULT_FONT_SIZE);
    if (size) this.changeDaynamicFontsize(size);
    const font = preferences.default_font?.lookup_name || stored(storageKeysEnum.DEFAULT_FONT);
    if (font) this.DynamicFontfamily(font);
  }

  setDefaultTheme(preferences: UserPreferences | undefined): void {
    try {
      document.body.classList.remove('loginbody');
      this.#resetLoginImages();
      this.#routes.clearModuleRoutesCacheExceptToBeCachedRoute('', 'login');
      this.#replies.clearAll();
      this.#applyTheme(preferences?.default_theme);
    } catch (error) {
      this.#logger.setLoggerError('ThemeService', 'setDefaultTheme', error);
    }
  }

  loadtheme(sheet: string): void {
    try {
      LocalStorageUtils.storeValue('styleName', sheet);
      remove(DYNAMIC_THEME);
      let link = document.getElementById(SHEET) as HTMLLinkElement | null;
      if (!link) {
        link = Object.assign(document.createElement('link'), { id: SHEET, rel: 'stylesheet' });
        document.head.append(link);
      }
      link.setAttribute('href', sheet);
    } catch (error) {
      this.#logger.setLoggerError('ThemeService', 'loadtheme', error);
    }
  }

  dynamicTheme(): void {
    this.#removeModes();
    remove(DYNAMIC_THEME);
    const { palette, variables } = this.#enterpriseTheme();
    install(DYNAMIC_THEME, themeStyle(variables, palette.page));
  }

  userLightMode(): void {
    this.#layOver(LIGHT_MODE, light(this.#accent()));
  }
  userDarkMode(): void {
    this.#layOver(DARK_MODE, dark(this.#accent()));
  }
  /** Back to the theme of the preferences. */
  userDefaultMode(): void {
    LocalStorageUtils.removeValue(storageKeysEnum.LIGHT_MODE);
    this.#removeModes();
    this.setDefaultTheme(session.preferences);
  }

  /** The style text of the font sizes of all areas of the screen, for a base size in rem. */
  addFontSizesAllElements(base: number | string): string {
    return areaFontSizes(Number(base));
  }

  changeDaynamicFontsize(size: number | string, _ignored?: unknown): void {
    const rem = Number(size);
    if (!(rem > 0)) return;
    install(
      'fontsizechanged',
      styleRule(':root', { '--bs-body-font-size': `${rem}rem` }) + styleRule('html', { 'font-size': `${rem}rem` }),
    );
  }

  DynamicFontfamily(lookupName: string, _ignored?: unknown): void {
    const family = fontFamily(lookupName).replace(/[^\p{L}\p{M}\d _-]/gu, '');
    // The device may know the font under its plain name, and the fonts that come with the app are the variable ones.
    const names = new Set([family, family.replaceAll('_', ' '), `${family} Variable`].map((name) => `'${name}'`));
    install(
      'fontfamilyadded',
      styleRule(':root', {
        '--app-font-family': `${[...names].join(', ')}, 'App Telugu', system-ui, sans-serif !important`,
      }),
    );
  }

  #applyTheme(theme: LookupRef | undefined): void {
    const withSheet = THEMES.find(({ name }) => name === theme?.lookup_name && name in uiThemesEnum);
    if (withSheet) this.loadtheme(withSheet.sheet);
    else this.dynamicTheme();
  }

  #layOver(id: string, palette: Palette): void {
    this.#removeModes();
    // Only an enterprise's theme colours the top menu apart from the header.
    const topMenu = { '--header-menu-bg-color': 'transparent', '--header-menu-text-color': palette.onHeader };
    install(id, themeStyle({ ...themeVariables(palette), ...topMenu }, palette.page, true));
  }

  #removeModes(): void {
    remove(LIGHT_MODE);
    remove(DARK_MODE);
  }

  #accent(): string {
    if (document.getElementById(DYNAMIC_THEME)) return this.#enterpriseTheme().palette.accent;
    const sheet = document.getElementById(SHEET)?.getAttribute('href');
    return (THEMES.find((theme) => theme.sheet === sheet) ?? BASE_THEME).palette.accent;
  }

  #enterpriseTheme() {
    return enterpriseTheme(session.uiSettings);
  }

  #resetLoginImages(): void {
    const settings = session.uiSettings;
    const { imageFilePath, imageName } = settings?.homeScreen?.shortcutFilter ?? {};
    const mediaBase = stored(storageKeysEnum.S3BUCKET_URL) ?? session.filesUrl ?? '/';
    const image = !settings
      ? '/assets/img/login_bg.jpg'
      : imageFilePath && imageName
        ? `${mediaBase}${imageFilePath}/${imageName}`
        : undefined;
    if (image) LocalStorageUtils.storeValue(storageKeysEnum.LOGIN_BACKGROUND_IMAGE, image);
    LocalStorageUtils.storeValue(storageKeysEnum.ENTERPRISE_MOBILE_LOGO, '/assets/img/favicon-b.png');
  }
}

const remove = (id: string): void => document.getElementById(id)?.remove();

/** Creates or updates the style element and moves it to the end of the head, so that it overrides earlier rules. */
function install(id: string, text: string): void {
  const element = document.getElementById(id) ?? Object.assign(document.createElement('style'), { id });
  element.textContent = text;
  document.head.append(element);
}
