/*
 * Reads and saves the UI settings of an enterprise and puts together the pages to choose from. The
 * published module manager file supplies the pages, and a separate request supplies the routes of
 * those that people can start on.
 */
import { inject, Injectable } from '@angular/core';
import {
  type DefaultUiSettings,
  defaultUiSettings,
  type StartPage,
} from '../../../../domain/admin/tenants/default-ui-settings.ts';
import type { ListReply } from '../../../../domain/records/list-reply.ts';
import { ConfigurationService, type ModuleManagerListJson } from '../../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../../core/configuration/published-files.ts';
import { Collections, type RecordFiles } from '../../../core/rest/collections.ts';

/** A page of the module manager; those that people can start on have a route. */
export interface PageChoice {
  readonly ID: number;
  readonly NAME: string;
  readonly page_name: string;
  /**
   * Undefined if the list of start pages has no entry with the same page_name.
   */
  readonly route?: string;
}

@Injectable({ providedIn: 'root' })
export class DefaultUiSettingsService {
  readonly #client = inject(Collections).of(defaultUiSettings);
  readonly #files = inject(PublishedFiles);
  readonly #configuration = inject(ConfigurationService);

  /** The first row is the enterprise's record. */
  get(enterpriseId: number): Promise<ListReply<DefaultUiSettings>> {
    return this.#client.list([['enterprise.enterprise_id', enterpriseId]], true);
  }

  update(seen: DefaultUiSettings, changes: object, files?: RecordFiles): Promise<DefaultUiSettings> {
    // Pass the record as it was last read: its id names the target, and its updatedAt goes along
    // as the state that the changes are based on.
    return this.#client.update(seen._id, changes, files, seen.updatedAt);
  }

  async getPages(enterpriseId: number): Promise<PageChoice[]> {
    // Both are needed for the result, so the failure of either rejects the whole call.
    const [published, routes] = await Promise.all([
      this.#files.getDynamicJson<ModuleManagerListJson>(enterpriseId, 'module_manager', 'list'),
      this.#client.special<StartPage[]>('startpages'),
    ]);
    // The two sources are joined by page_name. A page without a start route stays in the list,
    // which is then sorted by name.
    return (await this.#configuration.getAllPagesFromModuleManagerJSON(published))
      .map(({ ID, NAME, module: { page_name } }) => ({
        ID,
        NAME,
        page_name,
        route: routes.find((page) => page.page_name === page_name)?.route,
      }))
      .sort((a, b) => a.NAME.localeCompare(b.NAME));
  }
}
