import { expect, test } from 'vitest';
import { closedOn, type FiscalYear } from './fiscal-year.ts';

const year = (start_date: string, end_date: string, lookup_name: string, is_enabled = true) =>
  ({ start_date, end_date, status: { lookup_id: 1, lookup_name }, is_enabled }) as FiscalYear;
const [closed, open] = [year('2030-01-01', '2030-12-31', 'CLOSED'), year('2030-01-01', '2030-12-31', 'OPEN')];

test.each([
  ['a year and its closed copy', [open, closed], 'YEAR_CLOSED'],
  ['a closed year with an open day in it', [year('2030-06-15', '2030-06-15', 'OPEN'), closed], 'YEAR_CLOSED'],
  ['a closed year that is switched off', [open, { ...closed, is_enabled: false }], undefined],
  ['another year', [year('2029-01-01', '2029-12-31', 'OPEN')], 'NO_YEAR'],
  ['no year at all', [], undefined],
])('the 15th of June within %s: %s', (_name, years, fault) => {
  expect(closedOn(years, '2030-06-15T00:00:00.000Z')).toBe(fault);
});
