/*
 * Puts an enterprise's interface settings into effect, whether handed in through `apply` or
 * fetched by `catchUp`. Both end in the same private step, which stores the landing page and then
 * has theme, status bar and look refresh themselves. Those three get no arguments, so `apply`
 * keeps the settings before it shows them.
 */
import { inject, Injectable } from '@angular/core';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { ConfigurationService } from '../configuration/configuration-service.ts';
import { EnterpriseLook } from '../configuration/enterprise-look.ts';
import { LocalStorageUtils } from '../local-storage.ts';
import { StatusBar } from '../platform/status-bar.ts';
import { ThemeService } from '../themes/theme-service.ts';
import { STANDARD_HOME } from './session-service.ts';
import { session } from './session.ts';

/** The enterprise's colours, logo, menu places and first page, as this window shows them. */
@Injectable({ providedIn: 'root' })
export class UiSettingsInUse {
  readonly #configuration = inject(ConfigurationService);
  readonly #look = inject(EnterpriseLook);
  readonly #theme = inject(ThemeService);
  readonly #statusBar = inject(StatusBar);

  apply(settings: DefaultUiSettings): void {
    this.#configuration.keepDefaultSettings(settings);
    this.#show(settings);
  }

  /** Takes over what has been changed since they were stored. Without a connection they stay. */
  async catchUp(): Promise<void> {
    // Serialized before the request, because the check afterwards reads the same session property
    // again: only a difference between the two readings redraws. A failed request gives undefined
    // and shows nothing new.
    const known = JSON.stringify(session.uiSettings);
    const home = session.enterpriseId;
    const settings = await this.#configuration.getDefaultSettingsData(home).catch(() => undefined);
    if (settings && JSON.stringify(session.uiSettings) !== known) this.#show(settings);
  }

  #show(settings: DefaultUiSettings): void {
    // With `||`, an empty path also leads to the standard home page.
    const home = settings.homeScreen?.shortcutFilter?.home_screen_path || STANDARD_HOME;
    LocalStorageUtils.storeValue(storageKeysEnum.LANDING_PAGE_URL, home);
    this.#theme.applyStoredLook();
    this.#statusBar.statusBarColor();
    this.#look.settingsChanged();
  }
}
