import { expect, test } from 'vitest';
import type { AdvancedSearchConfig } from '../../../domain/admin/config/module-settings.ts';
import { filterFault, withBound, withMember } from './search-filter.ts';

const day = (text: string) => ({ value: new Date(text), utc: new Date(text) });
const moment = (value: string, utc: string) => ({ value, utc });
const field = (name: string, is_time = false) =>
  ({ field: name, is_time, field_type: { lookup_name: 'DATE' } }) as unknown as AdvancedSearchConfig;

test('a field without a value is no part of the filter', () => {
  const filter = withMember({ name: 'north' }, 'status.lookup_id', 6);
  expect(filter).toEqual({ name: 'north', 'status.lookup_id': 6 });
  for (const nothing of ['', undefined, null, false, []])
    expect(withMember(filter, 'name', nothing)).toEqual({ 'status.lookup_id': 6 });
  expect(withMember({}, 'count', 0)).toEqual({ count: 0 });
});

test('a range holds the ends that were picked, and goes with the last of them', () => {
  const [start, end] = [new Date('2026-03-05'), new Date('2026-04-05')];
  const from = withBound({}, field('due'), 'start', day('2026-03-05'));
  expect(from).toEqual({ due: { start_date_value: start, start_date: start, field_type: 'DATE' } });
  const both = withBound(from, field('due'), 'end', day('2026-04-05'));
  expect(withBound(both, field('due'), 'start', undefined)).toEqual({
    due: { end_date_value: end, end_date: end, field_type: 'DATE' },
  });
  expect(withBound(from, field('due'), 'start', undefined)).toEqual({});
});

const range = (config: AdvancedSearchConfig, start: ReturnType<typeof moment | typeof day>, end: typeof start) =>
  withBound(withBound({}, config, 'start', start), config, 'end', end);

test.each([
  ['nothing filled', {}, 'VALID_NO_FILTER_SELECTED'],
  ['only an end', withBound({}, field('due'), 'end', day('2026-03-05')), ''],
  ['one day', range(field('due'), day('2026-03-05'), day('2026-03-05')), ''],
  [
    'an end before the start',
    range(field('due'), day('2026-03-05'), day('2026-03-04')),
    'VALID_NOBLANK_END_DATE_GREATER_START',
  ],
  [
    'moments whose texts sort the other way round',
    range(
      field('at', true),
      moment('31/01/2026 10:00', '2026-01-31T10:00:00Z'),
      moment('01/02/2026 09:00', '2026-02-01T09:00:00Z'),
    ),
    '',
  ],
])('%s', (_case, filter, fault) => {
  expect(filterFault(filter).split('.').at(-1)).toBe(fault);
});
