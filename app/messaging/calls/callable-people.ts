/*
 * Searches the people directory by text over REST and returns the matching rows, with no directory
 * access treated as an empty result.
 */
import { inject, Injectable } from '@angular/core';
import type { PeopleReply, PersonRow } from '../../../domain/social/groups/person-row.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { queryText } from '../../core/rest/query-text.ts';

/**
 * Sent as the limit of each search; further matches aren't fetched here.
 */
const MOST_ROWS = 50;

/** The enterprise's people as its directory shows them. */
@Injectable({ providedIn: 'root' })
export class CallablePeople {
  readonly #rest = inject(AuthService);

  async search(text: string): Promise<PersonRow[]> {
    const query = queryText([
      ['search', text],
      ['limit', MOST_ROWS],
    ]);
    try {
      return (await this.#rest.read<PeopleReply>(`api/v1/people?${query}`, { fresh: true })).result.result.rows;
    } catch (error) {
      // Fans take calls, but have no directory.
      if (parseApiError(error).status === 403) return [];
      // Other failures reach the caller, so that they can't pass for a search without matches.
      throw error;
    }
  }
}
