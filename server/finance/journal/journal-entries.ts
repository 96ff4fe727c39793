import { debitTotal, isBalanced } from '../../../domain/finance/journal/journal-balance.ts';
import { JOURNAL_ANSWERS, journalEntry, NOTE_LENGTH } from '../../../domain/finance/journal/journal-entry.ts';
import { LARGEST_AMOUNT } from '../../../domain/records/amounts.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import { completeLines, postToLedger } from './ledger.ts';

export default collection(journalEntry, {
  access: { remove: 'nobody' },
  defaults: () => ({ status: 'POSTED' as const }),
  async beforeWrite({ draft, work, before }) {
    if (!before && !draft.je_ref_num?.trim()) throw badRequest('Missing: je_ref_num');
    const lines = draft.gl_account_trx;
    if (!lines) return;
    if (!isBalanced(lines)) throw badRequest('Debit and credit must be equal');
    draft.je_amount = debitTotal(lines);
    // Beyond this, sums of thousandths are no longer exact.
    if (draft.je_amount > LARGEST_AMOUNT) throw badRequest('Not a valid value: je_amount');
    await completeLines(lines, enterpriseIdOf(before ?? draft), work);
  },
  afterWrite: ({ record, work, before }) => postToLedger(record, work, before),
  present({ records: entries }) {
    for (const entry of entries)
      entry.gl_account_trx = entry.gl_account_trx?.map((line) => ({ ...line, newlyAdded: false }));
  },
  actions: {
    respond: {
      right: 'RESPOND',
      async run({ records, caller, now }, { record, body }) {
        const status = JOURNAL_ANSWERS.find((answer) => answer === body['status']);
        const note = body['note'] ?? '';
        if (!record || !status || typeof note !== 'string' || note.length > NOTE_LENGTH)
          throw badRequest('Not an answer');
        const response = { note, responded_by: caller.person!, responded_at: now.toISOString() };
        await records.update(journalEntry, record._id, { status, response });
        return { _id: record._id, status, response };
      },
    },
  },
});
