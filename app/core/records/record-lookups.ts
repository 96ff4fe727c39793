import { inject, Injectable } from '@angular/core';
import { type Observable } from 'rxjs';
import { objectTypesEnum } from '../../../domain/constants/object-types.ts';
import { pageEnum } from '../../../domain/constants/pages.ts';
import type { ApplicationPage } from '../../../domain/admin/config/module-settings.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { TableColumnsReply } from '../../../domain/records/table-columns.ts';
import { AuthService } from '../rest/auth-service.ts';
import { queryText, type QueryPart } from '../rest/query-text.ts';
import { session } from '../session/session.ts';

/** A choice of a record picker. */
export interface RecordOption {
  ID: number;
  NAME: string;
  _id?: number;
  [field: string]: unknown;
}
export interface EnterpriseOption extends RecordOption, EnterpriseRef {
  allow_child_enterprises: boolean;
}
/** A page that an enterprise uses. */
export interface ApplicationEntry extends RecordOption {
  application: LookupRef;
  module: ApplicationPage;
}
type Id = string | number;

/** Object types whose records lie in a collection of another name. */
const COLLECTIONS: Readonly<Record<string, string>> = {
  [pageEnum.USERS.toLowerCase()]: objectTypesEnum.USER_PROFILES,
  [objectTypesEnum.WORK_CLIENTS]: objectTypesEnum.CLIENTS,
  [pageEnum.RESERVATIONS.toLowerCase()]: objectTypesEnum.FACILITY_RESERVATIONS,
};

export const collectionOf = (objectType: string): string => {
  const name = objectType.replace('_', '').replace(' ', '');
  return COLLECTIONS[name.toLowerCase()] ?? name;
};

/** Finds records and the options of record pickers, whatever collection they are in. */
@Injectable({ providedIn: 'root' })
export class RecordLookups {
  readonly #rest = inject(AuthService);

  /** One record by its id, or else the options whose names hold the search text. */
  getObjectName<T = RecordOption[]>(
    objectType: string,
    search = '',
    recordId: Id = '',
    enterpriseId: Id = '',
  ): Promise<T> {
    const collection = collectionOf(objectType);
    if (recordId) return this.#get(`${collection}/${recordId}`);
    const text = encodeURIComponent(search);
    if (collection.toUpperCase() === pageEnum.ENTERPRISES)
      return this.#get(
        `${collection}?type=drop&search=${text}${Number(enterpriseId) > 0 ? `&_id=${enterpriseId}` : '&isadmin=true'}`,
      );
    return this.#get(`${collection}?type=drop&search=${text}&enterprise.enterprise_id=${enterpriseId}`);
  }

  /** The free enterprises below a parent, and the one that the person works in. */
  async getChildEnterprises(parentId: Id, search = '', onlyFree = true): Promise<EnterpriseOption[]> {
    const selected = session.selectedEnterprise;
    const children = await this.#get<EnterpriseOption[] | undefined>(
      `enterprises?type=drop${onlyFree ? '&freeenterprise=true' : ''}&parent_enterprise_id=${parentId}&search=${encodeURIComponent(search)}`,
    );
    if (!children) return [];
    const {
      enterprise_id = 0,
      enterprise_name = '',
      short_name = '',
      allow_child_enterprises = false,
    } = selected ?? {};
    const own = {
      _id: enterprise_id,
      ID: enterprise_id,
      NAME: enterprise_name,
      allow_child_enterprises,
      enterprise_id,
      enterprise_name,
      short_name,
    };
    return [...children, ...(selected ? [own] : [])].sort((a, b) => a.short_name.localeCompare(b.short_name));
  }

  getEnterprisesViewData(enterpriseId: Id): Promise<Enterprise> {
    return this.#get(`enterprises/${enterpriseId}`);
  }
  getFreeEnterpriseDropdown(): Promise<EnterpriseOption[]> {
    return this.#get('enterprises?type=drop&is_predefined=false&search=');
  }
  /** The enterprise that new records belong to. */
  getSelcetedEnterpriseObj(): EnterpriseRef {
    const option = session.selectedEnterprise;
    // The id alone is stored too. Nobody else's 0 may stand in for it: that is the platform.
    const id = session.hasSelectedEnterprise ? session.selectedEnterpriseId : session.enterpriseId || 0;
    return {
      enterprise_id: Number(option?.enterprise_id ?? option?._id ?? option?.ID ?? id),
      enterprise_name: option?.enterprise_name ?? '',
      short_name: option?.short_name ?? option?.NAME ?? session.selectedEnterpriseName,
    };
  }

  getUsers(enterpriseId: Id, search = '', _unused = '', condition = ''): Promise<RecordOption[]> {
    return this.#pick('userprofiles', enterpriseId, search, [['condition', condition]]);
  }
  getUserProfileDetails(profileId: Id): Promise<UserProfile> {
    return this.#get(`userprofiles/${profileId}`);
  }
  getworkresourcesList(enterpriseId: Id, search = ''): Promise<RecordOption[]> {
    return this.#pick('workresources', enterpriseId, search);
  }
  getViewWorkResourcesList(workResourceId: Id): Promise<RecordOption[]> {
    return this.#get(`workresources/${workResourceId}?type=drop`);
  }
  getStatesList(countryId: Id, search = '', enterpriseId: Id = ''): Promise<ListReply<RecordOption>> {
    const query = queryText([
      ['type', 'list'],
      ['country_id', countryId],
      ['search', search],
      ['enterprise.enterprise_id', enterpriseId],
    ]);
    return this.#rest.read(`api/v1/states?${query}`, { signedIn: false });
  }

  /** The group's active members; the id arrives as JSON text. */
  getGroupById(groupId: string, search = ''): Observable<ListReply<RecordOption>> {
    const query = queryText([
      ['type', 'list'],
      ['groupId', String(JSON.parse(groupId))],
      ['memberStatus', 'is_active'],
      ['search', search],
    ]);
    return this.#rest.getApiCall(`api/v1/groupmembers?${query}`);
  }
  getGroupsIds(): Promise<{ group_id: number }[]> {
    return this.#get('groups?type=mine', true);
  }
  getGroupsIdsForEntZero(enterpriseId: Id): Promise<{ group_id: number }[]> {
    return this.#get(`groups?type=mine&enterprise.enterprise_id=${enterpriseId}`, true);
  }
  getChatInfo<T>(id: Id, kind: string): Promise<T> {
    return this.#get(
      `conversations?${queryText([
        ['type', 'with'],
        ['kind', kind],
        ['with', id],
      ])}`,
    );
  }
  getAttachmentsList(objectType: string, objectId: Id, skip = '', limit = '', sort = ''): Promise<ListReply<object>> {
    const query = queryText([
      ['type', 'list'],
      ['object_type', objectType],
      ['object_id', objectId],
      ['skip', skip],
      ['limit', limit],
      ['sort', sort],
    ]);
    return this.#get(`attachments?${query}`, true);
  }
  /** The pages of the enterprise, each with the application that it belongs to. */
  getApplicationNames(enterpriseId: Id): Promise<ApplicationEntry[]> {
    return this.#get(`modulesettings?type=drop&enterprise.enterprise_id=${enterpriseId}`);
  }
  getTableColumns(table: string, search = ''): Promise<TableColumnsReply> {
    return this.#get(
      `tablecolumnsapi?${queryText([
        ['tablename', table],
        ['search', search],
      ])}`,
    );
  }
  getpagestats<T>(enterpriseId: Id, application: string, page: string, search = ''): Promise<T> {
    return this.#get(
      `statdefinations?${queryText([
        ['type', 'pagestats'],
        ['enterprise.enterprise_id', enterpriseId],
        ['application', application],
        ['page', page],
        ['search', search],
      ])}`,
      true,
    );
  }
  getpageLevelStats<T>(page: string, enterpriseId: Id, search = '', language = ''): Promise<T> {
    return this.#get(
      `statdefinations?${queryText([
        ['type', 'pagelevelstats'],
        ['page', page],
        ['enterprise.enterprise_id', enterpriseId],
        ['search', search],
        ['language', language],
      ])}`,
      true,
    );
  }
  /** A person asks to be called back. */
  createCalldata(request: object): Promise<object> {
    return this.#rest.write('POST', 'api/v1/callrequests', request, { adds: true });
  }
  /** Renews a token that has expired or soon will. */
  updateToken(token: string): Observable<{ result: string }> {
    return this.#rest.postApiCall('api/v1/users?action=RenewToken', { token });
  }

  #get<T>(path: string, force = false): Promise<T> {
    return this.#rest.read<T>(`api/v1/${path}`, { fresh: force });
  }
  #pick(
    collection: string,
    enterpriseId: Id,
    search: string,
    more: readonly QueryPart[] = [],
  ): Promise<RecordOption[]> {
    return this.#get(
      `${collection}?${queryText([['type', 'drop'], ['enterprise.enterprise_id', enterpriseId], ['search', search], ...more])}`,
    );
  }
}
