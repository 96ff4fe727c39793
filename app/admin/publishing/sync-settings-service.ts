import { inject, Injectable } from '@angular/core';
import {
  type DataVersion,
  dataVersion,
  isPublishablePage,
  type PublishRequest,
} from '../../../domain/admin/publishing/data-version.ts';
import type { ModuleManagerListJson, PublishedPage } from '../../core/configuration/configuration-service.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';

/** Publishes a page's data for the devices that sync it, and rolls it back. */
@Injectable({ providedIn: 'root' })
export class SyncSettingsService {
  readonly #versions = inject(Collections).of(dataVersion);
  readonly #rest = inject(AuthService);
  readonly #files = inject(PublishedFiles);

  /** Bypasses the cache and the device's copy: the dates decide what is offered. */
  async getPublishablePages(enterpriseId: number): Promise<PublishedPage[]> {
    const path = `${enterpriseFolder(enterpriseId)}module_manager/list/${this.#files.language()}.json`;
    const pages = Object.values(await this.#rest.file<ModuleManagerListJson>(path)).flat();
    return pages.filter(({ sync_settings }) => isPublishablePage(sync_settings));
  }

  publishData(request: PublishRequest): Promise<unknown> {
    return this.#versions.run(request.isMasterPublish ? 'masterpublish' : 'publish', request);
  }

  async getVersions(enterpriseId: number, pageId: string, isMaster: boolean): Promise<DataVersion[]> {
    const query = [
      ['enterprise.enterprise_id', enterpriseId],
      ['page.page_id', pageId],
      ['limit', 50],
    ] as const;
    const { rows } = await this.#versions.list(query, true);
    return rows.filter(({ is_master }) => is_master || !isMaster);
  }

  rollback(versionId: number, isMaster: boolean): Promise<unknown> {
    return this.#versions.run(isMaster ? 'masterrollback' : 'rollback', {}, versionId);
  }
}
