import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { beforeAll, expect, test } from 'vitest';
import { person, reference, text } from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import { enabled } from '../columns/column.ts';
import { ColumnHeader } from '../columns/column-header.ts';
import { PublishedPages } from '../header/published-pages.ts';
import { ListRows } from './list-rows.ts';

beforeAll(() => {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      ListRows,
      { provide: ColumnHeader, useValue: {} },
      { provide: PublishedPages, useValue: { nameOf: async (page: string) => ({ EVENTS: 'Eventos' })[page] } },
    ],
  });
  TestBed.inject(TranslateService).use('sp');
});

test('a row names its record and the page that it belongs to in the person’s language', async () => {
  const columns = ['title', 'about.page_display_name'].map((field) => ({ field, header: field }));
  const kind = {
    core: core({ path: 'hints', display: 'title', page: 'FAQS', fields: { title: text(), notes: text() } }),
    list: { columns, lines: ['title', ['notes', 'about.page_display_name'], ['first_day.start', 'first_day.end']] },
  };
  const spanish = { language: { language_code: 'sp' }, is_enabled: true, title: 'Reservar' };
  const about = (page_name: string, page_display_name: string) => ({ page_name, page_display_name });
  const linesOf = async (record: object) =>
    (
      await TestBed.inject(ListRows).of(
        { _id: 1, title: 'Booking', notes: 'Short', ...record } as never,
        columns,
        { kind, enterprise: {} } as never,
        false,
      )
    ).mobile_display_data;
  expect(await linesOf({ about: about('EVENTS', 'Events'), language_translations: [spanish] })).toEqual([
    'Reservar',
    'Short · Eventos',
  ]);
  expect(await linesOf({ about: about('OLD', 'Old page') })).toEqual(['Booking', 'Short · Old page']);
  const hours = { start: '08:00', end: '09:00' };
  expect(await linesOf({ first_day: hours })).toEqual(['Booking', 'Short', '08:00 – 09:00']);
  expect(await linesOf({ first_day: { ...hours, end: '08:00' } })).toEqual(['Booking', 'Short', '08:00']);
});

test('what a row copies from another record reads as on that record’s pages', async () => {
  TestBed.inject(TranslateService).setTranslation('sp', { MEASURES: { STEPS: 'Pasos' } });
  const measure = { texts: 'MEASURES' };
  const fields = {
    unit: text(measure),
    element: reference('elements', { ...measure, copy: ['name', 'short'] }),
    type: reference('types', { copy: ['code', 'label'], shown: ['label'] }),
    guide: person(),
  };
  const record = {
    _id: 1,
    unit: 'steps',
    element: { _id: 2, name: 'Steps', short: 'Miles' },
    type: { _id: 3, code: 'L30-Hall', label: 'Hall' },
    guide: { user_profile_id: 4, f_name: 'Kim', l_name: 'Ito' },
  };
  const lines = ['unit', 'element.name', 'element.short', 'type.code', 'guide.f_name'];
  const kind = { core: core({ path: 'walks', display: 'unit', page: 'FAQS', fields }), list: { columns: [], lines } };
  const row = await TestBed.inject(ListRows).of(record as never, [], { kind, enterprise: {} } as never, false);
  expect(row.mobile_display_data).toEqual(['Pasos', 'Pasos', 'Miles', 'Hall', 'Kim']);
});

test('the head of a page says how a record stands, and not that it is enabled', async () => {
  const columns = [enabled, ...['title', 'status'].map((field) => ({ field, header: field }))];
  const kind = {
    core: core({ path: 'hints', display: 'title', page: 'FAQS', fields: { title: text() } }),
    list: { columns },
  };
  const toneOf = async (record: object) =>
    (
      await TestBed.inject(ListRows).faceOf(
        { _id: 1, title: 'Booking', ...record } as never,
        { kind, enterprise: {} } as never,
      )
    )?.badge?.tone;
  expect(await toneOf({ is_enabled: true })).toBe(undefined);
  expect(await toneOf({ is_enabled: false })).toBe('over');
  expect(await toneOf({ is_enabled: true, status: { lookup_name: 'DRAFT' } })).toBe('waiting');
  expect(await toneOf({ is_enabled: true, status: 'EXPIRED' })).toBe('over');
  // A list without a column for it.
  columns.pop();
  expect(await toneOf({ is_enabled: true, status: { lookup_id: 7, lookup_name: 'DRAFT' } })).toBe('waiting');
  expect(await toneOf({ is_enabled: true, status: 'EXPIRED' })).toBe(undefined);
});
