import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import type { Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { type MapSettings, mapSettingsOf } from '../../../domain/admin/tenants/map-settings.ts';
import { sportsIndex, type SportPaths, type SportRecord } from '../../../domain/sports/teams/sports-index.ts';
import { AuthService } from '../rest/auth-service.ts';
import { session } from '../session/session.ts';
import { ConfigOptionsService } from './config-options-service.ts';
import { enterpriseFolder, PublishedFiles } from './published-files.ts';

export interface EnterpriseData extends DefaultUiSettings {
  generalSettings: { listType: string };
  mapSettings: MapSettings;
  enterpriseLogo: string;
}

const PACKAGED_BACKGROUND = '/assets/img/login_bg.jpg';

export const topImageOf = ({
  enterprise_top_image_file_path: path,
  enterprise_top_image_file_name: name,
}: Partial<DefaultUiSettings>) => (name ? `${path}/${name}` : '');

/** An enterprise's logos and background picture. */
@Injectable({ providedIn: 'root' })
export class EnterpriseLook {
  readonly #rest = inject(AuthService);
  readonly #files = inject(PublishedFiles);
  readonly #options = inject(ConfigOptionsService);

  readonly #revision = signal(0);

  /** The stored settings. Reactive: the shell follows when an administrator has changed them in this window. */
  storedSettings(): DefaultUiSettings | undefined {
    this.#revision();
    return session.uiSettings;
  }
  settingsChanged(): void {
    this.#revision.update((count) => count + 1);
  }

  getBackGroundImage(): string {
    const base = session.filesUrl ?? this.#rest.apiEndPoint;
    const image = this.storedSettings()?.enterpriseBackgroundImage;
    return image ? base + image : PACKAGED_BACKGROUND;
  }

  /** The settings that an enterprise's public pages and map pages use. */
  async getEnterpriseData(enterpriseId: string | number): Promise<EnterpriseData> {
    const settings = await this.#settings(enterpriseId);
    const listType = settings.general_settings?.facility_list_type?.lookup_name || 'Listing';
    return {
      ...settings,
      generalSettings: { listType },
      mapSettings: mapSettingsOf(settings),
      enterpriseLogo: topImageOf(settings),
    };
  }
  async getEnterpriseConfigData(enterpriseId: string | number) {
    const settings = await this.#settings(enterpriseId);
    const enterprise = await this.#rest.read<Enterprise>(`api/v1/enterprises/${enterpriseId}`);
    return {
      applicationColor: settings.application_color,
      textColor: settings.text_color,
      enterprise_name: enterprise.enterprise_name,
      isCityEnabled: settings.general_settings?.is_city_enabled === true,
      contact_details: enterprise.contact_details,
      topImage: topImageOf(settings),
      mapSettings: mapSettingsOf(settings),
    };
  }
  getconfigPaygatedata(enterpriseId: string | number): Promise<ListReply<ConfigOption>> {
    return firstValueFrom(this.#options.getAll(configOptionNamesEnum.paygatesettings, enterpriseId));
  }

  getJsonData<T>(folder: string, file: string): Promise<T> {
    const path = `assets/enterprises/${folder}`;
    return this.#files.getStaticApiCall<T>(`${path}/${file}`, path, file);
  }
  async getJsonFileData<T>(url: string): Promise<T> {
    const reply = await fetch(url);
    if (!reply.ok) throw new Error(`${reply.status} ${url}`);
    return (await reply.json()) as T;
  }
  getFormattedSportsJSONBySport<T extends SportRecord>(
    sports: readonly T[],
  ): Record<string, T & { pathsJson?: SportPaths }> {
    return sportsIndex(sports);
  }

  #settings(enterpriseId: string | number): Promise<DefaultUiSettings> {
    const folder = `${enterpriseFolder(enterpriseId)}default_ui_settings/`;
    return this.#files.getStaticApiCall(`${folder}defaultUI.json`, folder, 'defaultUI.json');
  }
}
