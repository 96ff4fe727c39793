/*
 * Asks the people endpoint for one page at a time, within the selected enterprise and in the
 * session's language. The two list methods only put query parts together; read() adds the
 * session's own parts, sends the request and decides what a failure means. Callers with other
 * parts go to read() directly.
 */
import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import { NO_SEARCH, type PeopleReply } from '../../../../domain/social/groups/person-row.ts';
import { stored } from '../../../core/local-storage.ts';
import { parseApiError } from '../../../core/rest/api-error.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { queryText, type QueryPart } from '../../../core/rest/query-text.ts';
import { session } from '../../../core/session/session.ts';

/** One group's id, or several. */
export type GroupIds = number | string | readonly (number | string)[];

/**
 * A 404 counts as offline only while the stored network mode says so; otherwise it stays an error
 * for the caller.
 */
const isOffline = ({ status }: { status: number }) =>
  status === 0 || (status === 404 && stored(storageKeysEnum.NETWORK_MODE) === 'Offline');

/** Reads the people of the selected enterprise, page by page. */
@Injectable({ providedIn: 'root' })
export class PeopleListService {
  readonly #rest = inject(AuthService);

  /**
   * `skip` carries the page number itself, not a number of rows.
   */
  getPeopleList(page: number, rows: number): Promise<PeopleReply> {
    return this.read([
      ['skip', page],
      ['limit', rows],
    ]);
  }

  /**
   * Several group ids become one text: [4, 7] is sent as "4,7".
   */
  getSearchUsersList(page: number, rows: number, search: string, groupId?: GroupIds, organizerId?: number | string) {
    return this.read([
      ['skip', page],
      ['limit', rows],
      ['search', search || NO_SEARCH],
      ['groupIds', groupId?.toString()],
      ['organizer_id', organizerId],
    ]);
  }

  /** Without a connection it answers with what the same request brought last. */
  async read(query: readonly QueryPart[]): Promise<PeopleReply> {
    const own: QueryPart[] = [
      ['enterprise.enterprise_id', session.selectedEnterpriseId],
      ['language', session.language],
    ];
    // The session's parts win: an enterprise or language in the caller's query is dropped, not
    // sent twice.
    const path = `api/v1/people?${queryText([...own, ...query.filter(([key]) => !own.some(([name]) => name === key))])}`;
    try {
      return await this.#rest.read<PeopleReply>(path, { fresh: true });
    } catch (error) {
      if (!isOffline(parseApiError(error))) throw error;
      // Without `fresh` an earlier answer will do. If this read fails as well, its error reaches
      // the caller.
      return this.#rest.read<PeopleReply>(path);
    }
  }
}
