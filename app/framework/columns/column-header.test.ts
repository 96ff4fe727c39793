import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { textsByLanguage } from '../../../scripts/generate-assets.ts';
import type { ColumnLists } from './column-definition.ts';
import { ColumnHeader } from './column-header.ts';

let columns: ColumnHeader;
beforeEach(() => (columns = TestBed.inject(ColumnHeader)));

const lists = (): ColumnLists[] => Object.values(columns).map((getter) => getter());

test('no list is empty or has a column twice', () => {
  const faulty = Object.entries(columns).filter(([, getter]) => {
    const [main] = getter();
    return !main.length || new Set(main.map(({ field, header }) => `${field} ${header}`)).size < main.length;
  });
  expect(faulty.map(([name]) => name)).toEqual([]);
});

test('a page that changes its columns leaves those of others alone', () => {
  const before = columns.getClientBillsAndPayments()[0].length;
  const mine = columns.getSponsorBillsAndPayments();
  mine[0].pop();
  mine[0][0]!.header = 'mine';
  mine[1].push(...mine[0]);
  const [main, details] = columns.getClientBillsAndPayments();
  expect([main.length, main[0]!.header, details]).toEqual([before, 'COMMON_PAGE_TITLES.ENTERPRISE', []]);
});

test('the columns in which the edit pages of attendances and payrolls put their inputs', () => {
  const fields = ([main]: ColumnLists, places: readonly number[]) => places.map((place) => main[place]!.field);
  expect(fields(columns.getWorkAttendanceViewColumnHeaders(), [4, 8, 11])).toEqual([
    'misc_hours_adjust_minus',
    'annual_leave_hours_balance',
    'hr_action.lookup_id',
  ]);
  expect(fields(columns.getPayrollDetailsViewColumnHeaders(), [20, 28, 31])).toEqual([
    'TDS_minus',
    'PI2_plus',
    'ActgAction',
  ]);
});

test('every title that is a key has a text', async () => {
  const texts = (await textsByLanguage()).get('en') as Record<string, Record<string, string>>;
  const keys = lists()
    .flat(2)
    .map(({ header }) => header)
    .filter((header) => /^[A-Z_]+\.\w+$/.test(header));
  expect(keys.filter((key) => !texts[key.split('.')[0]!]?.[key.split('.')[1]!])).toEqual([]);
});
