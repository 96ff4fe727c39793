import { inject, Injectable } from '@angular/core';
import type { AdvancedSearchConfig } from '../../../domain/admin/config/module-settings.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { session } from '../../core/session/session.ts';
import type { Option } from '../controls/option.ts';
import type { AdvancedSearchFilter } from './search-filter.ts';

/** The address of a field's options, with the enterprise and the value of the field that it depends on. */
function addressOf({ url = '', parent_field }: AdvancedSearchConfig, filter: AdvancedSearchFilter): string {
  const enterprise = session.selectedEnterpriseId;
  const forParent = parent_field ? url.replace('${parentFieldId}', () => String(filter[parent_field] ?? '')) : url;
  return forParent.replace('${enterpriseId}', () => String(enterprise));
}

/** The options of search fields: from published files, or from the server. */
@Injectable({ providedIn: 'root' })
export class SearchOptions {
  readonly #files = inject(PublishedFiles);
  readonly #rest = inject(AuthService);
  readonly #configuration = inject(ConfigurationService);

  async all(field: AdvancedSearchConfig, filter: AdvancedSearchFilter): Promise<readonly Option[]> {
    const address = addressOf(field, filter);
    return address.includes('assets') ? this.#fromFile(address, field) : this.#fromServer(address, '');
  }

  /** The options whose names hold the text: the server knows more than the list that is shown. */
  async matching(
    field: AdvancedSearchConfig,
    filter: AdvancedSearchFilter,
    options: readonly Option[],
    text: string,
  ): Promise<readonly Option[]> {
    const address = addressOf(field, filter);
    return address.includes('api')
      ? this.#fromServer(address, text)
      : this.#configuration.getFilteredDynamicJSONData(options, 'NAME', text);
  }

  /** A file is a list, or an object of lists of which a field can take one. */
  async #fromFile(
    address: string,
    { is_dependency, dependency_value }: AdvancedSearchConfig,
  ): Promise<readonly Option[]> {
    const end = address.lastIndexOf('/') + 1;
    const content = await this.#files.getDynamicJsonByPath<Option[] | Record<string, Option[] | undefined>>(
      address.slice(0, end),
      // Published files exist in every language; an address names the English one.
      address.endsWith('/en.json') ? `${this.#files.language()}.json` : address.slice(end),
    );
    if (Array.isArray(content)) return content;
    if (is_dependency && dependency_value) return content[dependency_value] ?? [];
    return Object.values(content).flatMap((options) => options ?? []);
  }

  async #fromServer(address: string, text: string): Promise<readonly Option[]> {
    const start = /[?&]search=$/.test(address) ? address : `${address}${address.includes('?') ? '&' : '?'}search=`;
    const reply = await this.#rest.read<Option[] | ListReply<Option>>(start + encodeURIComponent(text));
    return Array.isArray(reply) ? reply : reply.rows;
  }
}
