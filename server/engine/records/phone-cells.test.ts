import { expect, it } from 'vitest';
import type { ListViewField } from '../../../domain/admin/config/list-view.ts';
import { amount, date, datetime, flag, number, richText, text } from '../../../domain/records/fields.ts';
import { cellText } from './phone-cells.ts';

const core = {
  path: 'loans',
  display: 'title',
  fields: {
    title: text(),
    due: date(),
    made: datetime(),
    fee: amount(),
    renewals: number(),
    is_late: flag(false),
    note: richText(),
  },
};
const record = {
  title: 'Tides',
  due: '2026-05-01T00:00:00.000Z',
  made: '2026-04-30T23:30:00.000Z',
  fee: 1250.5,
  renewals: 0,
  is_late: false,
  note: '<p>Bring &amp; sign</p>',
};
const words = { language: 'sp', offset: 60, dateFormat: 'DD/MM/YYYY', labels: new Map(), nameOf: () => 'Activo' };
const fieldOf = (field: string, more: object = {}) => ({ module_view: { field }, ...more }) as unknown as ListViewField;

it.each([
  ['title', {}, 'Tides'],
  ['due', {}, '01/05/2026'],
  ['made', {}, '01/05/2026 00:30'],
  ['made', { date_type: { lookup_name: 'D MMM' } }, '1 may'],
  ['fee', {}, '1250,50'],
  ['renewals', {}, '0'],
  ['is_late', {}, 'No'],
  ['note', {}, 'Bring & sign'],
])("%s with %j reads as in the reader's tables", (field, more, expected) =>
  expect(cellText(fieldOf(field, more), core, record, words)).toBe(expected),
);
