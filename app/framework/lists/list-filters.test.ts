import { expect, test } from 'vitest';
import { lookup, reference } from '../../../domain/records/fields.ts';
import { queryText } from '../../core/rest/query-text.ts';
import { filtersQuery, isNarrowedBy, lacksRequired } from './list-filters.ts';

const core = {
  path: 'trips',
  display: 'name',
  fields: { status: lookup('USER_STATUSES'), guide: reference('guides', { id: 'guide_id' }) },
};
const label = 'ANY';
const filters = {
  fields: { status: { label }, guide: { label, required: true }, is_open: { label }, $near: { label } },
};

test.for([
  [{ status: { lookup_id: 4, lookup_name: 'OPEN' }, is_open: true }, 'status.lookup_id=4&is_open=true', true, true],
  [{ guide: { guide_id: 7, name: 'Kim' }, $near: 'home' }, 'guide.guide_id=7', false, true],
  [{ guide: { guide_id: 7, name: 'Kim' } }, 'guide.guide_id=7', false, false],
  [{ status: null, guide: null, is_open: false }, '', true, false],
] as const)('filters with %j ask for "%s"', ([values, query, waits, narrows]) => {
  expect(queryText(filtersQuery(filters, values, core))).toBe(query);
  expect(lacksRequired(filters, values)).toBe(waits);
  expect(isNarrowedBy(filters, values)).toBe(narrows);
});
