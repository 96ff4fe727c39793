import { byOthers } from '../../records/action-rules.ts';
import { LARGEST_AMOUNT } from '../../records/amounts.ts';
import { amount, date, lines, lookup, object, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, PersonRef } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';
import { financeFields, type FinanceRecord } from '../finance-record.ts';
import { debitTotal, isBalanced } from './journal-balance.ts';

export interface JournalLine {
  _id: number;
  gl_account_trx_num: string;
  gl_account_code_id: number;
  gl_account_code: string;
  gl_account_code_name: string;
  gl_account_name: string;
  gl_account_class: { gl_account_class_name: string; gl_account_class_type: LookupRef };
  gl_account_class_name: string;
  gl_account_group: { gl_account_group_name: string };
  gl_account_group_name: string;
  debit_amount: number;
  credit_amount: number;
  notes?: string;
  /** Not stored: replies say `false`, the edit page marks its own lines `true`. */
  newlyAdded?: boolean;
}

/** What a reviewer can answer. The answer does not change the books. */
export const JOURNAL_ANSWERS = ['CONFIRMED', 'QUERIED'] as const;
export type JournalStatus = 'POSTED' | (typeof JOURNAL_ANSWERS)[number];

/** One double-entry posting of a business entity. */
export interface JournalEntry extends FinanceRecord {
  je_trx_num: string;
  je_date: string;
  je_type: LookupRef;
  je_ref_num: string;
  currency: LookupRef;
  /** The debit total. */
  je_amount: number;
  je_memo: string;
  gl_account_trx: JournalLine[];
  /** Who has entered what is booked now. */
  booked_by?: PersonRef;
  status: JournalStatus;
  response?: { note: string; responded_by: PersonRef; responded_at: string };
}

export const NOTE_LENGTH = 240;

/** What the books show of an entry. By its type, it counts towards the profit or not. */
export const BOOKED = [
  'je_date',
  'je_type',
  'business_entity_name',
  'currency',
  'gl_account_trx',
  'is_enabled',
] as const;

export const journalEntry = core<JournalEntry>({
  path: 'financejournalentries',
  display: 'je_trx_num',
  search: ['je_ref_num', 'je_trx_num', 'je_memo'],
  page: 'FINANCE_JOURNAL_ENTRIES',
  fields: {
    ...financeFields,
    // An entry that was booked for the wrong one can be moved.
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true }),
    je_date: date({ required: true }),
    je_type: lookup('JOURNAL_ENTRY_TYPES', { required: true }),
    je_ref_num: text({ max: 40, required: (_one, { before }) => !before }),
    currency: lookup('CURRENCIES', { required: true }),
    je_amount: amount({ owned: true }),
    je_memo: text({ required: true, max: NOTE_LENGTH }),
    gl_account_trx: lines<JournalLine>({
      min: 2,
      fields: {
        gl_account_code_id: reference('financeglaccountcodes', {
          required: true,
          flat: true,
          copy: {
            gl_account_code: 'gl_account_code',
            gl_account_code_name: 'gl_account_code',
            gl_account_name: 'gl_account_name',
            gl_account_class: 'gl_account_class',
            gl_account_class_name: 'gl_account_class.gl_account_class_name',
            gl_account_group: 'gl_account_group',
            gl_account_group_name: 'gl_account_group.gl_account_group_name',
          },
          shown: ['gl_account_code', 'gl_account_name'],
          by: 'gl_account_code',
          frozen: true,
          // Lines that are there stay when the entry gets another business entity.
          within: { 'business_entity_name.lookup_id': 'business_entity_name.lookup_id' },
          strict: false,
        }),
        debit_amount: amount(),
        credit_amount: amount(),
        notes: text({ max: NOTE_LENGTH }),
      },
      owned: ['gl_account_trx_num'],
      unique: ['gl_account_code_name'],
    }),
    booked_by: object({ owned: true }),
    status: text({ owned: true }),
    response: object({ owned: true }),
  },
  rules: [
    ({ gl_account_trx: lines }) =>
      isBalanced(lines)
        ? undefined
        : 'COMMON_VALIDATION_MESSAGES.VALID_TOTAL_DEBIT_AMOUNT_AND_CREDIT_AMOUNT_MUST_BE_EQUAL',
    // Beyond this, sums of thousandths are no longer exact.
    ({ gl_account_trx: lines }) =>
      debitTotal(lines) > LARGEST_AMOUNT ? { text: NOT_VALID, field: 'je_amount' } : undefined,
  ],
  actions: {
    respond: {
      right: 'RESPOND',
      ...byOthers(
        ({ created_by }) => created_by,
        ({ booked_by }) => booked_by,
      ),
    },
  },
  decided: {
    made: ({ status }) => !!status && status !== 'POSTED',
    about: BOOKED,
    reopen: () => ({ status: 'POSTED', response: undefined }),
  },
  numbered: { je_trx_num: { prefix: 'JE-', digits: 6 } },
  indexed: ['je_date', 'je_trx_num', 'je_ref_num', 'je_amount'],
});
