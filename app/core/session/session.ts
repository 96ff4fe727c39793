import type { MenuItem } from '../../../domain/admin/config/menu.ts';
import { spokenLanguage } from '../../../domain/admin/config/languages.ts';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import type { LoginUser } from '../../../domain/admin/users/login.ts';
import type { UserPreferences } from '../../../domain/admin/users/preferences.ts';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { GeneralSettings } from '../configuration/configuration-service.ts';
import { stored, storedObject } from '../local-storage.ts';

/** As a sign-in stores it, or a choice from a list. */
interface SelectedEnterprise extends Partial<EnterpriseRef> {
  readonly _id?: number;
  readonly ID?: number;
  readonly NAME?: string;
  readonly allow_child_enterprises?: boolean;
  readonly parent_enterprise_id?: number | { readonly _id: number };
}

// `stored` doesn't take the session's keys: here alone they are any texts.
const textIn = (key: string) => stored(key);
const objectIn = <T>(key: string) => storedObject<T>(key);
const numberIn = (key: string) => Number(textIn(key) ?? NaN);

/**
 * Who is signed in, where, and with which preferences, as `SessionService` has stored it. Each read looks into the
 * storage: a sign-in, a switch of the enterprise or another tab may have changed it. An id that is missing is `NaN`,
 * which equals nothing.
 */
class Session {
  get token(): string | undefined {
    return textIn(keys.TOKEN);
  }

  get user(): (LoginUser & { token: string }) | undefined {
    return objectIn(keys.USER);
  }
  /** The account's id. Records name people by their profile's. */
  get userId(): number {
    return numberIn(keys.USER_ID);
  }
  /** The person's user profile. */
  get me(): number {
    return numberIn(keys.LOG_IN_USER_ID);
  }
  get role(): string {
    return textIn(keys.LOGIN_USER_ROLE) ?? '';
  }
  get isGuest(): boolean {
    return this.role === 'GUEST_USER';
  }

  /** The enterprise that was signed in to, or that a visitor has chosen for it. */
  get enterprise(): LoginUser['enterprise'] | undefined {
    return objectIn(keys.ENTERPRISE);
  }
  get enterpriseId(): number {
    return numberIn(keys.LOG_IN_ENTERPRISE_ID);
  }
  /** The enterprise that the person works in. */
  get selectedEnterprise(): SelectedEnterprise | undefined {
    return objectIn(keys.SELECTED_ENTERPRISE_OBJ);
  }
  /** The platform's while none is selected. */
  get selectedEnterpriseId(): number {
    return this.hasSelectedEnterprise ? numberIn(keys.SELECTED_ENTERPRISE) : 0;
  }
  get hasSelectedEnterprise(): boolean {
    return textIn(keys.SELECTED_ENTERPRISE) !== undefined;
  }
  get selectedEnterpriseName(): string {
    return textIn(keys.SELECTED_ENTERPRISE_NAME) ?? '';
  }
  /** Whose public content is shown: the selected enterprise's, or else its parent's. */
  get contentEnterpriseId(): number | undefined {
    const id = textIn(keys.SELECTED_ENTERPRISE) ?? textIn(keys.PARENT_ENTERPRISE_ID);
    return id === undefined ? undefined : Number(id);
  }

  /** Visitors read the app in their browser's language. */
  get language(): string {
    return textIn(keys.LOGIN_USER_LANGUAGE) ?? spokenLanguage(navigator.languages);
  }
  get preferences(): UserPreferences {
    return objectIn(keys.LOGIN_USER_PREFERENCES) ?? {};
  }
  get rowsPerPage(): number | undefined {
    return Number(textIn(keys.DEFAULT_ROWS_PER_PAGE)) || undefined;
  }
  get timeZone(): LookupRef | undefined {
    return objectIn(keys.TIMEZONE_OBJ);
  }
  get dateFormat(): LookupRef | undefined {
    return objectIn(keys.DATE_FORMATE_OBJ);
  }
  get currency(): LookupRef | undefined {
    return objectIn(keys.DEFAULT_CURRENCY);
  }
  /** An amount as the person writes it. */
  get amountSample(): string | undefined {
    return textIn(keys.LOGIN_USER_CURRENCY_FORMAT);
  }

  get menus(): MenuItem[] {
    return objectIn(keys.MENU_DATA) ?? [];
  }
  get uiSettings(): DefaultUiSettings | undefined {
    return objectIn(keys.DEFAULT_UI_SETTINGS_DATA);
  }
  get generalSettings(): GeneralSettings | undefined {
    return objectIn(keys.GENERAL_SETTINGS);
  }
  /** The first page after the sign-in. */
  get landingPage(): string | undefined {
    return textIn(keys.LANDING_PAGE_URL);
  }
  /** Where the published files and pictures are, unless the server has them itself. */
  get filesUrl(): string | undefined {
    return textIn(keys.S3_URL);
  }
}

export const session = new Session();
