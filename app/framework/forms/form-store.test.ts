import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { describe, expect, it, vi } from 'vitest';
import { text } from '../../../domain/records/fields.ts';
import { endsAfter } from '../../../domain/records/period-rules.ts';
import { MISSING } from '../../../domain/records/rules.ts';
import type { Values } from './form-field.ts';
import { FormStore } from './form-store.ts';
import { storedChoices, storedId, storedName } from './stored-choice.ts';

TestBed.configureTestingModule({ providers: [provideTranslateService()] });

const storeOf = (values: Values) => TestBed.runInInjectionContext(() => new FormStore(values));

describe('the values of a form', () => {
  it('change one by one, at any depth, and never in place', () => {
    const record = { name: 'A', rate: { unit: { id: 1 }, price: 5 } };
    const store = storeOf(record);
    store.set('rate.price', 7);
    expect(store.values()).toEqual({ name: 'A', rate: { unit: { id: 1 }, price: 7 } });
    expect(record.rate.price).toBe(5);
    expect((store.values()['rate'] as typeof record.rate).unit).toBe(record.rate.unit);
  });
});

describe('the checks of a form', () => {
  const form = (valid: Record<string, boolean>) => {
    const store = storeOf({ total: 3 });
    const asked: string[] = [];
    const focus = vi.fn();
    for (const [name, ok] of Object.entries(valid))
      store.register(name, { isValid: () => (asked.push(name), ok), focus: () => focus(name) });
    return { store, asked, focus };
  };

  it('ask all members, take the person to the first that fails, and take what is not shown for valid', () => {
    const { store, asked, focus } = form({ a: false, b: false, c: true });
    expect(store.check(['c', 'gone', 'b'])).toBe(false);
    expect(asked).toEqual(['c', 'b', 'a']);
    expect(focus).toHaveBeenCalledExactlyOnceWith('b');
    expect(store.checkOnly(['gone', 'c'])).toBe(true);
  });
  it('go on with the fields that the order leaves out, and end with the rules', () => {
    const { store, asked } = form({ a: true, b: false, c: true });
    expect(store.check(['c'], [() => 'LATER'])).toBe(false);
    expect([asked, store.error()]).toEqual([['c', 'a', 'b'], '']);
  });
  it('can hold rules of the whole form, and forget a control that has gone', () => {
    const { store } = form({ a: true });
    expect(store.check(['a', ({ values }) => (values['total'] === 3 ? undefined : 'WRONG')])).toBe(true);
    expect(store.check([() => 'WRONG', 'a'])).toBe(false);
    expect(store.error()).toBe('WRONG');
    store.register('late', { isValid: () => false })();
    expect(store.check()).toBe(true);
  });
});

describe('what the record itself asks for', () => {
  type Insured = { from?: string; until?: string; insurer?: string; name?: string };
  const core = {
    fields: { insurer: text({ required: ({ until }: Insured) => !!until }) },
    rules: [endsAfter<Insured>('from', 'until')],
  };
  const opened = (record: Insured) => {
    const kind = { core, fields: { until: { label: 'UNTIL' } } };
    const store = TestBed.runInInjectionContext(
      () => new FormStore<Insured>(record, () => ({ mode: 'edit', record, kind })),
    );
    const told: string[] = [];
    const shown = { isValid: () => true, focus: () => told.push('focus') };
    store.register('insurer', { ...shown, tell: ({ text }) => !!told.push(text) });
    return { store, told };
  };

  it('is told at the field that is wrong, and the form leads there', () => {
    const { store, told } = opened({ from: '2026-01-01' });
    expect(store.obeys({ from: '2026-01-01', until: '2026-02-01', insurer: '' })).toBe(false);
    expect(told).toEqual([MISSING, 'focus']);
    expect(store.error()).toBe('');
  });
  it('is told in words when the form does not show that field', () => {
    const { store, told } = opened({ from: '2026-01-01' });
    expect(store.obeys({ from: '2026-01-01', until: '2025-01-01', insurer: 'Mutual' })).toBe(false);
    expect([store.error(), told]).toEqual([expect.stringContaining('UNTIL: '), []]);
    store.refuse({ text: 'TAKEN', field: 'insurer.insurer_id' });
    expect(told).toEqual(['TAKEN', 'focus']);
  });
});

describe('a stored choice', () => {
  it.each([
    [{ lookup_id: 4, lookup_name: 'FOUR' }, 4, 'FOUR'],
    [{ ID: 4, NAME: 'Four', _id: 9 }, 4, 'Four'],
    [{ enterprise_id: 0, enterprise_name: 'All' }, 0, 'All'],
    [{ page_id: 3, page_name: 'P', page_display_name: 'Page' }, 3, 'Page'],
    [7, 7, ''],
    [null, undefined, ''],
    ['', undefined, ''],
  ])('%o has the id %s and the name "%s"', (value, id, name) => {
    expect([storedId(value), storedName(value)]).toEqual([id, name]);
  });
  it('stays as it came when others are added', () => {
    const before = [{ lookup_id: 1, lookup_name: 'ONE', note: 'kept' }];
    const options = [
      { ID: 2, NAME: 'Two', lookup_id: 2, lookup_name: 'TWO' },
      { ID: '1', NAME: 'One', lookup_id: 1, lookup_name: 'ONE' },
    ];
    expect(storedChoices(options, before, undefined)).toEqual([{ lookup_id: 2, lookup_name: 'TWO' }, before[0]]);
  });
});
