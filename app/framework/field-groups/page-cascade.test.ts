import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, test, vi } from 'vitest';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { FieldState } from '../forms/field-state.ts';
import { FormStore } from '../forms/form-store.ts';
import { fieldList } from './field-group.ts';
import { pageCascade } from './page-cascade.ts';

const page = (page_id: number, name: string, lookup_id: number, lookup_name: string) => ({
  application: { lookup_id, lookup_name },
  page_display_name: name,
  module: { page_id, underlying_tables: [{ name: name.toLowerCase() }, { name: '' }] },
});
const PAGES = { SEA: [page(2, 'Ports', 1, 'SEA'), page(1, 'Boats', 1, 'SEA')], LAND: [page(3, 'Cars', 2, 'LAND')] };
const records = {
  getSelcetedEnterpriseObj: () => ({ enterprise_id: 3 }),
  getTableColumns: async (table: string) => ({
    columns: [`${table}_name`],
    refColumns: [{ name: 'home', table: 'ports' }],
  }),
};

test('each level offers what belongs to the one above, and a change empties all below it', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: PublishedFiles, useValue: { getDynamicJson: async () => PAGES } },
      { provide: RecordLookups, useValue: records },
    ],
  });
  const group = pageCascade({ application: 'app', page: 'page', table: 'table', refColumn: 'ref', column: 'column' });
  const form = TestBed.runInInjectionContext(() => new FormStore());
  const states = TestBed.runInInjectionContext(
    () => new Map(fieldList(group).map((field) => [field.name, new FieldState(signal(field), signal(form))])),
  );
  const choose = async (name: string, offered: string[], place = 0) => {
    const state = states.get(name)!;
    TestBed.tick();
    await vi.waitFor(() => expect(state.options().map(({ NAME }) => NAME)).toEqual(offered));
    state.take(state.options()[place]);
  };

  await choose('app', ['LAND', 'SEA'], 1);
  await choose('page', ['Boats', 'Ports']);
  await choose('table', ['boats']);
  await choose('column', ['boats_name']);
  await choose('ref', ['home']);
  await choose('column', ['ports_name']);
  expect(form.values()).toMatchObject({
    app: { lookup_id: 1, lookup_name: 'SEA' },
    page: { page_id: 1, page_display_name: 'Boats' },
    table: { name: 'boats' },
    ref: { name: 'home', ref_table: 'ports' },
    column: 'ports_name',
  });
  await choose('app', ['LAND', 'SEA']);
  expect(form.values()).toMatchObject({ page: null, table: null, ref: null, column: null });
});
