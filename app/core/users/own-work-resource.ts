/*
 * Finds the signed-in person's employee entry in the selected enterprise and answers whether a
 * record belongs to that person. The lookup also copies details of the entry into local storage.
 * isAbout keeps one promise per enterprise, so repeated questions share a request, while a direct
 * call of getWorkResourceName reads again.
 */
import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { LocalStorageUtils } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { AuthService } from '../rest/auth-service.ts';
import { session } from '../session/session.ts';

/**
 * Storage key on the left, path inside the reply on the right; the dotted paths are resolved by
 * valueAt.
 */
const STORED = {
  [storageKeysEnum.WORK_RESOURCE_NAME]: 'NAME',
  [storageKeysEnum.WORK_RESOURCE_ID]: 'ID',
  [storageKeysEnum.WORK_RESOURCE_ROLE]: 'employment_profiles.employment_role.lookup_name',
  [storageKeysEnum.WORK_RESOURCE_DEPT_HEAD]: 'employment_profiles.department_head.work_resource_id',
  [storageKeysEnum.WORK_RESOURCE_SUPERVISOR]: 'employment_profiles.supervisor.work_resource_id',
};

/** The signed-in person as an employee of the selected enterprise. */
@Injectable({ providedIn: 'root' })
export class OwnEmployment {
  readonly #rest = inject(AuthService);
  readonly #logger = inject(LoggerService);
  readonly #known = new Map<number, Promise<{ ID: number } | undefined>>();

  /** Whether the record is about the signed-in person. */
  async isAbout({
    work_resource,
  }: {
    readonly work_resource: { readonly work_resource_id: number };
  }): Promise<boolean> {
    const enterprise = session.selectedEnterpriseId;
    // The promise itself is kept, not its result, so calls made while the first is still running
    // join it.
    const own = this.#known.get(enterprise) ?? this.getWorkResourceName('OwnEmployment');
    this.#known.set(enterprise, own);
    // Without an entry, Number(undefined) is NaN, which equals no id, so the answer is false.
    return Number((await own)?.ID) === work_resource.work_resource_id;
  }

  /** Stores what the work pages read about the person, and gives the entry of the pick list. A failure is logged. */
  async getWorkResourceName(source: string): Promise<{ ID: number; NAME: string } | undefined> {
    try {
      const query = `type=drop&user_profile_id=${session.me}&enterprise.enterprise_id=${session.selectedEnterpriseId}`;
      const [own] = await this.#rest.read<{ ID: number; NAME: string }[]>(`api/v1/workresources?${query}`);
      // A path without a value is stored as empty text, which overwrites what an earlier
      // enterprise left under that key.
      for (const [key, path] of own ? Object.entries(STORED) : [])
        LocalStorageUtils.storeValue(key, valueAt(own, path) ?? '');
      return own;
    } catch (error) {
      this.#logger.setLoggerError(source, 'getWorkResourceName', error);
      return undefined;
    }
  }
}
