import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { LocalStorageUtils } from '../../../core/local-storage.ts';
import { LoggerService } from '../../../core/logger.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';
import { PostReader } from '../post-reader.ts';

const STORED = {
  [storageKeysEnum.WORK_RESOURCE_NAME]: 'NAME',
  [storageKeysEnum.WORK_RESOURCE_ID]: 'ID',
  [storageKeysEnum.WORK_RESOURCE_ROLE]: 'employment_profiles.employment_role.lookup_name',
  [storageKeysEnum.WORK_RESOURCE_DEPT_HEAD]: 'employment_profiles.department_head.work_resource_id',
  [storageKeysEnum.WORK_RESOURCE_SUPERVISOR]: 'employment_profiles.supervisor.work_resource_id',
};

/** The feed is the first page after sign-in, so it stores what the work pages read about the person. */
@Injectable({ providedIn: 'root' })
export class OwnWorkResource {
  readonly #rest = inject(AuthService);
  readonly #pages = inject(PublishedPages);
  readonly #reader = inject(PostReader);
  readonly #logger = inject(LoggerService);

  async getWorkResourceName(): Promise<void> {
    try {
      if (this.#reader.isGuest || !(await this.#pages.of('WORK_RESOURCES'))) return;
      const query = `type=drop&user_profile_id=${this.#reader.me}&enterprise.enterprise_id=${this.#reader.enterpriseId}`;
      const [own] = await this.#rest.getApiCallAsync<object[]>(`api/v1/workresources?${query}`);
      for (const [key, path] of own ? Object.entries(STORED) : [])
        LocalStorageUtils.storeValue(key, valueAt(own, path) ?? '');
    } catch (error) {
      this.#logger.setLoggerError('PostsListComponent', 'getWorkResourceName', error);
    }
  }
}
