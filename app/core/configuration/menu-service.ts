import { inject, Injectable } from '@angular/core';
import type { MenuItem } from '../../../domain/admin/config/menu.ts';
import { enterpriseFolder, PublishedFiles } from './published-files.ts';

@Injectable({ providedIn: 'root' })
export class MenuService {
  readonly #files = inject(PublishedFiles);

  /** The enterprise's menus in the person's language; fails when they can't be read. */
  serverMenuJsonFromAssets(enterpriseId: string | number): Promise<MenuItem[]> {
    const folder = `${enterpriseFolder(enterpriseId)}menu_manager/`;
    const file = `${this.#files.language()}.json`;
    return this.#files.getStaticApiCallAsync(folder + file, folder, file);
  }
}
