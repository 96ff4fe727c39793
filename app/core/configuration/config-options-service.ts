import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { AuthService } from '../rest/auth-service.ts';
import { queryText } from '../rest/query-text.ts';

/** The named settings of an enterprise. */
@Injectable({ providedIn: 'root' })
export class ConfigOptionsService {
  readonly #rest = inject(AuthService);

  getAll(name: string, enterpriseId: string | number, force = false): Observable<ListReply<ConfigOption>> {
    const query = queryText([
      ['type', 'list'],
      ['configoption_name', name],
      ['enterprise.enterprise_id', enterpriseId],
    ]);
    return this.#rest.getApiCall(`api/v1/configoptions?${query}`, force);
  }

  /** The general settings, which name the languages that the enterprise translates its records into. */
  getTranslateLanguages(enterpriseId: string | number): Promise<ConfigOption[]> {
    const query = queryText([
      ['type', 'drop'],
      ['enterprise.enterprise_id', enterpriseId],
      ['configoption_name', configOptionNamesEnum.GENERAL_SETTINGS],
    ]);
    return this.#rest.read(`api/v1/configoptions?${query}`);
  }

  getsyncSettingsData(enterpriseId: string | number): Promise<ListReply<object>> {
    const query = queryText([
      ['type', 'list'],
      ['configoption_name', configOptionNamesEnum.SYNC_SETTINGS],
      ['enterprise.enterprise_id', enterpriseId],
    ]);
    return this.#rest.read(`api/v1/configoptions?${query}`);
  }
}
