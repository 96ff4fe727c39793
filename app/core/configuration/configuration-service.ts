import { inject, Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import type { GeneralConfigOptions } from '../../../domain/admin/config/general-settings.ts';
import { pageOf, searched, type ListPart } from '../../../domain/admin/config/pick-lists.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { LookupType } from '../../../domain/constants/lookup-types.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { BUILD_JSON, IS_LIVE, type BuildJson } from '../environment.ts';
import { LocalStorageUtils } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { AuthService } from '../rest/auth-service.ts';
import { queryText } from '../rest/query-text.ts';
import { session } from '../session/session.ts';
import { ConfigOptionsService } from './config-options-service.ts';
import { enterpriseFolder, PublishedFiles } from './published-files.ts';

/** A choice of a drop-down, made from a lookup code. */
export interface LookupOption {
  ID: number;
  NAME: string;
  lookup_id: number;
  lookup_name: string;
  lookup_display_name?: string;
  description?: string;
}
export type LookupCodeListJson = Partial<Record<LookupType | (string & {}), LookupOption[]>>;
export type LookupCodeViewJson = Record<string, { lookup_display_name: string }>;

/** The published settings of one page. */
export interface PublishedPage {
  ID: number;
  NAME: string;
  module: { page_id: number; page_name: string; page_display_name: string; underlying_tables?: { name: string }[] };
  application: { lookup_id: number; lookup_name: string };
  page_display_name: string;
  page_routing?: string;
  is_enabled: boolean;
  file_path: string;
  last_published_date?: string;
  actions?: Record<string, boolean>;
  filters: Record<string, boolean>;
  module_settings: Record<string, boolean>;
  display_setttings: Record<string, boolean>;
  cache_settings: Record<string, boolean>;
  sync_settings: Record<string, boolean>;
  page_configurations?: {
    /** The page shows sponsors' banners. */
    display_advertisements?: boolean;
    sync_config?: { last_synced_date?: string; last_upadted_date?: string; last_published_version?: string };
    cache_config?: { cache_frequency?: number };
  };
  advanced_search_configurations?: object[];
}
export type ModuleManagerListJson = Record<string, PublishedPage[]>;

/** The enterprise's general settings in the shape of an option list's reply. */
export interface GeneralSettings {
  rows: [{ configoption_json: { generalConfigOptions?: Partial<GeneralConfigOptions> } & Record<string, unknown> }];
}

/** 0 is an enterprise too. */
const given = (enterpriseId: string | number | undefined) => (enterpriseId === '' ? undefined : enterpriseId);
const SHARED_FOR_MS = 1000;

/** Reads an enterprise's configuration, and caches in local storage what pages need synchronously. */
@Injectable({ providedIn: 'root' })
export class ConfigurationService {
  readonly #files = inject(PublishedFiles);
  readonly #rest = inject(AuthService);
  readonly #options = inject(ConfigOptionsService);
  readonly #logger = inject(LoggerService);
  readonly #buildJson = inject(BUILD_JSON);

  #shared?: { name: string; until: number; codes: Promise<LookupCodeListJson> };

  voiceCallEnabled = false;
  /** Off in builds that open on one enterprise. */
  isDemoEnterprisesEnabled = true;
  readonly #isLive = inject(IS_LIVE);
  lookupcodeJson: object[] = [];

  constructor() {
    this.getBuildJSON();
  }

  getBuildJSON(): void {
    const { enterprise_id, load_landing_page_without_login } = this.#buildJson;
    if (enterprise_id && load_landing_page_without_login) this.isDemoEnterprisesEnabled = false;
  }

  /** The way back to the demo enterprises. */
  get offersDemos(): boolean {
    return this.isDemoEnterprisesEnabled && !this.#isLive;
  }

  getBuildJSONFile(): Observable<BuildJson> {
    return new Observable((subscriber) => {
      subscriber.next(this.#buildJson);
      subscriber.complete();
    });
  }

  getLookupCodesListJson(enterpriseId: string | number, level: 'list'): Promise<LookupCodeListJson>;
  getLookupCodesListJson(enterpriseId: string | number, level: 'view'): Promise<LookupCodeViewJson>;
  getLookupCodesListJson(
    enterpriseId: string | number,
    level: 'list' | 'view',
  ): Promise<LookupCodeListJson | LookupCodeViewJson> {
    const folder = `${enterpriseFolder(enterpriseId)}lookup_codes/${level}/`;
    const file = `${this.#files.language()}.json`;
    return this.#files.getStaticApiCall(folder + file, folder, file);
  }

  /** The codes of one type whose names hold the search text, in the order of the file. */
  async getLookupTypes(type: string, enterpriseId?: string | number, search = ''): Promise<LookupOption[] | undefined> {
    const enterprise = given(enterpriseId) ?? session.selectedEnterpriseId;
    const path = `${enterpriseFolder(enterprise)}lookup_codes/list/${this.#files.language()}.json`;
    try {
      const codes = (await this.#rest.file<LookupCodeListJson>(path, { from: 'bucket' }))[type];
      return codes && searched(codes, ['lookup_name'], search);
    } catch (error) {
      void this.getFilteredLookupsData(type, search, enterprise);
      throw error;
    }
  }

  async getUserTypes<T extends object>(
    role: string,
    enterpriseId?: string | number,
    search = '',
  ): Promise<T[] | undefined> {
    const enterprise = given(enterpriseId) ?? session.selectedEnterpriseId;
    const path = `${enterpriseFolder(enterprise)}user_types/list/${this.#files.language()}.json`;
    try {
      const types = (await this.#rest.file<Record<string, T[]>>(path, { from: 'bucket' }))[role];
      return types && searched(types, ['user_type_display_name'], search);
    } catch (error) {
      void this.getFilteredUserTypesData(role, search, enterprise);
      throw error;
    }
  }

  /** Copies, since callers change the names of their options. */
  async getFilteredLookupCodes(codes: readonly LookupOption[] | undefined, search = ''): Promise<LookupOption[]> {
    const options = (codes ?? []).map((code) => ({
      ...code,
      ID: Number(code.lookup_id ?? code.ID),
      NAME: code.lookup_display_name ?? code.NAME,
    }));
    return searched(options, ['NAME', 'lookup_name'], search);
  }

  /** The options of a lookup type in the enterprise that the person works in. */
  async lookupOptions(
    type: LookupType | (string & {}),
    search = '',
    enterpriseId?: string | number,
  ): Promise<LookupOption[]> {
    const enterprise = enterpriseId ?? session.selectedEnterpriseId;
    const codes = await this.#lookupFile(enterprise);
    return this.getFilteredLookupCodes(codes[type], search);
  }

  /** A form's fields all request the same large file at once, so they share one request. */
  #lookupFile(enterprise: string | number): Promise<LookupCodeListJson> {
    const name = `${enterprise}/${this.#files.language()}`;
    if (this.#shared?.name !== name || Date.now() > this.#shared.until)
      this.#shared = {
        name,
        until: Date.now() + SHARED_FOR_MS,
        codes: this.#files.getDynamicJson<LookupCodeListJson>(enterprise, 'lookup_codes', 'list'),
      };
    return this.#shared.codes;
  }

  async getFilteredDynamicJSONData<T>(entries: readonly T[], field: string, search: string): Promise<T[]> {
    return searched(entries, [field], search);
  }

  async getFilteredDynamicJSONDataWithPagination<T>(
    entries?: readonly T[],
    paths?: readonly string[],
    search?: string,
    sort?: string,
    page?: number,
    rows?: number,
  ): Promise<ListPart<T>> {
    return pageOf(entries, paths, search, sort, page, rows);
  }

  async getAllPagesFromModuleManagerJSON(pages: ModuleManagerListJson): Promise<PublishedPage[]> {
    return Object.values(pages ?? {}).flat();
  }

  /** Fallback when the lookup file can't be read: fetches from the server, which fills the response cache. */
  async getFilteredLookupsData(type: string, search: string, enterpriseId?: string | number): Promise<void> {
    await this.#tryPicks('lookupcodes', [
      ['lookupType.lookup_type_name', type],
      ['search', search],
      ['enterprise.enterprise_id', enterpriseId],
    ]);
  }
  async getFilteredUserTypesData(role: string, search: string, enterpriseId?: string | number): Promise<void> {
    await this.#tryPicks('usertypes', [
      ['user_role.lookup_name', role],
      ['search', search],
      ['enterprise.enterprise_id', enterpriseId],
    ]);
  }

  /** Before anyone has signed in: one file, or nothing at all when it can't be read. */
  getDataForRegister<T>(enterpriseId: string | number, folder: string, level = ''): Observable<T> {
    const path = `${enterpriseFolder(enterpriseId)}${folder}/${level ? `${level}/` : ''}${this.#files.language()}.json`;
    return new Observable((subscriber) =>
      this.#rest.getApiCallWithOutToken<T>(`api/v1/assetsdata?filepath=${path}`).subscribe({
        next: (file) => subscriber.next(file),
        error: () => undefined,
      }),
    );
  }

  /** The enterprise's lookup codes, kept as one document in the local store. */
  async getPouchDBLookupsData(enterpriseId: string | number): Promise<object[]> {
    const reply = await this.#rest.read<ListReply<{ _id: number | string; enterprise?: { enterprise_id: number } }>>(
      `api/v1/lookupcodes?type=list&lookupCodesJson=true&enterpriseId=${enterpriseId}`,
    );
    const rows = reply.rows ?? [];
    this.lookupcodeJson = rows.map((row) => ({ ...row, _id: String(row._id) }));
    if (!rows.length) return [];
    const { putLookupCodes } = await import('./lookup-store.ts');
    await putLookupCodes({
      _id: String(rows[0]!.enterprise?.enterprise_id ?? enterpriseId),
      lookupcodes: this.lookupcodeJson,
    });
    return this.lookupcodeJson;
  }

  async getgeneralsettings(enterpriseId: string | number): Promise<GeneralSettings> {
    const folder = `${enterpriseFolder(enterpriseId)}enterprise_settings/`;
    const file = 'enterprise_settings.json';
    const configoption_json = await this.#files.getStaticApiCall<GeneralSettings['rows'][0]['configoption_json']>(
      folder + file,
      folder,
      file,
    );
    const settings: GeneralSettings = { rows: [{ configoption_json }] };
    LocalStorageUtils.storeValue(storageKeysEnum.GENERAL_SETTINGS, settings);
    const general = configoption_json.generalConfigOptions;
    this.voiceCallEnabled = general?.['voice_calling'] === true;
    if (this.voiceCallEnabled)
      LocalStorageUtils.storeValue(storageKeysEnum.JITSI_DOMAIN, general?.['jitsi_domain_url']);
    return settings;
  }

  /** The enterprise's default UI settings; they are stored for the login screen. */
  async getDefaultSettingsData(enterpriseId?: string | number): Promise<DefaultUiSettings> {
    const enterprise = given(enterpriseId) ?? session.selectedEnterpriseId;
    const folder = `${enterpriseFolder(enterprise)}default_ui_settings/`;
    const file = 'defaultUI.json';
    const settings = await this.#files.getStaticApiCall<DefaultUiSettings>(folder + file, folder, file);
    this.keepDefaultSettings(settings);
    return settings;
  }

  keepDefaultSettings(settings: DefaultUiSettings): void {
    const store = LocalStorageUtils.storeValue;
    store(storageKeysEnum.DEFAULT_UI_SETTINGS_DATA, settings);
    if (settings.buildingCode?.[0]) store(storageKeysEnum.BUILDING_CODE, settings.buildingCode[0]);
    const base = session.filesUrl ?? this.#rest.apiEndPoint;
    if (settings.enterprise_top_image_file_path) {
      const logo = `${base}${settings.enterprise_top_image_file_path}/${settings.enterprise_top_image_file_name}`;
      store(storageKeysEnum.ENTERPRISE_LOGIN_LOGO, logo);
      store(storageKeysEnum.ENTERPRISE_WEB_LOGO, logo);
      store(
        storageKeysEnum.LOGIN_BACKGROUND_IMAGE,
        settings.enterpriseBackgroundImage ? base + settings.enterpriseBackgroundImage : '',
      );
    }
    const limit = settings.general_settings?.group_locate_selection_limit;
    if (limit !== undefined) store(storageKeysEnum.SELECT_LIMIT, limit);
  }

  getUserApprovarsData(enterpriseId: string | number, force = false): Promise<void> {
    return this.#keepOption(
      configOptionNamesEnum.APPROVERS_SETTING,
      enterpriseId,
      force,
      'getUserApprovarsData',
      (settings) => {
        if (settings['approvers'])
          LocalStorageUtils.storeValue(storageKeysEnum.APPROVER_SETTINGS_DATA, settings['approvers']);
      },
    );
  }
  getUserApprovalData(enterpriseId: string | number, force = false): Promise<void> {
    return this.#keepOption(
      configOptionNamesEnum.APPROVAL_SETTINGS,
      enterpriseId,
      force,
      'getUserApprovalData',
      (settings) => {
        if (settings['approversjson'])
          LocalStorageUtils.storeValue(storageKeysEnum.APPROVAL_SETTINGS_DATA, settings['approversjson']);
      },
    );
  }
  getCallfeatureData(enterpriseId: string | number, force = false): Promise<void> {
    return this.#keepOption(
      configOptionNamesEnum.GENERAL_SETTINGS,
      enterpriseId,
      force,
      'getCallfeatureData',
      (settings) => {
        const general = settings['generalConfigOptions'] as Record<string, unknown> | undefined;
        if (!general) return;
        LocalStorageUtils.storeValue(storageKeysEnum.JITSI_SERVICE, general['jitsi_service']);
        LocalStorageUtils.storeValue(storageKeysEnum.JAAS_SERVICE, general['jaas_service']);
        LocalStorageUtils.storeValue(storageKeysEnum.JITSI_DOMAIN, general['jitsi_domain_url']);
        LocalStorageUtils.storeValue(storageKeysEnum.JAAS_APP_KEY, general['jaas_app_key']);
      },
    );
  }

  async getUserCallStatuses(enterpriseId: string | number): Promise<void> {
    try {
      const codes = await this.getLookupCodesListJson(enterpriseId, 'list');
      const options = await this.getFilteredLookupCodes(codes['CALL_PARTICIPANT_STATUSES']);
      LocalStorageUtils.storeValue(storageKeysEnum.USER_CALL_STATUSES, options);
    } catch (error) {
      this.#logger.setLoggerError('ConfigurationService', 'getUserCallStatuses', error);
    }
  }

  async getSyncSettingJson(enterpriseId: string | number): Promise<void> {
    try {
      const { rows } = await this.getSyncSettingsJson(configOptionNamesEnum.SYNC_SETTINGS, enterpriseId);
      if (rows) LocalStorageUtils.storeValue(storageKeysEnum.SYNC_SETTINGS, rows);
    } catch (error) {
      this.#logger.setLoggerError('ConfigurationService', 'getSyncSettingJson', error);
    }
  }

  getSyncSettingsJson(_name: string, enterpriseId: string | number): Promise<ListReply<object>> {
    return this.#options.getsyncSettingsData(enterpriseId);
  }

  #keepOption(
    name: string,
    enterpriseId: string | number,
    force: boolean,
    operation: string,
    keep: (settings: Record<string, unknown>) => void,
  ) {
    return new Promise<void>((resolve) =>
      this.#options.getAll(name, enterpriseId, force).subscribe({
        next: (reply: ListReply<ConfigOption>) => {
          const settings = reply.rows[0]?.configoption_json;
          if (settings && !Array.isArray(settings)) keep(settings);
        },
        error: (error) => {
          this.#logger.setLoggerError('ConfigurationService', operation, error);
          resolve();
        },
        complete: resolve,
      }),
    );
  }

  async #tryPicks(collection: string, query: Parameters<typeof queryText>[0]): Promise<void> {
    try {
      await this.#rest.read(`api/v1/${collection}?${queryText([['type', 'drop'], ...query])}`);
    } catch (error) {
      this.#logger.setLoggerError('ConfigurationService', `getFiltered:${collection}`, error);
    }
  }
}
