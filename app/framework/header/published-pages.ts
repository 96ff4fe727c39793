import { inject, Injectable, signal } from '@angular/core';
import type { ApplicationPage } from '../../../domain/admin/config/module-settings.ts';
import type { ModuleManagerListJson, PublishedPage } from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { session } from '../../core/session/session.ts';

/** What the enterprise has set for a page: its views, filters and search fields. */
@Injectable({ providedIn: 'root' })
export class PublishedPages {
  readonly #files = inject(PublishedFiles);
  /** By enterprise and language: one reading serves all rows of a list. */
  readonly #names = new Map<string, Promise<ReadonlyMap<string, string>>>();
  readonly #read = signal<Readonly<Record<string, ReadonlyMap<string, string>>>>({});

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
    return (await this.#namesIn(this.#place())).get(pageName);
  }

  /** The same for titles and texts of forms, which can't wait: the name stored with the record until the pages are read. */
  shown(page: Partial<ApplicationPage> | null | undefined): string {
    const { page_name = '', page_display_name = '' } = page ?? {};
    const place = this.#place();
    const names = this.#read()[place];
    if (!names) void this.#namesIn(place).then((read) => this.#read.update((all) => ({ ...all, [place]: read })));
    return names?.get(page_name) ?? page_display_name;
  }

  #place(): string {
    return `${session.selectedEnterpriseId}/${this.#files.language()}`;
  }
  #namesIn(place: string): Promise<ReadonlyMap<string, string>> {
    const read = async () => new Map((await this.all()).map((page) => [page.module.page_name, page.page_display_name]));
    const names = this.#names.get(place) ?? read();
    this.#names.set(place, names);
    return names;
  }
}
