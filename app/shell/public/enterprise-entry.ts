import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { appEventsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { takesGuests } from '../../../domain/admin/tenants/guest-entry.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { BrowserNotifications } from '../../core/notices/browser-notifications.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { SessionService } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import { ThemeService } from '../../core/themes/theme-service.ts';
import { DemoEnterprisesService } from './demo-enterprises-service.ts';

/** What is known of an enterprise that someone works in from now on. */
export interface ChosenEnterprise {
  readonly id: number;
  readonly name: string;
  readonly record: object;
}

const LONGEST_LOAD_MS = 10_000;

const { storeValue } = LocalStorageUtils;

/** Cleared on entry, so that an enterprise without pictures doesn't show the previous one's. */
const LOOK = [
  storageKeysEnum.ENTERPRISE_LOGIN_LOGO,
  storageKeysEnum.ENTERPRISE_WEB_LOGO,
  storageKeysEnum.LOGIN_BACKGROUND_IMAGE,
];

/** Guest entry into an enterprise, and the settings loads that follow any sign-in. */
@Injectable({ providedIn: 'root' })
export class EnterpriseEntry {
  readonly #enterprises = inject(DemoEnterprisesService);
  readonly #session = inject(SessionService);
  readonly #sockets = inject(SocketService);
  readonly #configuration = inject(ConfigurationService);
  readonly #rest = inject(AuthService);
  readonly #navigation = inject(PageNavigation);
  readonly #theme = inject(ThemeService);
  readonly #events = inject(EventBusService);
  readonly #browserNotification = inject(BrowserNotifications);
  readonly #logger = inject(LoggerService);

  /**
   * The settings come first: the look and the next page depend on them. Without them nobody enters. Where no guests are
   * taken, the enterprise is chosen for the sign-in.
   */
  async enterAsGuest(enterpriseId: number, chosen?: ChosenEnterprise): Promise<DefaultUiSettings> {
    const settings = await firstValueFrom(this.#enterprises.getDefaultviewData(enterpriseId, 'default_ui_settings'));
    // Whoever chooses an enterprise no longer follows a link, which may lead into another one.
    if (chosen) LocalStorageUtils.removeValue(storageKeysEnum.REQUEST_URL);
    if (!takesGuests(settings)) {
      this.#leave();
      this.#show(settings);
      if (chosen) this.#chooseForSignIn(chosen);
      return settings;
    }
    const { headers, body } = await this.#session.guestUserLogin({ enterprise: { enterprise_id: enterpriseId } });
    const user = { ...body!.user, token: headers.get(storageKeysEnum.TOKEN) ?? '' };
    storeValue(storageKeysEnum.S3_URL, body!.s3Url);
    if (body!.s3BucketUrl) storeValue(storageKeysEnum.S3BUCKETURL, body!.s3BucketUrl);
    // Nothing that was read or shown for an earlier session may be seen in this one.
    this.#rest.clearAllApiCache();
    this.#navigation.clearAllModuleCache();
    await this.#session.setLoginInformations({ body: { ...body!, user } });
    // No reload follows that would connect the guest.
    this.#sockets.init();
    this.#show(settings);
    const { enterprise } = user;
    this.#select(
      chosen ?? { id: enterprise.enterprise_id, name: enterprise.enterprise_name, record: enterprise },
      settings,
    );
    return settings;
  }

  /** Before a sign-in by a link. Whoever turns back instead gets the look of their own enterprise again, from the layout. */
  async lookLike(enterpriseId: number): Promise<void> {
    const settings = this.#enterprises.getDefaultviewData(enterpriseId, 'default_ui_settings');
    await settings.forEach((found) => this.#show(found));
  }

  /**
   * Loads the settings that pages read from storage. Each load fails independently. A reload would cut them off, so
   * callers wait for them first; not for ever, as the connection may be gone.
   */
  async loadSettings(enterpriseId: number, force: boolean): Promise<void> {
    if (!session.token) return;
    this.#events.publish(appEventsEnum.LoadData);
    const loads = [
      this.#session.storeLoginUserData(enterpriseId, force),
      this.#configuration
        .getgeneralsettings(enterpriseId)
        .then(() => this.#browserNotification.getnotifications())
        .catch((error: unknown) => this.#logger.setLoggerError('EnterpriseEntry', 'getgeneralsettings', error)),
    ];
    await Promise.race([Promise.all(loads), new Promise((resolve) => setTimeout(resolve, LONGEST_LOAD_MS))]);
  }

  /** Ends the session of whoever was here before, as a guest entry does. Their account stays among the device's. */
  #leave(): void {
    for (const key of [storageKeysEnum.TOKEN, storageKeysEnum.USER, storageKeysEnum.LOGIN_USER_ROLE])
      LocalStorageUtils.removeValue(key);
    this.#rest.clearAllApiCache();
    this.#navigation.clearAllModuleCache();
    this.#session.forgetToken();
  }

  #show(settings: DefaultUiSettings): void {
    for (const key of LOOK) LocalStorageUtils.removeValue(key);
    this.#configuration.keepDefaultSettings(settings);
    this.#theme.applyStoredLook();
  }

  #chooseForSignIn({ id, name, record }: ChosenEnterprise): void {
    storeValue(storageKeysEnum.LOG_IN_ENTERPRISE_ID, id);
    storeValue(storageKeysEnum.ENTERPRISE, { ...record, enterprise_id: id, enterprise_name: name });
  }

  #select({ id, name, record }: ChosenEnterprise, settings: DefaultUiSettings): void {
    storeValue(storageKeysEnum.SELECTED_ENTERPRISE_NAME, name);
    storeValue(storageKeysEnum.SELECTED_ENTERPRISE, id);
    storeValue(storageKeysEnum.SELECTED_ENTERPRISE_OBJ, record);
    const home = settings.homeScreen?.shortcutFilter?.home_screen_path;
    if (home) storeValue(storageKeysEnum.LANDING_PAGE_URL, home);
  }
}
