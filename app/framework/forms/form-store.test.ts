import { TestBed } from '@angular/core/testing';
import { describe, expect, it, vi } from 'vitest';
import type { Values } from './form-field.ts';
import { all, FormStore } from './form-store.ts';
import { storedChoices, storedId, storedName } from './stored-choice.ts';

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

  it('stop at the first that fails and take the person there', () => {
    const { store, asked, focus } = form({ a: true, b: false, c: true });
    expect(store.check(['c', 'b', 'a'])).toBe(false);
    expect(asked).toEqual(['c', 'b']);
    expect(focus).toHaveBeenCalledExactlyOnceWith('b');
  });
  it('ask all members of a group, and take what is not shown for valid', () => {
    const { store, asked, focus } = form({ a: false, b: false, c: true });
    expect(store.check([all('a', 'gone', 'b'), 'c'])).toBe(false);
    expect(asked).toEqual(['a', 'b']);
    expect(focus).toHaveBeenCalledExactlyOnceWith('a');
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
