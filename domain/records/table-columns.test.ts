/*
 * Checks the columns derived from a core written by hand, with a secret that must not show up and
 * a reference inside lines that must.
 */
import { expect, test } from 'vitest';
import { lines, lookup, reference, secret, text } from './fields.ts';
import type { AnyCore } from './record-core.ts';
import { tableColumns } from './table-columns.ts';

const core = {
  display: 'name',
  fields: { name: text(), key: secret(), type: lookup('T'), crew: lines({ fields: { boat: reference('boats') } }) },
} as unknown as AnyCore;

test('the columns of a table: those of lines by their path, no secrets, narrowed by a search', () => {
  expect(tableColumns(core)).toEqual({
    columns: ['_id', 'createdAt', 'crew.$.boat', 'name', 'type', 'updatedAt'],
    refColumns: [
      { name: 'type', table: 'lookupcodes', copies: ['lookup_name'], lookup_type: 'T' },
      { name: 'crew.$.boat', table: 'boats', copies: [] },
    ],
  });
  // The search ignores case and narrows both lists: "nam" is in "name" alone, so neither reference
  // column stays.
  expect(tableColumns(core, 'NAM')).toEqual({ columns: ['name'], refColumns: [] });
});
