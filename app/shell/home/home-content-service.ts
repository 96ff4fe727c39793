import { inject, Injectable } from '@angular/core';
import { linkedMarkup } from '../../../domain/records/linked-text.ts';
import type { StaticContent } from '../../../domain/admin/tenants/custom-screen-content.ts';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { LoggerService } from '../../core/logger.ts';

/** What an enterprise publishes for its home page. */
@Injectable({ providedIn: 'root' })
export class HomeContentService {
  readonly #files = inject(PublishedFiles);
  readonly #logger = inject(LoggerService);

  getDefaultSettingsData(enterpriseId: string | number): Promise<DefaultUiSettings> {
    return this.#read(enterpriseId, 'default_ui_settings', 'defaultUI.json');
  }
  getContentPagesList(enterpriseId: string | number): Promise<StaticContent[]> {
    return this.#read(enterpriseId, 'custom_screen_static_content', 'staticcontent.json');
  }

  /** A plain text as markup in which addresses and telephone numbers are links. */
  linkify(text: string | undefined): string | undefined {
    if (!text) return undefined;
    try {
      return linkedMarkup(text);
    } catch (error) {
      this.#logger.setLoggerError('HomeContentService', 'linkify', error);
      return undefined;
    }
  }

  #read<T>(enterpriseId: string | number, name: string, file: string): Promise<T> {
    const folder = `${enterpriseFolder(enterpriseId)}${name}/`;
    return this.#files.getStaticApiCall(folder + file, folder, file);
  }
}
