import { glAccountCode } from '../../../domain/finance/gl-account-code.ts';
import { journalEntry, type JournalLine } from '../../../domain/finance/journal/journal-entry.ts';
import { specAt } from '../../../domain/records/field-specs.ts';
import type { ReferenceSpec } from '../../../domain/records/fields.ts';
import { referenceTo, storedAs } from '../../../domain/records/reference-values.ts';
import { debitTotal } from '../../../domain/finance/journal/journal-balance.ts';
import { DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { completeLines, postToLedger } from './ledger.ts';

/** Amounts by account code: debits, and credits as negative ones. */
type Entry = readonly [daysAgo: number, type: string, reference: string, memo: string, Record<number, number>];

const BOOKS: Readonly<Record<number, readonly Entry[]>> = {
  1: [
    [
      88,
      'OPENING_BALANCE',
      'OB-1',
      'Balances brought forward',
      { 1110: 640, 1120: 48_200, 1510: 21_500, 3110: -70_340 },
    ],
    [74, 'GENERAL', 'INV-2041', 'Club fees for the term', { 1210: 12_600, 4110: -12_600 }],
    [52, 'GENERAL', 'BANK-118', 'Club fees paid by parents', { 1120: 11_340, 1210: -11_340 }],
    [38, 'GENERAL', 'PO-377', 'Hurdles and starting blocks', { 1510: 2_384.5, 2110: -2_384.5 }],
    [24, 'ACCRUAL', 'PAY-11', "Coaches' salaries", { 5110: 7_800, 2120: -6_318, 2130: -1_482 }],
    [9, 'GENERAL', 'TILL-64', 'Takings of the sports day', { 1110: 1_265.75, 4120: -940, 4220: -325.75 }],
    [2, 'GENERAL', 'BANK-131', 'Electricity for the gym', { 5220: 418.2, 1120: -418.2 }],
  ],
  3: [
    [90, 'OPENING_BALANCE', 'OB-1', 'Balances brought forward', { 1120: 182_000, 1510: 96_400, 3110: -278_400 }],
    [61, 'GENERAL', 'BANK-702', 'Rent of the quay workshop', { 5210: 9_600, 1120: -9_600 }],
    [40, 'GENERAL', 'INV-8815', 'Sponsoring of the harbour fair', { 1210: 15_000, 4210: -15_000 }],
    [26, 'ACCRUAL', 'PAY-11', 'Salaries of the month', { 5110: 54_200, 2120: -42_276, 2130: -11_924 }],
    [12, 'GENERAL', 'PO-1290', 'Welding wire and gloves', { 5230: 1_142.35, 2110: -1_142.35 }],
    [4, 'ADJUSTING', 'ADJ-7', 'Power bill booked as supplies', { 5220: 310.6, 5230: -310.6 }],
  ],
};

const CODE = specAt(journalEntry.fields, 'gl_account_trx.gl_account_code_id') as ReferenceSpec;

export default seed('journal entries', 31, async ({ add, lookup, enterprise, daysFromNow, work }) => {
  for (const [key, entries] of Object.entries(BOOKS)) {
    const id = Number(key);
    const codes = await work.records.find(glAccountCode, { path: 'enterprise.enterprise_id', is: id });
    for (const [daysAgo, type, je_ref_num, je_memo, amounts] of entries) {
      const lines: JournalLine[] = [];
      for (const [number, amount] of Object.entries(amounts).sort(([, a], [, b]) => b - a)) {
        const code = codes.find(({ gl_account_code }) => gl_account_code === number)!;
        lines.push({
          ...Object.fromEntries(storedAs(CODE, 'gl_account_code_id', [referenceTo(CODE, code)])),
          _id: await work.records.nextId(),
          [amount > 0 ? 'debit_amount' : 'credit_amount']: Math.abs(amount),
          notes: je_memo,
        } as Partial<JournalLine> as JournalLine);
      }
      await completeLines(lines, id, work);
      const entry = await add(journalEntry, {
        enterprise: enterprise(id),
        business_entity_name: lookup('BUSINESS_ENTITY_NAMES'),
        je_date: daysFromNow(-daysAgo, 0),
        je_type: lookup('JOURNAL_ENTRY_TYPES', type),
        je_ref_num,
        currency: lookup('CURRENCIES', DEMO_ENTERPRISES.find((one) => one.id === id)!.currency),
        je_amount: debitTotal(lines),
        je_memo,
        gl_account_trx: lines,
        status: 'POSTED',
        is_enabled: true,
      });
      await postToLedger(entry, work);
    }
  }
});
