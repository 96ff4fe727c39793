import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { themeModesEnum } from '../../../domain/constants/vocabulary.ts';
import { takesGuests } from '../../../domain/admin/tenants/guest-entry.ts';
import type { LoginHistoryInfo, LoginRequest } from '../../../domain/admin/users/login.ts';
import { enterpriseIn } from '../../../domain/notifications/enterprise-links.ts';
import { CallService } from '../../core/calls/call-service.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { BUILD_JSON } from '../../core/environment.ts';
import { LocalStorageUtils, stored, storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { DeviceFacts } from '../../core/platform/device-facts.ts';
import { PushTokens } from '../../core/platform/push-tokens.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import {
  type LoginReply,
  SessionService,
  STANDARD_HOME,
  type StoredLogin,
} from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { StoredAccounts } from '../../core/session/stored-accounts.ts';
import { AppLanguage } from '../../core/texts/app-language.ts';
import { ThemeService } from '../../core/themes/theme-service.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { guestHomeOf } from '../landing/next-screen.ts';
import { DEMO_ENTERPRISES, INDUSTRIES } from '../menus/home-navigation.ts';
import { EnterpriseEntry } from '../public/enterprise-entry.ts';
import { PublicFrameComponent } from '../public/public-frame.component.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';
import { LoginService } from './login-service.ts';
import { isMember } from '../landing/first-page-of-members.ts';
import { signInRefusal } from './sign-in-refusals.ts';

const SETTLE_MS = 500;

const { storeValue } = LocalStorageUtils;

/** The page that was asked for, and the enterprise that its link names. Whoever turns back is shown another one, or none. */
function askedPage(shown: number | undefined) {
  const asked = enterpriseIn(stored(storageKeysEnum.REQUEST_URL) ?? '/');
  if (!asked.enterpriseId || asked.enterpriseId === shown) return asked;
  LocalStorageUtils.removeValue(storageKeysEnum.REQUEST_URL);
  return enterpriseIn('/');
}

const settle = () => new Promise((resolve) => setTimeout(resolve, SETTLE_MS));

@Component({
  selector: 'app-login',
  imports: [InputComponent, MatButtonModule, PublicFrameComponent, RouterLink, ShortFormComponent, TranslatePipe],
  templateUrl: './login.component.html',
  styles: `
    .forgot {
      align-self: end;
    }
    nav {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: 8px;
      margin-top: 24px;
    }
    .fas {
      margin-inline-end: 8px;
    }
  `,
})
export class LoginComponent {
  readonly #loginService = inject(LoginService);
  readonly #accounts = inject(StoredAccounts);
  readonly #session = inject(SessionService);
  readonly #entry = inject(EnterpriseEntry);
  readonly #configuration = inject(ConfigurationService);
  readonly #calls = inject(CallService);
  readonly #theme = inject(ThemeService);
  readonly #device = inject(DeviceFacts);
  readonly #dialogs = inject(Dialogs);
  readonly #logger = inject(LoggerService);
  readonly #refusals = inject(Refusals);
  readonly #translate = inject(TranslateService);
  readonly #language = inject(AppLanguage);
  readonly #router = inject(Router);
  readonly #build = inject(BUILD_JSON);
  /** Opened from the landing page, where no enterprise is chosen. */
  readonly #anyEnterprise = inject(ActivatedRoute).snapshot.queryParamMap.get('enterprise') === 'any';
  readonly #asked = askedPage(this.#anyEnterprise ? undefined : session.uiSettings?.enterprise?.enterprise_id);

  /** The person who was picked among the device's accounts. */
  protected readonly userName = signal(stored(storageKeysEnum.CLICK_USER) ?? '');
  protected readonly password = signal('');
  protected readonly error = signal('');
  protected readonly disableSubmitBtn = signal(false);
  protected readonly spinner = signal(false);
  protected readonly isRegistrationEnabled = signal(false);
  protected readonly isGuestUserEnabled = signal(false);
  protected readonly offersDemos = this.#configuration.offersDemos;
  readonly #defaultUiData = session.uiSettings;
  /** That of the build, of the link, or else the one that was worked in last. */
  protected readonly loginEnterpriseId = Number(
    this.#build.enterprise_id || (this.#asked.enterpriseId ?? session.enterpriseId),
  );
  protected readonly followsLink = this.loginEnterpriseId === this.#asked.enterpriseId;
  protected readonly enterpriseName = this.#anyEnterprise
    ? ''
    : ((this.followsLink ? this.#defaultUiData : session)?.enterprise?.enterprise_name ?? '');
  protected readonly backgroundColor = this.#defaultUiData?.footer_menu_info?.background_color || '#0057b2';
  #forceRefresh = false;
  fcmtoken = '';
  browserToken = '';

  constructor() {
    void this.#readPushTokens(inject(PushTokens));
    void this.getBuildJSON();
    void this.#device.getIpAddress();
    inject(PageNavigation)
      .currentEvent.pipe(takeUntilDestroyed())
      .subscribe((module) => (this.#forceRefresh ||= module === 'login'));
    storeValue(storageKeysEnum.DEVICE_NAME, this.#device.deviceInfo.device);
    LocalStorageUtils.removeValue(storageKeysEnum.ROUTE_HISTORY);
    this.#showEnterpriseLook();
    inject(DestroyRef).onDestroy(() => document.body.classList.remove('loginbody'));
  }

  /** Decides what the page offers beside the sign-in. */
  async getBuildJSON(): Promise<void> {
    const settings = this.#defaultUiData;
    const build = this.#build;
    this.isRegistrationEnabled.set(
      settings ? !!settings.screens?.loginScreen?.is_signup_enabled : build.is_registration_link_enable,
    );
    this.isGuestUserEnabled.set(
      settings ? !!settings.guest_user_settings?.is_guest_user_enabled : build.is_guest_user_link_enable,
    );
    if (!build.enterprise_id) return;
    try {
      const own = await this.#configuration.getDefaultSettingsData(build.enterprise_id);
      this.isGuestUserEnabled.set(takesGuests(own) && !!own.guest_user_settings?.is_guest_user_link_enable);
    } catch (error) {
      this.#logger.setLoggerError('LoginComponent', 'getBuildJSON', error);
    }
  }

  async authentication(): Promise<void> {
    const blank = !this.userName() ? 'COMMON_FIELDS.USER_NAME' : !this.password() ? 'USERS.PASSWORD' : undefined;
    if (blank) {
      const [field, text] = [blank, 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK'].map(
        (key) => this.#translate.instant(key) as string,
      );
      this.error.set(`${field}${text}`);
      return;
    }
    this.error.set('');
    this.#wait(true);
    void this.#device.getDeviceId();
    try {
      await this.#signedIn(await this.#loginService.getLogin(this.#request()));
    } catch (failure) {
      this.#wait(false);
      const refusal = signInRefusal(parseApiError(failure));
      if (!refusal) this.#logger.setLoggerError('LoginComponent', 'getLoginwebAuthentication', failure);
      this.error.set(refusal ?? this.#refusals.explain(failure));
    }
  }

  /** Enters an enterprise without an account, and goes on to the page of the link that has led here. */
  async redirectToEnterprises(): Promise<void> {
    if (isMember()) {
      await this.#router.navigateByUrl(session.landingPage ?? STANDARD_HOME);
      return;
    }
    const enterpriseId = this.loginEnterpriseId;
    if (Number.isNaN(enterpriseId)) {
      void this.#router.navigateByUrl(INDUSTRIES);
      return;
    }
    this.#wait(true);
    try {
      const settings = await this.#entry.enterAsGuest(enterpriseId);
      setTimeout(() => void this.#entry.loadSettings(enterpriseId, true), SETTLE_MS);
      this.isGuestUserEnabled.set(takesGuests(settings));
      // The page of the link may be for members alone.
      const isOpened =
        this.followsLink && takesGuests(settings) && (await this.#router.navigateByUrl(this.#asked.page));
      if (isOpened) LocalStorageUtils.removeValue(storageKeysEnum.REQUEST_URL);
      else await this.#router.navigateByUrl(guestHomeOf(settings));
    } catch (error) {
      this.#logger.setLoggerError('LoginComponent', 'getDefaultSettingsData', error);
      this.#refusals.show(error);
    }
    this.#wait(false);
  }

  redirectToDemoEnterprises(): void {
    void this.#router.navigateByUrl(DEMO_ENTERPRISES);
  }

  /** A person who is new on this device agrees to the terms first; until then nothing is kept of the sign-in. */
  async #signedIn(reply: LoginReply): Promise<void> {
    const { user } = reply.body!;
    this.#theme.setDefaultTheme(user.preferences);
    this.#language.show(user.preferences?.default_language?.language_code);
    if (!this.#isKnown(this.userName()) && !(await this.#agreesToTerms(reply))) {
      this.#showEnterpriseLook();
      this.#language.applyStored();
      this.#wait(false);
      return;
    }
    const { enterprise_id } = user.enterprise;
    await this.#session.afterLoginSetup(reply);
    this.#calls.setJassCallDetails(reply);
    if (!stored(storageKeysEnum.ONBOARDING_STATUS)) storeValue(storageKeysEnum.ONBOARDING_STATUS, 'onboarding');
    await Promise.all([settle(), this.#entry.loadSettings(enterprise_id, this.#forceRefresh)]);
    await this.#openFirstPage(enterprise_id, user.last_active === user.createdAt);
  }

  async #openFirstPage(enterpriseId: number, isFirstSignIn: boolean): Promise<void> {
    let page: string;
    try {
      const settings = await this.#configuration.getDefaultSettingsData(enterpriseId).catch(() => this.#defaultUiData);
      page = (await this.#session.getLoadingPageURLAfterLogin(enterpriseId, settings, isFirstSignIn)).navigationURL;
    } catch {
      page = STANDARD_HOME;
      storeValue(storageKeysEnum.LANDING_PAGE_URL, page);
    }
    // The new page enters the link's enterprise, or says why it can't: a notice of this one would end with it.
    if (enterpriseIn(page).enterpriseId) return location.replace(page);
    // The way back doesn't lead to the sign-in again.
    const inPlace = { replaceUrl: true };
    // A page that somebody else has left may be closed to this person.
    if (!(await this.#router.navigateByUrl(page, inPlace))) await this.#router.navigateByUrl('/', inPlace);
    this.#session.reloadApp();
  }

  async #readPushTokens(push: PushTokens): Promise<void> {
    try {
      [this.fcmtoken, this.browserToken] = await Promise.all([push.getFcmToken(), push.getBrowserToken()]);
    } catch (error) {
      this.#logger.setLoggerError('LoginComponent', 'getFcmToken', error);
    }
  }

  #isKnown(name: string): boolean {
    const known = storedObject<StoredLogin[]>(storageKeysEnum.TERMS_USERS) ?? [];
    return known.some((account) => account.user_name === name || account.user_alias_name === name);
  }

  async #agreesToTerms(reply: LoginReply): Promise<boolean> {
    const { TermsPopupComponent } = await import('./terms-popup.component.ts');
    const data = { data: reply, statusName: 'Cancel', enterprise_id: this.loginEnterpriseId, pageName: 'enterprises' };
    return (
      (await this.#dialogs.open<boolean>(TermsPopupComponent, {
        data,
        panelClass: 'cancelstatuspopup',
        disableClose: true,
        width: '520px',
      })) === true
    );
  }

  #request(): LoginRequest {
    const { browser, browser_version, os, userAgent } = this.#device.deviceInfo;
    storeValue(storageKeysEnum.USER_AGENT, userAgent);
    const historyObj: LoginHistoryInfo = {
      username: this.userName(),
      user_account: this.userName(),
      fcmtoken: this.fcmtoken,
      browsertoken: this.browserToken,
      browser_name: browser,
      browser_version,
      OS: os,
      user_agent: userAgent,
      device_type: this.#device.epicFunction(),
      ip_address: stored(storageKeysEnum.IPADDRESS) ?? null,
    };
    return {
      user_account: this.userName(),
      password: this.password(),
      loginEnterpriseId: this.#accounts.signInEnterprise(this.userName(), this.loginEnterpriseId),
      historyObj,
    };
  }

  #showEnterpriseLook(): void {
    document.body.classList.add('loginbody');
    this.#theme.dynamicTheme();
    if (stored(storageKeysEnum.LIGHT_MODE) === themeModesEnum.DARK_MODE) this.#theme.userDarkMode();
  }

  #wait(on: boolean): void {
    this.disableSubmitBtn.set(on);
    this.spinner.set(on);
  }
}
