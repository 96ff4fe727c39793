/*
 * Asks for the groups of one enterprise, typed down to their id and name.
 */
import { inject, Injectable } from '@angular/core';
import { group, type Group } from '../../../../domain/social/groups/group.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { session } from '../../../core/session/session.ts';

@Injectable({ providedIn: 'root' })
export class PeopleFilterService {
  readonly #groups = inject(Collections).of(group);

  /**
   * The default is evaluated at each call, so another selected enterprise counts from the next
   * call on.
   */
  getGroupsList(enterpriseId = session.selectedEnterpriseId) {
    return this.#groups.pick<Pick<Group, '_id' | 'group_name'>>([['enterprise.enterprise_id', enterpriseId]], true);
  }
}
