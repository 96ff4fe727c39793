/*
 * Reads the published module list of one enterprise and has the configuration service take the
 * pages out of it.
 */
import { inject, Injectable } from '@angular/core';
import {
  ConfigurationService,
  type ModuleManagerListJson,
  type PublishedPage,
} from '../../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../../core/configuration/published-files.ts';

@Injectable({ providedIn: 'root' })
export class ModulePages {
  readonly #files = inject(PublishedFiles);
  readonly #configuration = inject(ConfigurationService);

  /** All pages of an enterprise, enabled or not. */
  async getModuleSettingsList(enterpriseId: number): Promise<PublishedPage[]> {
    // A failed read isn't caught here but rejects to the caller; MyProfileViewComponent logs it
    // and lets its layout fail.
    const modules = await this.#files.getDynamicJson<ModuleManagerListJson>(enterpriseId, 'module_manager', 'list');
    return this.#configuration.getAllPagesFromModuleManagerJSON(modules);
  }
}
