import { amount, date, lookup } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import type { JournalEntry, JournalLine } from './journal-entry.ts';

/** A line of a journal entry as a row of the ledger. It has the line's id. */
export interface GlAccountTrx
  extends
    TenantRecord,
    JournalLine,
    Pick<JournalEntry, 'je_trx_num' | 'je_date' | 'je_type' | 'business_entity_name' | 'currency' | 'is_enabled'> {
  is_enabled: boolean;
  journal_entry_id: number;
}

export const glAccountTrx = core<GlAccountTrx>({
  path: 'financeglaccttrx',
  display: 'gl_account_trx_num',
  search: ['gl_account_trx_num', 'je_trx_num', 'gl_account_code', 'gl_account_name'],
  page: 'FINANCE_GLACCT_TRX',
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES'),
    je_date: date(),
    je_type: lookup('JOURNAL_ENTRY_TYPES'),
    currency: lookup('CURRENCIES'),
    debit_amount: amount(),
    credit_amount: amount(),
  },
  numbered: { gl_account_trx_num: { prefix: 'GL-', digits: 6 } },
  // The finance reports add up the ledger from these alone.
  indexed: [
    'je_date',
    'je_trx_num',
    'business_entity_name.lookup_id',
    'gl_account_code_id',
    'je_type.lookup_name',
    'currency.lookup_name',
    'debit_amount',
    'credit_amount',
  ],
  addedUp: true,
});
