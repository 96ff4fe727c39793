import { text } from '../../../domain/records/fields.ts';
import { closedOn, fiscalYear } from '../../../domain/finance/fiscal-year.ts';
import { debitTotal } from '../../../domain/finance/journal/journal-balance.ts';
import {
  BOOKED,
  JOURNAL_ANSWERS,
  type JournalEntry,
  journalEntry,
  NOTE_LENGTH,
} from '../../../domain/finance/journal/journal-entry.ts';
import { isOther } from '../../../domain/records/rules.ts';
import { badRequest, Refusal } from '../../engine/http/refusal.ts';
import { collection, action } from '../../engine/records/collection.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import type { Work } from '../../engine/work.ts';
import { completeLines, postToLedger } from './ledger.ts';

async function refuseClosedDay({ enterprise, business_entity_name, je_date }: JournalEntry, work: Work): Promise<void> {
  const years = await work.records.find(fiscalYear, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
      { path: 'business_entity_name.lookup_id', is: business_entity_name.lookup_id },
    ],
  });
  const fault = closedOn(years, je_date);
  if (!fault) return;
  const message = fault === 'YEAR_CLOSED' ? 'The fiscal year of this day is closed' : 'This day is in no fiscal year';
  throw new Refusal(400, message, { text: `JOURNAL.${fault}`, field: 'je_date' });
}

export default collection(journalEntry, {
  access: { remove: 'nobody' },
  defaults: () => ({ status: 'POSTED' as const }),
  async beforeWrite({ draft, work, before }) {
    const lines = draft.gl_account_trx;
    if (lines) {
      draft.je_amount = debitTotal(lines);
      await completeLines(lines, enterpriseIdOf(before ?? draft), work);
    }
    const entry = { ...before, ...draft } as JournalEntry;
    if (before && !BOOKED.some((field) => isOther(journalEntry.fields?.[field], field, before, entry))) return;
    // A change also takes away from the day on which the entry was.
    for (const one of before ? [before, entry] : [entry]) await refuseClosedDay(one, work);
    draft.booked_by = work.caller.person;
  },
  afterWrite: ({ record, work, before }) => postToLedger(record, work, before),
  present({ records: entries }) {
    for (const entry of entries)
      entry.gl_account_trx = entry.gl_account_trx?.map((line) => ({ ...line, newlyAdded: false }));
  },
  actions: {
    respond: action({
      takes: { status: text({ required: true }), note: text({ max: NOTE_LENGTH }) },
      async run({ work: { records, caller, now }, record, values: { status: sent, note = '' } }) {
        const status = JOURNAL_ANSWERS.find((answer) => answer === sent);
        if (!record || !status) throw badRequest('Not an answer');
        const response = { note, responded_by: caller.person!, responded_at: now.toISOString() };
        await records.update(journalEntry, record._id, { status, response });
        return { _id: record._id, status, response };
      },
    }),
  },
});
