import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { amount, type FieldSpecs } from '../../../domain/records/fields.ts';
import type { LaidOut } from '../kinds/form-fields.ts';
import { FieldState } from './field-state.ts';
import { bodyOf } from './form-body.ts';
import { type FormField, shown, type Values } from './form-field.ts';
import { FormStore } from './form-store.ts';

beforeEach(() => void TestBed.resetTestingModule().configureTestingModule({ providers: [provideTranslateService()] }));

function formOf(fields: Record<string, Partial<FormField>>, values: Values = {}, specs: FieldSpecs = {}) {
  const layout = Object.entries(fields).map(([name, field]): FormField => ({
    name,
    label: '',
    control: 'text',
    ...field,
  }));
  return TestBed.runInInjectionContext(() => {
    const form = new FormStore(values, () => ({ me: 7, kind: { core: { fields: specs } } as LaidOut }));
    const states = layout.map((field) => {
      const state = new FieldState(signal(field), signal(form));
      form.register(field.name, { clears: field.clears, chosen: state.chosen, required: state.required });
      return [field.name, state] as const;
    });
    const state = (name: string) => new Map(states).get(name)!;
    const change = (name: string, value: unknown) => {
      state(name).change(value);
      TestBed.tick();
    };
    TestBed.tick();
    const offered = (name: string) =>
      state(name)
        .options()
        .map(({ ID }) => ID);
    return { form, change, state, offered, body: () => bodyOf(form, layout).body };
  });
}

/** Requests that the test answers in the order it likes. */
function requests() {
  const open: PromiseWithResolvers<unknown>[] = [];
  return { open, ask: () => open[open.push(Promise.withResolvers()) - 1]!.promise };
}

test('derived values follow and are sent; texts to read, locked, hidden and own values are not', () => {
  const { change, body } = formOf(
    {
      days: {},
      hours: { derive: ({ values }) => Number(values['days']) * 8 },
      role: shown(''),
      $note: {},
      number: { locked: true },
      reason: { when: ({ values }) => Number(values['days']) > 5 },
      'contact.name': {},
      $phone: { send: () => ({ contact: { phone: '1' } }) },
      kept: { locked: true, send: true },
    },
    { days: 1, role: 'Coach', $note: 'x', number: 7, reason: 'Long', kept: 1 },
  );
  change('days', 3);
  expect(body()).toEqual({ days: 3, hours: 24, kept: 1, contact: { name: null, phone: '1' } });
});

test('a late answer is dropped, a failed one leaves nothing stale, and submitting waits for the last', async () => {
  const { open, ask } = requests();
  const { form, change } = formOf({ type: {}, balance: { derive: ask, dependsOn: ['type'] } });
  change('type', 'SICK');
  const send = vi.fn(async ({ values }: { values: Values }) => values['balance']);
  const submitted = form.submit({ send, log: ['test', 'send'] });
  open[1]!.resolve(12);
  await vi.waitFor(() => expect(form.get('balance')).toBe(12));
  open[0]!.resolve(99);
  expect(await submitted).toBe(true);
  expect(await send.mock.results[0]!.value).toBe(12);

  change('type', 'UNPAID');
  open[2]!.reject(new Error('offline'));
  await form.pending();
  expect(form.get('balance')).toBeNull();
});

test('a proposal spares what was stored and what is typed while it is on its way', async () => {
  const { open, ask } = requests();
  const { form, change } = formOf(
    { item: {}, price: { derive: ask, dependsOn: ['item'], locked: false } },
    { price: 5 },
  );
  expect(open).toHaveLength(0);
  change('item', 2);
  change('price', 7);
  open[0]!.resolve(100);
  await form.pending();
  expect(form.get('price')).toBe(7);
});

test('a preselection counts for what depends on it, and a change empties the whole chain', async () => {
  const below =
    (name: string): FormField['options'] =>
    async ({ values }) =>
      values[name] ? [{ ID: `${String(values[name])}.1`, NAME: 'First' }] : [];
  const { form, change } = formOf({
    country: {
      options: [{ ID: 'in', NAME: 'India' }],
      pick: 0,
      clears: ['state'],
      changed: ({ chosen }) => ({ $country: chosen('country')?.NAME }),
    },
    state: { options: below('country'), dependsOn: ['country'], pick: 0, clears: ['city'] },
    city: { options: below('state'), dependsOn: ['state'], pick: 0 },
    owner: { options: [3, 7].map((ID) => ({ ID, NAME: 'One' })), pick: 'me' },
    // In another enterprise the person is not on offer.
    guide: { options: [{ ID: 3, NAME: 'One' }], pick: 'me' },
  });
  await form.submit({ send: async () => {}, log: ['test', 'send'] });
  expect(form.values()).toEqual({ country: 'in', $country: 'India', state: 'in.1', city: 'in.1.1', owner: 7 });
  change('country', null);
  expect(form.values()).toMatchObject({ state: null, city: null });
});

test('while the choices of another country are read, none of the old ones is on offer but the one that stands there', async () => {
  const { open, ask } = requests();
  const options = ask as () => Promise<{ ID: string; NAME: string }[]>;
  const { form, change, offered } = formOf({ country: {}, state: { options, dependsOn: ['country'] } });
  const answer = async (...ids: string[]) => {
    open.at(-1)!.resolve(ids.map((ID) => ({ ID, NAME: ID })));
    await vi.waitFor(() => expect(offered('state')).toEqual(ids));
  };
  change('country', 'in');
  await answer('Goa', 'Kerala');
  form.set('state', 'Goa');
  change('country', 'es');
  expect(offered('state')).toEqual(['Goa']);
  await answer('Aragón');
});

test('options that could not be read say so, and are read again when the person turns to the field', async () => {
  const { open, ask } = requests();
  const options = ask as () => Promise<{ ID: string; NAME: string }[]>;
  const { state, offered } = formOf({ state: { options, missing: 'NONE' }, rep: { options } });
  open[0]!.reject({ status: 500 });
  open[1]!.reject(JSON.stringify({ status: 403 }));
  await vi.waitFor(() => expect(state('state').missing()).toBe('COMMON_FIELDS.NOT_LOADED'));
  await vi.waitFor(() => expect([state('rep').missing(), state('rep').note()]).toEqual(['', 'FORMS.NO_ACCESS']));
  state('state').retry();
  TestBed.tick();
  open[2]!.resolve([{ ID: 'Goa', NAME: 'Goa' }]);
  await vi.waitFor(() => expect(offered('state')).toEqual(['Goa']));
  expect(state('state').missing()).toBe('');
});

test('an empty list names the required field that is to be chosen first, until that is', () => {
  const people: { ID: number; NAME: string }[] = [];
  const { state, change, offered } = formOf({
    note: {},
    group: { required: true },
    leader: { required: true, dependsOn: ['note', 'group'], options: () => [...people], missing: 'NOBODY' },
    deputy: { dependsOn: ['group'], options: () => [] },
  });
  expect(state('leader').missing()).toBe('FORMS.CHOOSE_FIRST');
  // An optional one tells once it is opened.
  expect([state('deputy').missing(), state('deputy').note()]).toEqual(['', 'FORMS.CHOOSE_FIRST']);
  change('group', 7);
  expect(state('leader').missing()).toBe('NOBODY');
  // Somebody was added in another window meanwhile.
  people.push({ ID: 3, NAME: 'Maya' });
  state('leader').retry();
  TestBed.tick();
  expect([offered('leader'), state('leader').missing()]).toEqual([[3], '']);
});

test('lines propose their total, and one that was overwritten stays until they add up to something else', () => {
  const specs = { total: amount({ sums: 'lines.price' }) };
  const { form, change } = formOf({ lines: {}, total: {}, name: {} }, { lines: [{ price: 10 }], total: 9 }, specs);
  const after = (name: string, value: unknown) => {
    change(name, value);
    return form.get('total');
  };
  expect([
    after('name', 'Jetty'),
    after('lines', [{ price: 10 }, { name: 'Free' }]),
    after('lines', [{ price: 0.1 }, { price: 0.2 }]),
    after('total', 0.25),
    after('lines', [{ price: 0.2 }, { price: 0.1 }]),
    after('lines', []),
  ]).toEqual([9, 9, 0.3, 0.25, 0.25, 0]);
});
