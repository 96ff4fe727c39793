import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { type FieldSpecs, person, reference } from '../../../domain/records/fields.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { optionsWith } from '../controls/option.ts';
import { FieldState } from '../forms/field-state.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import { FormStore } from '../forms/form-store.ts';
import { FormFields } from '../kinds/form-fields.ts';

function formOf(fields: FieldSpecs, values: Values, answer: (path: string) => object[]) {
  const read = vi.fn(async (path: string) => answer(path));
  TestBed.resetTestingModule().configureTestingModule({
    providers: [provideTranslateService(), { provide: AuthService, useValue: { read } }],
  });
  const labels = Object.fromEntries(Object.keys(fields).map((name) => [name, { label: '' }]));
  const layout = TestBed.inject(FormFields).layout({ core: { fields }, fields: labels }, 'edit') as FormField[];
  return TestBed.runInInjectionContext(() => {
    const form = new FormStore(values);
    const states = layout.map((field) => new FieldState(signal(field), signal(form)));
    TestBed.tick();
    return { form, states, read };
  });
}

test('a cascade asks within the choice above, and is emptied when that changes', async () => {
  const fields = {
    site: reference('sites', { id: 'site_id', copy: ['site_name'] }),
    room: reference('rooms', { copy: ['room_name'], within: { 'site.site_id': 'site.site_id' } }),
  };
  const stored = { site: { site_id: 1, site_name: 'North' }, room: { _id: 5, room_name: 'Gym' } };
  const { form, states } = formOf(fields, stored, (path) =>
    path.includes('site.site_id=2') ? [{ ID: 6, room_name: 'Pool' }] : [],
  );
  const [site, room] = states as [FieldState, FieldState];
  expect(room.chosen()).toMatchObject({ ID: 5, NAME: 'Gym' });
  site.take({ ID: 2, NAME: 'South', site_name: 'South' } as never);
  expect(form.values()).toEqual({ site: { site_id: 2, site_name: 'South' }, room: null });
  TestBed.tick();
  await vi.waitFor(() => expect(room.options()).toMatchObject([{ ID: 6, NAME: 'Pool' }]));
});

test('people found by a search stay chosen beside the stored ones, whatever field matched', async () => {
  const kim = { user_profile_id: 1, f_name: 'Kim', l_name: 'Ito' };
  const { form, states } = formOf({ crew: person({ many: true }) }, { crew: [kim] }, (path) =>
    path.includes('search=skipper') ? [{ ID: 2, f_name: 'Lee', l_name: 'Roy' }] : [],
  );
  const crew = states[0]!;
  await new Promise<void>((done) => crew.search('skipper', done));
  const found = optionsWith(crew.options(), 'skipper');
  crew.takeMany([crew.chosen()!, ...found]);
  await new Promise<void>((done) => crew.search('nobody', done));
  expect(form.get('crew')).toEqual([kim, { user_profile_id: 2, f_name: 'Lee', l_name: 'Roy' }]);
  expect(crew.options().map(({ NAME }) => NAME)).toEqual(['Kim Ito', 'Lee Roy']);
});

test('copies that the option lacks are read from the record', async () => {
  const fields = { client_id: reference('clients', { flat: true, copy: ['client_name', 'city'] }) };
  const { form, states } = formOf(fields, {}, (path) =>
    path.includes('clients/3') ? [{ ID: 3, client_name: 'Acme', city: 'Pune' }] : [],
  );
  states[0]!.take({ ID: 3, NAME: 'Acme' });
  await form.pending();
  expect(form.values()).toEqual({ client_id: 3, client_name: 'Acme', city: 'Pune' });
});

test('a chosen record is named also to whoever may not read it', async () => {
  const fields = { rep_id: reference('reps', { flat: true, copy: { rep_name: 'employee.name' } }) };
  const { form, states } = formOf(fields, {}, () => [{ ID: 3, NAME: 'Kim Ito' }]);
  states[0]!.take({ ID: 3, NAME: 'Kim Ito' });
  await form.pending();
  expect(form.values()).toEqual({ rep_id: 3, rep_name: 'Kim Ito' });
});

test('records with names in the app’s texts are offered by those, in their order, and stored by their own', async () => {
  const sport = reference('sports', { copy: ['display_name'], texts: 'SPORTS' });
  const { form, states } = formOf({ sport }, {}, () => [
    { ID: 1, display_name: 'Basketball' },
    { ID: 2, display_name: 'Kabaddi' },
    { ID: 3, display_name: 'Soccer' },
  ]);
  TestBed.inject(TranslateService).setTranslation('sp', { SPORTS: { BASKETBALL: 'Baloncesto', SOCCER: 'Fútbol' } });
  TestBed.inject(TranslateService).use('sp');
  const [state] = states as [FieldState];
  await vi.waitFor(() => expect(state.options()).toHaveLength(3));
  expect(state.options().map(({ NAME }) => NAME)).toEqual(['Baloncesto', 'Fútbol', 'Kabaddi']);
  state.take(state.options()[1]);
  expect(form.values()).toEqual({ sport: { _id: 3, display_name: 'Soccer' } });
});

test("the platform's staff are offered what belongs to the enterprise of the record", async () => {
  localStorage.setItem(storageKeysEnum.SELECTED_ENTERPRISE, '0');
  const fields = { leader: reference('workresources', { copy: ['work_resource_name'] }) };
  for (const [enterprise_id, asked] of [
    [3, 'enterprise.enterprise_id=3&limit'],
    [0, 'enterprise.enterprise_id=0&only_own=true'],
  ] as const) {
    const { read } = formOf(fields, { enterprise: { enterprise_id } }, () => []);
    await vi.waitFor(() => expect(read.mock.lastCall?.[0]).toContain('type=drop'));
    expect(read.mock.lastCall?.[0]).toContain(asked);
  }
});

test('an empty list leads those who may create a record to the menu entry', async () => {
  const stored = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value));
  const submenu_page = { page_name: 'SITES', underlying_tables: [{ name: 'sites' }] };
  const entry = { submenu_id: 5, submenu_page, navigation_path: '/places/settings/all' };
  stored(storageKeysEnum.MENU_DATA, [
    {
      _id: 1,
      menu_name: 'PLACES',
      is_show: true,
      menu_type: [{ lookup_name: 'DRAWER' }],
      submenu: [{ ...entry, is_web_enabled: true }],
    },
  ]);
  stored(storageKeysEnum.MENU_SETTINGS_BY_ROLE_JSON, { 1: { 5: { enabled: true } } });
  const told = async (create: boolean) => {
    const page_settings = { actions: { setting_fields: { create } } };
    stored(storageKeysEnum.ROLE_BY_PAGE_JSON, { SITES: { enabled: true, page_settings } });
    const { states } = formOf({ site: reference('sites', { required: true }) }, {}, () => []);
    await vi.waitFor(() => expect(states[0]!.missing()).not.toBe(''));
    return states[0]!.missing();
  };
  expect([await told(true), await told(false)]).toEqual(['FORMS.CREATE_FIRST', 'FORMS.NOTHING_YET']);
  localStorage.clear();
});
