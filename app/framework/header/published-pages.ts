import { inject, Injectable } from '@angular/core';
import type { ModuleManagerListJson, PublishedPage } from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { session } from '../../core/session/session.ts';

/** What the enterprise has set for a page: its views, filters and search fields. */
@Injectable({ providedIn: 'root' })
export class PublishedPages {
  readonly #files = inject(PublishedFiles);
  /** By enterprise and language: one reading serves all rows of a list. */
  readonly #names = new Map<string, Promise<ReadonlyMap<string, string>>>();

  async all(): Promise<PublishedPage[]> {
    const enterprise = session.selectedEnterpriseId;
    const pages = await this.#files.getDynamicJson<ModuleManagerListJson>(enterprise, 'module_manager', 'list');
    return Object.values(pages).flat();
  }

  async of(pageName: string): Promise<PublishedPage | undefined> {
    return (await this.all()).find((page) => page.module.page_name === pageName);
  }

  /** What the enterprise calls the page, in the person's language. */
  async nameOf(pageName: string): Promise<string | undefined> {
    const place = `${session.selectedEnterpriseId}/${this.#files.language()}`;
    const read = async () => new Map((await this.all()).map((page) => [page.module.page_name, page.page_display_name]));
    const names = this.#names.get(place) ?? read();
    this.#names.set(place, names);
    return (await names).get(pageName);
  }
}
