import { describe, expect, it } from 'vitest';
import { arranged, changed, duplicateIn, lineFields, type Lines } from './line-entries.ts';
import type { LineAction, LineTable } from './line-table.ts';

interface Price {
  readonly _id?: number;
  readonly currency: string;
  readonly main?: boolean;
  readonly line?: number;
}
const table: LineTable<Price> = {
  columns: [],
  phone: [],
  fields: [],
  same: (a, b) => a.currency === b.currency,
  primary: { field: 'main', question: '?', is: ({ main }) => !!main, without: (price) => ({ ...price, main: false }) },
  number: 'line',
};
const start: Lines<Price> = {
  entries: arranged(table, [{ _id: 7, currency: 'EUR' }, { currency: 'INR' }, { _id: 9, currency: 'USD', main: true }]),
  removedIds: [],
};
const currencies = ({ entries }: Lines<Price>) =>
  entries.map(({ currency, main, line }) => `${line}${currency}${main ? '!' : ''}`);

describe('a list inside a record', () => {
  it('shows the primary entry first and counts all', () => {
    expect(currencies(start)).toEqual(['1USD!', '2EUR', '3INR']);
  });

  it('keeps one primary entry when another becomes it', () => {
    expect(currencies(changed(table, start, 'ADD', -1, { currency: 'CAD', main: true }))).toEqual([
      '1CAD!',
      '2USD',
      '3EUR',
      '4INR',
    ]);
    expect(currencies(changed(table, start, 'EDIT', 2, { currency: 'INR', main: true }))).toEqual([
      '1INR!',
      '2USD',
      '3EUR',
    ]);
    expect(currencies(changed(table, start, 'EDIT', 0, { _id: 9, currency: 'USD' }))).toEqual(['1USD', '2EUR', '3INR']);
  });

  it('remembers the ids of stored entries that were removed, once and in order', () => {
    const removed = [0, 1, 0].reduce((lines, place) => changed(table, lines, 'DELETE', place, { currency: '' }), start);
    expect(removed).toEqual({ entries: [], removedIds: [9, 7] });
    const again = changed(table, removed, 'ADD', -1, { currency: 'USD' });
    expect(again).toEqual({ entries: [{ currency: 'USD', line: 1 }], removedIds: [9, 7] });
    expect(changed(table, start, 'VIEW', 0, { currency: 'x' })).toBe(start);
    expect(start.entries).toHaveLength(3);
  });

  it.each([
    ['ADD', -1, 'EUR', true, undefined],
    ['ADD', -1, 'CAD', false, undefined],
    ['EDIT', 0, 'EUR', false, undefined],
    ['EDIT', 0, 'EUR', true, true],
    ['EDIT', 1, 'EUR', false, true],
    ['DELETE', 1, 'EUR', false, true],
  ] as [LineAction, number, string, boolean, boolean | undefined][])(
    '%s at %i with %s is refused as a double: %s',
    (action, place, currency, refused, sameOnEdit) => {
      const fault = duplicateIn({ ...table, sameOnEdit }, start.entries, { currency }, action, place);
      expect(fault).toBe(refused ? 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS' : undefined);
    },
  );

  it('lets an added entry change the others', () => {
    const cutting = {
      ...table,
      onAdd: (others: readonly Price[]) => others.filter(({ currency }) => currency !== 'EUR'),
    };
    expect(currencies(changed(cutting, start, 'ADD', -1, { currency: 'CAD' }))).toEqual(['1USD!', '2INR', '3CAD']);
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
      const others = () => start.entries.filter((_, i) => i !== place);
      const asked = {
        ...table,
        fields,
        sameOnEdit: true,
        same: (a: Price, b: Price) => !!a.currency && table.same!(a, b),
      };
      const [currency, main] = lineFields(asked, action, others).map((one) => one.inUse?.({ values } as never));
      expect([currency, main]).toEqual([taken, taken && []]);
    },
  );

  it('offers what another field can still tell apart', () => {
    interface Text {
      readonly language: number;
      readonly block?: number;
    }
    const texts: LineTable<Text> = {
      columns: [],
      phone: [],
      fields: [
        { name: 'language', label: '', control: 'select' },
        { name: 'block', label: '', control: 'select' },
      ],
      same: (a, b) => a.language === b.language && a.block === b.block,
    };
    const others = () => [{ language: 1 }, { language: 2, block: 7 }];
    const inUse = (values: object) => lineFields(texts, 'ADD', others).map((one) => one.inUse?.({ values } as never));
    expect(inUse({})).toEqual([[], []]);
    expect(inUse({ language: 2 })).toEqual([[], [7]]);
    expect(inUse({ block: 7 })).toEqual([[2], []]);
  });
});
