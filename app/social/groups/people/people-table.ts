/*
 * Describes a table of people and fills it through PeopleListService. fetch() passes the table's
 * query on and turns the reply into rows and counts. It also puts NAME together for each row,
 * which the name column, the first line and the core's `display` all refer to.
 */
import { inject } from '@angular/core';
import { core } from '../../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../../domain/records/references.ts';
import type { PersonRow } from '../../../../domain/social/groups/person-row.ts';
import { fixed, text } from '../../../framework/columns/column.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { PeopleListService } from './people-list-service.ts';
import { addressColumns, nameOf, pictureOfPerson } from './person-columns.ts';

/**
 * NAME is optional since rows are cast to this type before it is filled in, as memberOptions()
 * does.
 */
export type ListedPerson = PersonRow & StoredRecord & { NAME?: string };

/** People in a table with a box to tick in each row. The page's query says who is listed. */
export const peopleTable = kind(core<ListedPerson>({ path: 'people', display: 'NAME', page: 'GROUP' }), {
  title: 'NEW_LANGUAGE_VARIABLES.PEOPLE_TITLE',
  base: '/people/list',
  fields: {},
  list: {
    columns: [fixed(text('NAME', 'COMMON_FIELDS.USER_NAME')), ...addressColumns()],
    lines: ['NAME', ['secondLine', 'primary_city']],
    picture: pictureOfPerson,
    empty: 'GROUPS.NOBODY_HERE',
    ticks: true,
    async fetch({ query }) {
      // inject() works here only because it runs before the first await; after one, the injection
      // context is gone.
      const { result } = await inject(PeopleListService).read(query);
      const rows = result.result.rows.map((row) => ({ ...row, NAME: nameOf(row) }) as ListedPerson);
      return { rows, totalCount: result.totalCount, pages: result.pageCount };
    },
  },
});
