/*
 * Reads the choices for the group and organizer pickers from the special collections of the given
 * core. Both public methods end in one private read, which narrows by enterprise and search text.
 */
import { inject, Injectable } from '@angular/core';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { Options } from '../../framework/forms/form-field.ts';

/** Whom a survey or a poll may be put to, and by whom. */
@Injectable({ providedIn: 'root' })
export class AudienceService {
  readonly #collections = inject(Collections);

  /** The groups that the signed-in person may address. */
  getGroupList(core: AnyCore, enterpriseId: number, search: string): Promise<Options> {
    return this.#read(core, 'groups', enterpriseId, search);
  }

  async getOrganizers(core: AnyCore, enterpriseId: number, groupIds: number[], search: string): Promise<Options> {
    // Without a chosen group nothing is requested and the list is empty. Groups [3, 7] go into the
    // query as "3,7".
    return groupIds.length ? this.#read(core, 'organizers', enterpriseId, search, groupIds.join()) : [];
  }

  async #read(core: AnyCore, type: string, enterpriseId: number, search: string, groupIds?: string): Promise<Options> {
    const query = [
      ['enterprise.enterprise_id', enterpriseId],
      ['group_ids', groupIds],
      ['search', search],
    ] as const;
    const found = await this.#collections.of(core).special<Options>(type, query, true);
    // Each option is copied with the search that found it, an empty one included.
    return found.map((option) => ({ ...option, foundBy: search }));
  }
}
