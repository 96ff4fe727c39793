import { describe, expect, it } from 'vitest';
import { lines, reference } from '../../../domain/records/fields.ts';
import type { FormField } from '../forms/form-field.ts';
import { arranged, changed, duplicateIn, lineFields, lineOf } from './line-entries.ts';
import type { LineAction } from './lines-declaration.ts';

interface Price {
  readonly _id?: number;
  readonly currency?: string;
  readonly main?: boolean;
}
const core = lines({ fields: {}, unique: ['currency'], primary: ['main'] });
const table = { core };
const start = arranged<Price>(core, [
  { _id: 7, currency: 'EUR' },
  { currency: 'INR' },
  { _id: 9, currency: 'USD', main: true },
]);
const currencies = (entries: readonly Price[]) => entries.map(({ currency, main }) => `${currency}${main ? '!' : ''}`);

describe('a list inside a record', () => {
  it('shows the primary entry first', () => {
    expect(currencies(start)).toEqual(['USD!', 'EUR', 'INR']);
  });

  it('keeps one primary entry when another becomes it', () => {
    expect(currencies(changed(table, start, 'ADD', -1, { currency: 'CAD', main: true }))).toEqual([
      'CAD!',
      'USD',
      'EUR',
      'INR',
    ]);
    expect(currencies(changed(table, start, 'EDIT', 2, { currency: 'INR', main: true }))).toEqual([
      'INR!',
      'USD',
      'EUR',
    ]);
    expect(currencies(changed(table, start, 'EDIT', 0, { _id: 9, currency: 'USD' }))).toEqual(['USD', 'EUR', 'INR']);
  });

  it('loses what is removed, and nothing to those who only look', () => {
    expect(currencies(changed(table, start, 'DELETE', 0, { currency: 'USD' }))).toEqual(['EUR!', 'INR']);
    expect(currencies(changed(table, start, 'DELETE', 1, { currency: 'EUR' }))).toEqual(['USD!', 'INR']);
    expect(changed(table, start, 'VIEW', 0, { currency: 'x' })).toBe(start);
    expect(start).toHaveLength(3);
  });

  it('takes what a dialog holds, without its own values, and with flags that agree', () => {
    const both = lines({
      fields: { client: reference('clients', { flat: true, copy: ['client_name'] }) },
      primary: ['main', 'is_enabled'],
    });
    expect(lineOf(both, { client: null, client_name: 'Elbe', main: true, $record: {} })).toEqual({
      client: null,
      client_name: null,
      main: true,
      is_enabled: true,
    });
  });

  it.each([
    ['ADD', -1, 'EUR', true, undefined],
    ['ADD', -1, 'CAD', false, undefined],
    ['EDIT', 0, 'EUR', false, false],
    ['EDIT', 0, 'EUR', true, undefined],
    ['EDIT', 1, 'EUR', false, undefined],
    ['DELETE', 1, 'EUR', false, undefined],
  ] as [LineAction, number, string, boolean, boolean | undefined][])(
    '%s at %i with %s is refused as a double: %s',
    (action, place, currency, refused, sameOnEdit) => {
      const fault = duplicateIn({ ...table, sameOnEdit }, start, { currency }, action, place);
      expect(fault).toBe(refused ? 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS' : undefined);
    },
  );

  it('lets an added entry change the others', () => {
    const cutting = {
      ...table,
      onAdd: (others: readonly Price[]) => others.filter(({ currency }) => currency !== 'EUR'),
    };
    expect(currencies(changed(cutting, start, 'ADD', -1, { currency: 'CAD' }))).toEqual(['USD!', 'INR', 'CAD']);
  });

  it.each([
    ['ADD', -1, {}, ['USD', 'EUR', 'INR']],
    ['EDIT', 1, { currency: 'EUR' }, ['USD', 'INR']],
    ['VIEW', 1, { currency: 'EUR' }, undefined],
  ] as [LineAction, number, object, string[] | undefined][])(
    'does not offer what other entries have: %s at %i',
    (action, place, values, taken) => {
      const fields = [
        { name: 'currency', label: '', control: 'select' },
        { name: 'main', label: '', control: 'check' },
      ] as const;
      const others = () => start.filter((_, i) => i !== place);
      const [currency, main] = lineFields(table, fields, action, others).map((one) => one.inUse?.({ values } as never));
      expect([currency, main]).toEqual([taken, taken && []]);
    },
  );

  it('offers what another field can still tell apart', () => {
    const block = { name: 'block', label: '', control: 'select' } as const;
    const fields: FormField[] = [{ name: 'language', label: '', control: 'select' }, block];
    const texts = { core: lines({ fields: {}, unique: ['language', 'block'] }) };
    const others = () => [{ language: 1 }, { language: 2, block: 7 }];
    const inUse = (values: object) =>
      lineFields(texts, fields, 'ADD', others).map((one) => one.inUse?.({ values } as never));
    expect(inUse({})).toEqual([[], []]);
    expect(inUse({ language: 2 })).toEqual([[], [7]]);
    expect(inUse({ block: 7 })).toEqual([[2], []]);
    fields[1] = { ...block, pick: 0 };
    expect(inUse({ block: 7 })).toEqual([[], []]);
    expect(inUse({ language: 2, block: 7 })).toEqual([[], [7]]);
  });
});
