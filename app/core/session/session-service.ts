import type { HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import type { MenuItem } from '../../../domain/admin/config/menu.ts';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import type { ShownProfile } from '../../../domain/admin/users/user-profile.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { demoUsersEnum, instancesEnum } from '../../../domain/constants/vocabulary.ts';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import type { LoginReplyBody, LoginUser } from '../../../domain/admin/users/login.ts';
import { sampleIn } from '../../../domain/records/written-number.ts';
import { CallService } from '../calls/call-service.ts';
import { ConfigurationService, type LookupCodeViewJson } from '../configuration/configuration-service.ts';
import { enterpriseFolder, PublishedFiles } from '../configuration/published-files.ts';
import { INSTANCE_NAME } from '../environment.ts';
import { forgetReadings } from '../devices/kept-readings.ts';
import { EventBusService } from '../event-bus.ts';
import { LocalStorageUtils, stored, storedObject } from '../local-storage.ts';
import { InterruptedInput } from '../navigation/interrupted-input.ts';
import { PageNavigation } from '../navigation/page-navigation.ts';
import { AppRouteReuseStrategy } from '../navigation/route-reuse.ts';
import { UnsavedInput } from '../navigation/unsaved-input.ts';
import { Platform } from '../platform/platform.ts';
import { StatusBar } from '../platform/status-bar.ts';
import { AuthService } from '../rest/auth-service.ts';
import { RightsService } from '../rights/rights-service.ts';
import { SocketService } from '../sockets/socket-service.ts';
import { SyncDecisions } from '../sync/sync-decisions.ts';
import { AppLanguage } from '../texts/app-language.ts';
import { session } from './session.ts';
import { StoredAccounts } from './stored-accounts.ts';

export type LoginReply = HttpResponse<LoginReplyBody>;

/**
 * An account that has signed in on this device. `user_signin_info` names the action on offer: "logout" means signed in.
 */
export interface StoredLogin {
  enterpriseinfo: LoginUser['enterprise'];
  user_id: number;
  user_name: string;
  enterprise_id: number;
  user_image_path: string;
  user_image_name: string;
  user_alias_name: string;
  user_token: string;
  user_signin_info: 'login' | 'logout';
  user_profile_id: number;
}

/** The part of a sign-in reply that is stored. */
export interface StoredReply {
  body: LoginReplyBody & { user: LoginUser & { token: string } };
}

export interface FirstPage {
  navigationURL: string;
  isOnboarding?: true;
}

export const STANDARD_HOME = '/posts/posts/list';
const INDUSTRIES = '/industries/industries/list';

/** What the login screen needs to look like the same enterprise again. */
const KEPT_AT_LOGOUT = [
  storageKeysEnum.ENTERPRISE,
  storageKeysEnum.ENTERPRISE_WEB_LOGO,
  storageKeysEnum.ENTERPRISE_MOBILE_LOGO,
  storageKeysEnum.ENTERPRISE_LOGIN_LOGO,
  storageKeysEnum.LOGIN_BACKGROUND_IMAGE,
  storageKeysEnum.ONBOARDING_STATUS,
  storageKeysEnum.DEFAULT_UI_SETTINGS_DATA,
  storageKeysEnum.SELECTED_INSTANCE,
] as const;

const { storeValue } = LocalStorageUtils;

type StoredValues = Partial<Record<keyof typeof storageKeysEnum, unknown>>;

function storeAll(values: StoredValues): void {
  for (const [name, value] of Object.entries(values))
    storeValue(storageKeysEnum[name as keyof typeof storageKeysEnum], value);
}

/** What is stored of the things that people change in their own profile. */
function personalValues(user: LoginUser): StoredValues {
  const preferences = user.preferences ?? {};
  return {
    USER: user,
    LOGIN_USER_NAME: [user.l_name, user.f_name].filter(Boolean).join(', '),
    FIRST_NAME: user.f_name,
    LAST_NAME: user.l_name,
    FIRSTNAME: user.f_name,
    LASTNAME: user.l_name,
    USER_IMAGE: user.user_image_name ? `${user.user_image_path}/${user.user_image_name}` : '',
    LOGIN_USER_PREFERENCES: preferences,
    LOGIN_USER_LANGUAGE: preferences.default_language?.language_code ?? 'en',
    DATE_FORMATE_OBJ: preferences.default_date_format ?? {},
    LOGIN_USER_DATE_FORMAT: preferences.default_date_format?.lookup_name ?? '',
    TIMEZONE_OBJ: preferences.default_timezone ?? {},
    USER_TIME_ZONE: preferences.default_timezone?.description ?? '',
    USER_TIMEZONE_CODE: preferences.default_timezone?.lookup_name ?? '',
    DEFAULT_CURRENCY: preferences.default_currency ?? {},
    LOGIN_USER_CURRENCY_FORMAT: sampleIn(preferences.default_currency_format),
    DEFAULT_ROWS_PER_PAGE: preferences.default_rows_per_page ?? '',
  };
}

/** A language chosen in the header outlasts a switch of the enterprise. */
function chosenLanguage({ user_id, preferences }: LoginUser): StoredValues {
  const before = session.user;
  const { default_language } = session.preferences;
  const own = before?.preferences?.default_language?.language_code;
  if (before?.user_id !== user_id || !default_language || default_language.language_code === own) return {};
  return {
    LOGIN_USER_PREFERENCES: { ...preferences, default_language },
    LOGIN_USER_LANGUAGE: default_language.language_code,
  };
}

/** Turns sign-in replies into the stored session that all pages read, and wipes it at sign-out. */
@Injectable({ providedIn: 'root' })
export class SessionService {
  readonly #rest = inject(AuthService);
  readonly #accounts = inject(StoredAccounts);
  readonly #files = inject(PublishedFiles);
  readonly #configuration = inject(ConfigurationService);
  readonly #rights = inject(RightsService);
  readonly #calls = inject(CallService);
  readonly #sockets = inject(SocketService);
  readonly #sync = inject(SyncDecisions);
  readonly #language = inject(AppLanguage);
  readonly #navigation = inject(PageNavigation);
  readonly #interrupted = inject(InterruptedInput);
  readonly #unsaved = inject(UnsavedInput);
  readonly #keptPages = inject(AppRouteReuseStrategy);
  readonly #events = inject(EventBusService);
  readonly #platform = inject(Platform);
  readonly #statusBar = inject(StatusBar);
  readonly #router = inject(Router);
  readonly #instance = inject(INSTANCE_NAME);
  /** The server's address, held across a sign-out. */
  changeApiEndPoint: string | undefined;

  async afterLoginSetup(reply: LoginReply): Promise<void> {
    const body = reply.body;
    const token = reply.headers.get(storageKeysEnum.TOKEN) ?? '';
    if (!body?.user?.enterprise) throw new Error('The sign-in reply is incomplete');
    const { user } = body;
    const kept: StoredReply = { body: { ...body, user: { ...user, token } } };
    storeValue(`${storageKeysEnum.LOGIN_DATA}_${user.user_id}_${user.enterprise.enterprise_id}`, kept);
    this.#rememberAccount(user, token);
    if (body.s3BucketUrl) storeValue(storageKeysEnum.S3BUCKETURL, body.s3BucketUrl);
    if (body.s3Url) storeValue(storageKeysEnum.S3_URL, body.s3Url);
    await this.setLoginInformations(kept);
  }

  /**
   * Stores the person, the enterprise, its menus and the role's rights. Everything comes from the reply, so that a
   * guest entry or a switch never keeps data of the previous session. The person comes first and the token last, which
   * other tabs wait for: `isTorn` tells when the tab was closed in between.
   */
  async setLoginInformations(
    reply: StoredReply,
    profileId: string | number = '',
    enterpriseId: string | number = '',
  ): Promise<void> {
    const { user } = reply.body;
    const { enterprise, user_role } = user;
    const home = enterprise.enterprise_id ?? enterpriseId;
    const personal = { ...personalValues(user), ...(!this.isTorn() && chosenLanguage(user)) };
    const [files, rights] = await Promise.all([
      this.#readMenus(home, String(personal.LOGIN_USER_LANGUAGE)),
      this.#rights.readAll(home, user_role.lookup_name, user.user_types),
    ]);
    if (session.user?.user_id !== user.user_id) forgetReadings();
    const selected = { ...enterprise, ID: home, NAME: enterprise.short_name };
    storeAll({
      ...personal,
      USER_ID: user.user_id,
      USERID: user.user_id,
      USER_ACCOUNT: user.user_account,
      LOG_IN_USER_ID: user.user_profile_id ?? profileId,
      MOBILE_NUMBER: user.mobile_number,
      USER_ROLE: user_role,
      LOGIN_USER_ROLE: user_role.lookup_name,
      LOG_IN_ENTERPRISE_ID: home,
      LOGIN_ENTERPRISE_ID: home,
      ENTERPRISE: { ...enterprise, _id: home },
      ENTERPRISE_ID: home,
      SELECTED_ENTERPRISE: home,
      SELECTED_ENTERPRISE_OBJ: selected,
      SELECTED_ENTERPRISE_NAME: enterprise.short_name,
      PARENT_ENTERPRISE_ID: enterprise.parent_enterprise_id ?? '',
      ENTERPRISE_IMAGE: enterprise.enterprise_image_path,
      ENTERPRISE_CATEGORY: enterprise.enterprise_category?.lookup_name ?? '',
      LOGIN_APPROVER_ROLE: user.approver_role ?? '',
      ...files,
    });
    this.#rights.keep(rights);
    storeValue(storageKeysEnum.TOKEN, user.token);
    this.#language.applyStored();
    // From here on every request belongs to the new session.
    this.#sockets.reset();
    this.#events.publish(eventTopicsEnum.Counts);
  }

  /** The session is stored in part only: its tab was closed or ended meanwhile, or the browser has lost some of it. */
  isTorn(): boolean {
    const user = session.user;
    if (!user?.token) return false;
    return user.token !== session.token || !session.hasSelectedEnterprise || !session.selectedEnterprise;
  }

  /** The session goes on with a renewed token. */
  renew(token: string): void {
    storeValue(storageKeysEnum.USER, { ...session.user, token });
    storeValue(storageKeysEnum.TOKEN, token);
    this.#sockets.reset();
    this.#events.publish(eventTopicsEnum.Counts);
  }

  /** Stores the rest of a torn session: the person's record tells all of it. */
  async complete(): Promise<void> {
    const user = session.user!;
    await this.setLoginInformations({ body: { user } as StoredReply['body'] });
  }

  /** Brings the stored session in line with the person's changed profile. */
  takeOwnProfile({ f_name, l_name, user_image_path = '', user_image_name = '', preferences }: ShownProfile): void {
    const user = session.user!;
    const changed = { f_name, l_name, user_image_path, user_image_name };
    storeAll(personalValues({ ...user, ...changed, preferences: { ...user.preferences, ...preferences } }));
  }

  /**
   * An enterprise goes to summer time while its people stay signed in. All that is shown must follow at once; whoever is
   * typing already follows when they next open the app.
   */
  followTimeZone({ preferences }: ShownProfile): void {
    const [user, zone] = [session.user!, preferences?.default_timezone];
    if (!zone || zone.lookup_id === session.timeZone?.lookup_id || this.#unsaved.isThere()) return;
    // A search or a chat message is no unsaved input.
    if (document.activeElement?.matches('input, textarea, [contenteditable]')) return;
    const changed = { ...user, preferences: { ...user.preferences, default_timezone: zone } };
    storeAll({ ...personalValues(changed), ...chosenLanguage(changed) });
    this.reloadApp();
  }

  async setMenuDataInLocalStorage(enterpriseId: number | string, _bucketUrl?: string): Promise<void> {
    storeAll(await this.#readMenus(enterpriseId, this.#files.language()));
  }

  /** Where a person goes after signing in or switching the enterprise. */
  async getLoadingPageURLAfterLogin(
    enterpriseId: number | string,
    settings: DefaultUiSettings | undefined,
    isFirstSignIn: boolean,
  ): Promise<FirstPage> {
    if (session.token) void this.updateUserLocation();
    if (isFirstSignIn && settings?.screens?.onBoardingScreen?.is_screen_enabled)
      return { navigationURL: '/onboardingui/list', isOnboarding: true };
    const requested = this.#interrupted.page() ?? stored(storageKeysEnum.REQUEST_URL);
    if (requested) {
      LocalStorageUtils.removeValue(storageKeysEnum.REQUEST_URL);
      return { navigationURL: requested };
    }
    return { navigationURL: await this.#home(enterpriseId) };
  }

  /** Starts the settings loads, which fail one by one. Settles when all have ended. */
  async storeLoginUserData(enterpriseId: number | string, force = false): Promise<void> {
    this.#statusBar.statusBarColor();
    this.#sync.startSyncFromAws();
    await Promise.allSettled([
      this.#configuration.getDefaultSettingsData(enterpriseId),
      this.#configuration.getUserApprovarsData(enterpriseId, force),
      this.#configuration.getUserApprovalData(enterpriseId, force),
      this.#configuration.getCallfeatureData(enterpriseId, force),
      this.#configuration.getSyncSettingJson(enterpriseId),
      this.#calls.generateJWTtoken(session.me),
      this.#configuration.getUserCallStatuses(enterpriseId),
    ]);
  }

  /** The guest of an enterprise, entered without an account. */
  guestUserLogin(entry: { enterprise: { enterprise_id: number | string } }): Promise<LoginReply> {
    return firstValueFrom(this.#rest.signIn('GuestLogin', entry));
  }

  logoutUser(): void {
    this.#accounts.signOutOthers();
    const kept = KEPT_AT_LOGOUT.map((key: string) => [key, LocalStorageUtils.getValue(key)] as const);
    const loginEnterprise = session.enterpriseId;
    this.changeApiEndPoint = stored(storageKeysEnum.API_END_POINT);
    localStorage.clear();
    sessionStorage.clear();
    this.#rest.clearAllApiCache();
    this.openSignIn();
    if (this.changeApiEndPoint) storeValue(storageKeysEnum.API_END_POINT, this.changeApiEndPoint);
    if (this.#configuration.isDemoEnterprisesEnabled) storeValue(storageKeysEnum.LOG_IN_ENTERPRISE_ID, loginEnterprise);
    storeValue(storageKeysEnum.LOGOUT_EVENT, `logout${Math.random()}`);
    for (const [key, value] of kept) storeValue(key, value);
    storeValue(storageKeysEnum.DEFAULT_FONT_SIZE, '1');
    storeValue(storageKeysEnum.DEFAULT_FONT, 'Open Sans');
    this.#language.applyStored();
    this.#calls.unSubscribeForSocketCall();
    this.#navigation.clearAllModuleCache();
    this.forgetToken();
  }

  /** Where that page can't be loaded, nothing of the session stays in sight either. */
  openSignIn(): void {
    this.#router.navigateByUrl('/login').catch(() => {
      // The way back would show it again.
      document.body.replaceChildren();
      location.assign('/login');
    });
  }

  /** Resets the socket and the counts after the session has ended. */
  forgetToken(): void {
    this.#sockets.reset();
    this.#events.publish(eventTopicsEnum.Counts);
  }

  /** Ends every change of session with a reload, so that no cached page, reply or service state survives. */
  reloadApp(keepLogin = true): void {
    if (keepLogin) this.#keptPages.clearModuleRoutesCacheExceptToBeCachedRoute('', 'login');
    else this.#keptPages.clearAllRoutesCache();
    this.#rest.clearAllApiCache();
    location.reload();
  }

  async updateUserLocation(): Promise<void> {
    const position = await this.#platform.position();
    if (position) storeValue(storageKeysEnum.CURRENT_POSITION, position);
  }

  async #readMenus(enterpriseId: number | string, language: string): Promise<StoredValues> {
    const read = <T>(folder: string) =>
      this.#files.getDynamicJsonByPath<T>(`${enterpriseFolder(enterpriseId)}${folder}/`, `${language}.json`, true);
    const [MENU_DATA, LOOKUPS_VIEW_JSON] = await Promise.all([
      read<MenuItem[]>('menu_manager'),
      read<LookupCodeViewJson>('lookup_codes/view'),
    ]);
    return { MENU_DATA, LOOKUPS_VIEW_JSON };
  }

  async #home(enterpriseId: number | string): Promise<string> {
    let path = STANDARD_HOME;
    try {
      const settings = await this.#configuration.getDefaultSettingsData(enterpriseId);
      const account = session.user?.user_account;
      const instance = (stored(storageKeysEnum.INSTANCE) ?? this.#instance).toUpperCase();
      if (Object.values<string | undefined>(demoUsersEnum).includes(account) && instance in instancesEnum)
        return INDUSTRIES;
      path = settings.homeScreen?.shortcutFilter?.home_screen_path || STANDARD_HOME;
    } catch {
      // Fall back to the standard home.
    }
    storeValue(storageKeysEnum.LANDING_PAGE_URL, path);
    return path;
  }

  #rememberAccount(user: LoginUser, token: string): void {
    const accounts = storedObject<StoredLogin[]>(storageKeysEnum.LOGIN_INFO_ARRAY) ?? [];
    const entry: StoredLogin = {
      enterpriseinfo: user.enterprise,
      user_id: user.user_id,
      user_name: user.user_account,
      enterprise_id: user.enterprise.enterprise_id,
      user_image_path: user.user_image_path,
      user_image_name: user.user_image_name,
      user_alias_name: user.user_alias_name,
      user_token: token,
      user_signin_info: 'logout',
      user_profile_id: user.user_profile_id,
    };
    // An account is listed once, with the enterprise that it was in last.
    const known = accounts.find((account) => account.user_name === entry.user_name);
    if (known && known.enterprise_id !== entry.enterprise_id)
      LocalStorageUtils.removeValue(`${storageKeysEnum.LOGIN_DATA}_${known.user_id}_${known.enterprise_id}`);
    if (known) Object.assign(known, entry);
    else accounts.push(entry);
    storeValue(storageKeysEnum.LOGIN_INFO_ARRAY, accounts);
    storeValue(storageKeysEnum.TERMS_USERS, accounts);
  }
}
