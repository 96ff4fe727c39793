import { glAccountTrx } from '../../../domain/finance/journal/gl-account-trx.ts';
import type { JournalEntry, JournalLine } from '../../../domain/finance/journal/journal-entry.ts';
import { nextNumbers } from '../../engine/records/numbers.ts';
import type { Work } from '../../engine/work.ts';

/** Gives new lines their ledger numbers and fills the side that was left empty. */
export async function completeLines(lines: readonly JournalLine[], enterpriseId: number, work: Work): Promise<void> {
  const numbers = await nextNumbers(work.tx, glAccountTrx, lines, enterpriseId);
  for (const [i, line] of lines.entries())
    Object.assign(line, numbers[i], {
      debit_amount: line.debit_amount || 0,
      credit_amount: line.credit_amount || 0,
    });
}

/** Replaces the entry's rows in the ledger as a set. */
export async function postToLedger(entry: JournalEntry, { records }: Work, before?: JournalEntry): Promise<void> {
  if (before) await records.removeAll(glAccountTrx, { path: '_id', is: before.gl_account_trx.map(({ _id }) => _id) });
  const {
    enterprise,
    business_entity_name,
    je_trx_num,
    je_date,
    je_type,
    currency,
    is_enabled,
    createdAt,
    created_by,
  } = entry;
  const stamp = {
    enterprise,
    business_entity_name,
    je_trx_num,
    je_date,
    je_type,
    currency,
    is_enabled,
    createdAt,
    created_by,
  };
  await records.insertAll(
    glAccountTrx,
    entry.gl_account_trx.map((line) => ({ ...line, ...stamp, journal_entry_id: entry._id })),
  );
}
