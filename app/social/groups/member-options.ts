import { inject, linkedSignal, resource, signal, type Signal } from '@angular/core';
import type { PersonRow } from '../../../domain/social/groups/person-row.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { PeopleListService } from './people/people-list-service.ts';
import type { ListedPerson } from './people/people-table.ts';
import { nameOf } from './people/person-columns.ts';

type PersonOption = ListedPerson & { ID: number; NAME: string };

export const asOption = <T extends PersonRow>(person: T) => ({ ...person, ID: person._id, NAME: nameOf(person) });

/** The people of a query as the options of a drop-down that searches on the server. Without a query nothing is read. */
export function memberOptions(query: Signal<readonly QueryPart[] | undefined>, showError: (line: string) => void) {
  const [people, refusals] = [inject(PeopleListService), inject(Refusals)];
  const search = signal('');
  const found = resource({
    params: () => query() && [...query()!, ['search', search()] as const],
    async loader({ params }) {
      try {
        return ((await people.read(params)).result.result.rows as ListedPerson[]).map(asOption);
      } catch (error) {
        showError(refusals.explain(error));
        return [];
      }
    },
  });
  // The earlier options stay while the next are on their way.
  const options = linkedSignal<PersonOption[] | undefined, PersonOption[]>({
    source: found.value,
    computation: (fresh, earlier) => fresh ?? earlier?.value ?? [],
  });
  return { search, options };
}
