import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { demoUsersEnum, instancesEnum } from '../../../domain/constants/vocabulary.ts';
import { CallService } from '../../core/calls/call-service.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { INSTANCE_NAME } from '../../core/environment.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { MenuNavigation } from '../../core/navigation/menu-navigation.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { SessionService, STANDARD_HOME } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { SignOut } from './sign-out.ts';

export const INDUSTRIES = '/industries/industries/list';
export const DEMO_ENTERPRISES = '/demoenterprises/demoenterprises/list';

/** Navigation to the enterprise's home page and back to the demo enterprises. */
@Injectable({ providedIn: 'root' })
export class HomeNavigation {
  readonly #navigation = inject(PageNavigation);
  readonly #menus = inject(MenuNavigation);
  readonly #session = inject(SessionService);
  readonly #rest = inject(AuthService);
  readonly #calls = inject(CallService);
  readonly #signOut = inject(SignOut);
  readonly #unsaved = inject(UnsavedInput);
  readonly #instance = inject(INSTANCE_NAME);
  readonly #offersDemos = inject(ConfigurationService).offersDemos;

  /** Demo accounts start on the list of industries. */
  get industriesPageEnable(): boolean {
    const account = session.user?.user_account;
    const isDemo =
      Object.values<string | undefined>(demoUsersEnum).includes(account) &&
      this.#instance.toUpperCase() in instancesEnum;
    return isDemo && this.#menus.leads(INDUSTRIES);
  }
  get isDemoEnterprisesEnabled(): boolean {
    return this.#offersDemos && this.#menus.leads(DEMO_ENTERPRISES);
  }

  async imageClick(): Promise<void> {
    const settings = session.uiSettings;
    await this.#open(settings?.homeScreen?.shortcutFilter?.home_screen_path || STANDARD_HOME);
  }

  backToHome(): Promise<void> {
    return this.#open(INDUSTRIES);
  }

  /** Signs out and clears all storage except the server's address. */
  async redirectToDemoEnterprises(): Promise<void> {
    if (!(await this.#unsaved.mayLeave())) return;
    this.#signOut.record();
    const endPoint = stored(storageKeysEnum.API_END_POINT);
    localStorage.clear();
    if (endPoint) LocalStorageUtils.storeValue(storageKeysEnum.API_END_POINT, endPoint);
    this.#calls.unSubscribeForSocketCall();
    this.#session.forgetToken();
    this.#rest.clearAllApiCache();
    this.#navigation.clearAllModuleCache();
    await this.#open(DEMO_ENTERPRISES);
  }

  async #open(path: string): Promise<void> {
    await this.#navigation.redirectToUrl(path.split('/'));
  }
}
