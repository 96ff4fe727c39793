import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { text } from '../../../domain/records/fields.ts';
import { closedOn, fiscalYear } from '../../../domain/finance/fiscal-year.ts';
import { glAccountCode } from '../../../domain/finance/gl-account-code.ts';
import { debitTotal } from '../../../domain/finance/journal/journal-balance.ts';
import {
  BOOKED,
  JOURNAL_ANSWERS,
  type JournalEntry,
  type JournalLine,
  journalEntry,
  NOTE_LENGTH,
} from '../../../domain/finance/journal/journal-entry.ts';
import { attachment, type Attachment } from '../../../domain/media/attachment.ts';
import { isOther } from '../../../domain/records/rules.ts';
import { notification } from '../../../domain/notifications/notification.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { badRequest, Refusal } from '../../engine/http/refusal.ts';
import { collection, action } from '../../engine/records/collection.ts';
import { enterpriseIdOf, type Stored } from '../../engine/records/records.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { holdersOf, notify, opens, withdraw } from '../../notifications/index.ts';
import { completeLines, postToLedger } from './ledger.ts';

async function closedFor({ enterprise, business_entity_name, je_date }: JournalEntry, { records }: Work) {
  const years = await records.find(fiscalYear, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
      { path: 'business_entity_name.lookup_id', is: business_entity_name.lookup_id },
    ],
  });
  return closedOn(years, je_date);
}

async function refuseClosedDay(entry: JournalEntry, work: Work): Promise<void> {
  const fault = await closedFor(entry, work);
  if (!fault) return;
  const message = fault === 'YEAR_CLOSED' ? 'The fiscal year of this day is closed' : 'This day is in no fiscal year';
  throw new Refusal(400, message, { text: `JOURNAL.${fault}`, field: 'je_date' });
}

/** What is booked on an account stays there when it is switched off. */
async function refuseDisabled(lines: readonly JournalLine[], { records }: Work, before?: JournalEntry): Promise<void> {
  const known = before?.gl_account_trx.map((line) => line.gl_account_code_id) ?? [];
  const added = lines.map((line) => line.gl_account_code_id).filter((id) => !known.includes(id));
  const off = await records.first(glAccountCode, {
    all: [
      { path: '_id', is: added },
      { path: 'is_enabled', is: false },
    ],
  });
  if (!off) return;
  const [text, name] = ['JOURNAL.ACCOUNT_DISABLED', `${off.gl_account_code} - ${off.gl_account_name}`];
  throw new Refusal(400, `Account ${name} is switched off`, { text, values: { name }, field: 'gl_account_trx' });
}

const QUERIED = {
  en: '{actor} has a question about journal entry {name}',
  hd: 'जर्नल प्रविष्टि {name} के बारे में {actor} का एक सवाल है',
  sp: '{actor} tiene una pregunta sobre el asiento {name}',
  te: 'జర్నల్ ఎంట్రీ {name} గురించి {actor} ఒక ప్రశ్న అడిగారు',
};

/**
 * Whoever has booked an entry hears of a question about it, until it is settled. Once they have left, or where nobody has booked
 * it, as with the demo's, all do who edit entries.
 */
async function followAnswer({ _id: id, je_trx_num: name, ...entry }: JournalEntry, work: Work): Promise<void> {
  const about = { page: 'FINANCE_JOURNAL_ENTRIES', id, name } as const;
  await withdraw(work, about);
  if (entry.status !== 'QUERIED') return;
  const by = entry.booked_by ?? entry.created_by;
  const booker = by && (await work.records.get(userProfile, by._id));
  const isThere = booker && (await opens(work, about.page, booker));
  const asked = isThere ? [booker] : await holdersOf(work, about.page, 'EDIT', enterpriseIdOf(entry));
  const actor = entry.response?.responded_by;
  // Whoever asks may have signed in to another enterprise.
  const to = asked.filter((one) => accountIdOf(one) !== actor?.user_id).map((one) => one._id);
  const route = `/finance/financejournalentries/${id}/view`;
  await notify(work, { to, enterprise: entry.enterprise, about, type: 'REQUEST', actor, text: QUERIED, route });
}

export default collection(journalEntry, {
  access: { remove: 'nobody' },
  defaults: () => ({ status: 'POSTED' as const }),
  async beforeWrite({ draft, work, before }) {
    const lines = draft.gl_account_trx;
    if (lines) {
      draft.je_amount = debitTotal(lines);
      await completeLines(lines, enterpriseIdOf(before ?? draft), work);
      await refuseDisabled(lines, work, before);
    }
    const entry = { ...before, ...draft } as JournalEntry;
    if (before && !BOOKED.some((field) => isOther(journalEntry.fields?.[field], field, before, entry))) return;
    // A change also takes away from the day on which the entry was.
    for (const one of before ? [before, entry] : [entry]) await refuseClosedDay(one, work);
    draft.booked_by = work.caller.person;
  },
  async afterWrite({ record, work, before }) {
    await postToLedger(record, work, before);
    if (before && before.status !== record.status) await followAnswer(record, work);
  },
  /** What was asked of somebody who leaves, or loses the page, is asked of the others. */
  async otherWritten({ record, before, core, work }) {
    const page = journalEntry.page!;
    const canOpen = (person: StoredRecord) => opens(work, page, person as Stored<UserProfile>);
    if (core.path !== userProfile.path || !before || !(await canOpen(before)) || (await canOpen(record))) return;
    const asked = [
      { path: 'user_profile_id', is: record._id },
      { path: 'object.object_type.page_name', is: page },
    ];
    for (const { object } of await work.records.find(notification, { all: asked })) {
      const entry = await work.records.get(journalEntry, Number(object.object_id));
      // Also whoever has let them go.
      if (entry) await followAnswer(entry, { ...work, caller: work.server.itself });
    }
  },
  /** Files can be added to what is confirmed or closed, but those that were there stay. */
  async otherRemoved({ record, core, work }) {
    const { object_type, object_id } = record as Attachment;
    if (core.path !== attachment.path || object_type !== journalEntry.page) return;
    const entry = (await work.records.get(journalEntry, object_id))!;
    const isClosed = await closedFor(entry, work);
    if (!isClosed && entry.status !== 'CONFIRMED') return;
    const text = isClosed ? 'JOURNAL.FILES_CLOSED' : 'JOURNAL.FILES_CONFIRMED';
    throw new Refusal(409, 'The files of this entry stay', { text });
  },
  present({ records: entries }) {
    for (const entry of entries)
      entry.gl_account_trx = entry.gl_account_trx?.map((line) => ({ ...line, newlyAdded: false }));
  },
  actions: {
    respond: action({
      takes: { status: text({ required: true }), note: text({ max: NOTE_LENGTH }) },
      async run({ work, record, values: { status: sent, note = '' } }) {
        const { records, caller, now } = work;
        const status = JOURNAL_ANSWERS.find((answer) => answer === sent);
        if (!record || !status) throw badRequest('Not an answer');
        const response = { note, responded_by: caller.person!, responded_at: now.toISOString() };
        await followAnswer(await records.update(journalEntry, record._id, { status, response }), work);
        return { _id: record._id, status, response };
      },
    }),
  },
});
