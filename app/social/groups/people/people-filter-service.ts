import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import { group, type Group } from '../../../../domain/social/groups/group.ts';
import { stored } from '../../../core/local-storage.ts';
import { Collections } from '../../../core/rest/collections.ts';

@Injectable({ providedIn: 'root' })
export class PeopleFilterService {
  readonly #groups = inject(Collections).of(group);

  getGroupsList(enterpriseId = stored(storageKeysEnum.SELECTED_ENTERPRISE)) {
    return this.#groups.pick<Pick<Group, '_id' | 'group_name'>>([['enterprise.enterprise_id', enterpriseId]], true);
  }
}
