import { expect, it } from 'vitest';
import { type Actor } from './actor.ts';
import { byOthers, isPossible } from './action-rules.ts';
import { decidedChanges, reopened } from './decided.ts';
import { amount, lines, lookup, reference, text } from './fields.ts';
import { type AnyCore, core } from './record-core.ts';
import { faultsIn } from './rules.ts';

interface Offer {
  status: string;
  currency?: { lookup_id: number; lookup_name: string };
  items: { _id?: number; sort?: object; price: number }[];
  note?: string;
}
const now = new Date('2026-03-15T10:30:00Z');
const decided = { made: ({ status }: Partial<Offer>) => status === 'ACCEPTED', about: ['currency', 'items'] as const };
const fields = {
  status: text(),
  currency: lookup('CURRENCIES'),
  items: lines<Offer['items'][number]>({ fields: { sort: reference('sorts', { copy: ['name'] }), price: amount() } }),
  note: text(),
};
const offer = core<Offer>({ path: 'offers', display: 'note', fields, decided });
const accepted: Offer = {
  status: 'ACCEPTED',
  currency: { lookup_id: 1, lookup_name: 'EUR' },
  items: [{ sort: { _id: 5, name: 'Rope' }, price: 10 }],
};
const [dearer, renamed] = [
  [{ ...accepted.items[0]!, price: 11 }],
  [{ ...accepted.items[0]!, _id: 3, sort: { _id: 5, name: 'Strong rope' } }],
];

it.each<[string, Partial<Offer>, string[]]>([
  ['another price', { items: dearer }, ['items']],
  ['another currency', { currency: { lookup_id: 2, lookup_name: 'USD' } }, ['currency']],
  ['a note', { note: 'Thanks' }, []],
  ['a newer copy of what a line names', { items: renamed }, []],
  ['another price, once the status is set back', { items: dearer, status: 'SENT' }, []],
])('an accepted offer with %s', (_, changes, refused) => {
  expect(faultsIn(offer, { ...accepted, ...changes }, now, accepted)).toEqual(
    refused.map((field) => ({ text: 'FORMS.FIXED', field })),
  );
  expect(faultsIn(offer, { ...accepted, ...changes }, now, { ...accepted, status: 'SENT' })).toEqual([]);
});

it('a decision is taken back by what it was about, and by nothing else', () => {
  const open: AnyCore = core<Offer>({ ...offer, decided: { ...decided, reopen: () => ({ status: 'SENT' }) } });
  const after = (changes: Partial<Offer>, before = accepted) =>
    reopened(open, { ...before, ...changes }, { before, at: now });
  expect(after({ items: dearer })).toEqual({ status: 'SENT' });
  expect([after({ items: renamed, note: 'Thanks' }), after({ items: dearer }, { ...accepted, status: 'NEW' })]).toEqual(
    [undefined, undefined],
  );
  expect(decidedChanges(open, accepted, { ...accepted, items: dearer })).toEqual(['items']);
});

it('what stands is not deleted, and nobody but the administrator decides about their own', () => {
  const actor = (role: string): Actor => ({ me: 7, role, enterpriseId: 1, now, can: () => true });
  const mine = core<Offer & { by: number }>({
    ...offer,
    actions: { accept: byOthers<{ by: number }>(({ by }) => by) },
  } as never);
  const may = (name: string, record: object, role = 'MEMBER') => isPossible(mine, name, record, actor(role));
  expect([may('DELETE', accepted), may('DELETE', { ...accepted, status: 'SENT' })]).toEqual([false, true]);
  expect([may('accept', { by: 7 }), may('accept', { by: 8 }), may('accept', { by: 7 }, 'ENTERPRISE_ADMIN')]).toEqual([
    false,
    true,
    true,
  ]);
});
