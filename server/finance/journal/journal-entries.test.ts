import { expect, test } from 'vitest';
import type { Notification } from '../../../domain/notifications/notification.ts';
import type { FiscalYear } from '../../../domain/finance/fiscal-year.ts';
import type { GlAccountCode } from '../../../domain/finance/gl-account-code.ts';
import type { GlAccountTrx } from '../../../domain/finance/journal/gl-account-trx.ts';
import { journalEntry, type JournalEntry } from '../../../domain/finance/journal/journal-entry.ts';
import type { Attachment } from '../../../domain/media/attachment.ts';
import type { ServerError } from '../../../domain/records/list-reply.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const PATH = 'financejournalentries';
const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const harbour = await server.signIn('harbour.admin');
const [office, member] = [await server.signIn('ridge.office'), await server.signIn('ridge.member')];

const stored = (await admin.list<JournalEntry>(PATH)).rows;
const [{ business_entity_name, je_type, currency }] = stored as [JournalEntry];
const otherType = stored.find((entry) => entry.je_type.lookup_id !== je_type.lookup_id)!.je_type;
const [foreignCode] = (await harbour.list<GlAccountCode>('financeglaccountcodes')).rows as [GlAccountCode];

const running = (await admin.list<FiscalYear>('financefiscalyears')).rows.find(
  ({ status }) => status.lookup_name === 'OPEN',
)!;
/** In the running fiscal year, which begins in April, or that many years from it. */
const dayIn = (day: string, years = 0) => `${parseInt(running.start_date) + years}-${day}T00:00:00.000Z`;

const debit = (gl_account_code: string, debit_amount: number) => ({ gl_account_code, debit_amount });
const credit = (gl_account_code: string, credit_amount: number) => ({ gl_account_code, credit_amount });
const entryOf = (gl_account_trx?: object[]) => ({
  business_entity_name,
  je_type,
  currency,
  je_date: dayIn('05-04'),
  je_ref_num: 'R-1',
  je_memo: 'Raffle',
  gl_account_trx,
});
const ledgerOf = async ({ _id }: JournalEntry) =>
  (await admin.list<GlAccountTrx>(`financeglaccttrx?journal_entry_id=${_id}&sort=gl_account_trx_num$1`)).rows;
const counts = () =>
  Promise.all([PATH, 'financeglaccttrx'].map(async (path) => (await admin.list(`${path}?limit=1`)).totalCount));

test.each<[string, object[] | undefined, number]>([
  ['no lines', undefined, 400],
  ['an empty list of lines', [], 400],
  ['one line that balances in itself', [{ ...debit('1110', 100), credit_amount: 100 }], 400],
  ['unequal sides', [debit('1110', 10.5), credit('4120', 10.4)], 400],
  [
    'sides that are equal only before rounding',
    [debit('1110', 0.0004), debit('1120', 0.0004), credit('4120', 0.0008)],
    400,
  ],
  ['negative amounts', [debit('1110', -5), credit('4120', -5)], 400],
  ['an unknown code', [debit('9999', 5), credit('4120', 5)], 400],
  ["another enterprise's code", [{ gl_account_code_id: foreignCode._id, debit_amount: 5 }, credit('4120', 5)], 400],
  ['one code twice', [debit('1110', 5), credit('1110', 5)], 409],
])('an entry with %s is not stored', async (_, lines, status) => {
  const before = await counts();
  expect((await admin.ask('POST', `${PATH}/`, entryOf(lines))).status).toBe(status);
  expect(await counts()).toEqual(before);
});

test('the ledger follows an entry, whose numbers, amount and status are the server’s', async () => {
  const forged = { je_amount: 99, je_trx_num: 'X', status: 'CONFIRMED' };
  const lines = [debit('1110', 0.1), { ...debit('1120', 0.2), gl_account_trx_num: 'X' }, credit('4120', 0.3)];
  const entry = await admin.post<JournalEntry>(`${PATH}/`, { ...entryOf(lines), ...forged });
  expect(entry).toMatchObject({ je_amount: 0.3, je_trx_num: expect.stringMatching(/^JE-/), status: 'POSTED' });
  const [cash, bank, tickets] = entry.gl_account_trx;
  expect(bank).toMatchObject({
    gl_account_trx_num: expect.stringMatching(/^GL-/),
    gl_account_name: 'Bank account',
    gl_account_class_name: 'Assets',
    credit_amount: 0,
    newlyAdded: false,
  });

  const path = `${PATH}/${entry._id}`;
  const posted = await ledgerOf(entry);
  expect((await admin.ask('PATCH', 'financeglaccttrx/1120', bank)).status).toBe(200);
  expect((await member.ask('PATCH', 'financeglaccttrx/1120', bank)).status).toBe(403);
  expect((await admin.ask('PUT', path, { gl_account_trx: [cash, tickets] })).status).toBe(400);
  expect((await admin.ask('PUT', path, { gl_account_trx: null })).status).toBe(400);
  expect(await ledgerOf(entry)).toEqual(posted);

  const je_date = dayIn('06-01');
  const gl_account_trx = [{ ...cash, debit_amount: 7 }, tickets, credit('4220', 6.7)];
  const changed = await admin.put<JournalEntry>(path, { ...forged, je_ref_num: '', je_date, gl_account_trx });
  expect(changed).toMatchObject({ je_amount: 7, je_trx_num: entry.je_trx_num, status: 'POSTED' });
  expect(await ledgerOf(entry)).toMatchObject([
    { gl_account_trx_num: cash!.gl_account_trx_num, debit_amount: 7, je_date, je_trx_num: entry.je_trx_num },
    { gl_account_trx_num: tickets!.gl_account_trx_num, credit_amount: 0.3, je_date },
    { gl_account_code: '4220', credit_amount: 6.7, je_date },
  ]);
});

test('the books of a closed fiscal year, and of days in none, stay as they are', async () => {
  const lines = [debit('1110', 5), credit('4120', 5)];
  const book = async (je_date: string) => {
    const { status, body } = await admin.ask('POST', PATH, { ...entryOf(lines), je_date });
    return status === 200 ? status : (body as ServerError).text;
  };
  expect([await book(dayIn('04-01')), await book(dayIn('03-31')), await book(dayIn('04-01', -40))]).toEqual([
    200,
    'JOURNAL.YEAR_CLOSED',
    'JOURNAL.NO_YEAR',
  ]);

  const { _id } = await admin.post<JournalEntry>(PATH, entryOf(lines));
  const change = async (changes: object) => (await admin.ask('PUT', `${PATH}/${_id}`, changes)).status;
  expect(await change({ je_date: dayIn('05-04', -1) })).toBe(400);
  // A year is closed by switching it off, as its status is fixed.
  await admin.put(`financefiscalyears/${running._id}`, { is_enabled: false });
  const same = await admin.get<JournalEntry>(`${PATH}/${_id}`);
  expect(await change({ ...same, je_memo: 'Tombola' })).toBe(200);
  expect([await change({ is_enabled: false }), await change({ je_type: otherType })]).toEqual([400, 400]);
  await admin.put(`financefiscalyears/${running._id}`, { is_enabled: true });
});

test('an account that is switched off takes no further lines, and keeps those it has', async () => {
  const lines = [debit('5220', 5), credit('1110', 5)];
  const { _id, gl_account_trx } = await admin.post<JournalEntry>(PATH, entryOf(lines));
  const account = `financeglaccountcodes/${gl_account_trx[0]!.gl_account_code_id}`;
  await admin.put(account, { is_enabled: false });
  expect(await admin.ask('POST', PATH, entryOf(lines))).toMatchObject({
    status: 400,
    body: { text: 'JOURNAL.ACCOUNT_DISABLED', values: { name: '5220 - Utilities' } },
  });
  const raised = gl_account_trx.map((line) => ({
    ...line,
    ...(line.debit_amount ? { debit_amount: 6 } : { credit_amount: 6 }),
  }));
  expect((await admin.put<JournalEntry>(`${PATH}/${_id}`, { gl_account_trx: raised })).je_amount).toBe(6);
  await admin.put(account, { is_enabled: true });
});

test('an answer is kept with who gave it', async () => {
  const { _id } = await admin.post(PATH, entryOf([debit('1110', 5), credit('4120', 5)]));
  const respond = (body: object) => admin.ask('PATCH', `${PATH}/${_id}?action=respond`, body);
  expect((await respond({ status: 'POSTED' })).status).toBe(400);
  await respond({ status: 'QUERIED', note: 'Where is the receipt?' });
  expect(await admin.get(`${PATH}/${_id}`)).toMatchObject({
    status: 'QUERIED',
    response: { note: 'Where is the receipt?', responded_by: { f_name: expect.any(String) } },
  });
});

test('others answer an entry, and have to answer again once its figures change', async () => {
  const { _id, gl_account_trx } = await office.post<JournalEntry>(PATH, entryOf([debit('1110', 5), credit('4120', 5)]));
  const asked = async () =>
    (await office.list<Notification>('notifications?type=list')).rows.filter(({ object }) => object.object_id === _id)
      .length;
  await admin.ask('PATCH', `${PATH}/${_id}?action=respond`, { status: 'QUERIED', note: 'Where is the receipt?' });
  expect(await asked()).toBe(1);
  const answer = async (who = admin) =>
    (await who.ask('PATCH', `${PATH}/${_id}?action=respond`, { status: 'CONFIRMED' })).status;
  const change = async (who: typeof admin, changes: object) => {
    const { status, response } = await who.put<JournalEntry>(`${PATH}/${_id}`, changes);
    return [status, response?.responded_by.f_name];
  };
  expect([await answer(office), await answer(), await asked()]).toEqual([403, 200, 0]);
  expect(await change(office, { ...(await office.get(`${PATH}/${_id}`)), je_memo: 'Tombola' })).toEqual([
    'CONFIRMED',
    'Rita',
  ]);
  const [cash, tickets] = gl_account_trx;
  const raised = [
    { ...cash, debit_amount: 500 },
    { ...tickets, credit_amount: 500 },
  ];
  expect(await change(office, { gl_account_trx: raised })).toEqual(['POSTED', undefined]);

  // Whoever has entered the figures that stand now is no other, either.
  for (const changes of [{ je_date: dayIn('05-05') }, { je_type: otherType }]) {
    const another = `${PATH}/${(await admin.post(PATH, entryOf([debit('1110', 5), credit('4120', 5)])))._id}`;
    const confirm = async () =>
      (await office.ask('PATCH', `${another}?action=respond`, { status: 'CONFIRMED' })).status;
    expect(await confirm()).toBe(200);
    expect(await office.put(another, changes)).toMatchObject({ ...changes, status: 'POSTED' });
    expect(await confirm()).toBe(403);
  }
});

test('a question about what nobody has booked who is still there is for those who edit entries', async () => {
  const { _id } = await office.post(PATH, entryOf([debit('1110', 5), credit('4120', 5)]));
  const ids = [_id, stored[0]!._id];
  const [{ _id: profile }] = (await office.list<{ _id: number }>('userprofiles')).rows as [{ _id: number }];
  const turn = (lookup_name: string) =>
    admin.put(`userprofiles/${profile}`, { user_role: { lookup_id: -1, lookup_name } });
  await turn('ENTERPRISE_EXTERNAL_USER');
  const platform = await server.signIn('super.admin');
  for (const id of ids) await platform.ask('PATCH', `${PATH}/${id}?action=respond`, { status: 'QUERIED' });
  const told = async (who: typeof admin) => {
    const { rows } = await who.list<Notification>('notifications?type=list');
    return ids.map((id) => rows.some(({ object }) => object.object_id === id));
  };
  expect([await told(office), await told(admin)]).toEqual([
    [false, false],
    [true, true],
  ]);
  await turn('ADMIN');
  await platform.ask('PATCH', `${PATH}/${_id}?action=respond`, { status: 'CONFIRMED' });
  const [asker, elsewhere] = [await server.signIn('demo.admin', 1), await server.signIn('demo.admin', 3)];
  await elsewhere.ask('PATCH', `${PATH}/${_id}?action=respond`, { status: 'QUERIED' });
  expect([await told(office), await told(admin)].map(([own]) => own)).toEqual([true, false]);
  // Nor does a question end with whoever leaves it open. It isn't for the person who has asked it.
  await turn('ENTERPRISE_EXTERNAL_USER');
  expect([await told(office), await told(admin), await told(asker)].map(([own]) => own)).toEqual([false, true, false]);
  await turn('ADMIN');
});

test('what is confirmed, or in a closed year, keeps its files and takes further ones', async () => {
  const { _id: object_id } = await office.post(PATH, entryOf([debit('1110', 5), credit('4120', 5)]));
  const attach = async (file_name: string, replaced = '') => {
    const form = new FormData();
    form.append('fileObj', new Blob(['5.00']), 'blob');
    form.append('fileData', JSON.stringify({ object_type: journalEntry.page, object_id, file_name }));
    form.append('deletedAttachments', replaced);
    return office.ask('POST', 'attachments', form);
  };
  const [{ _id }] = (await attach('receipt.txt')).body as [Attachment];
  const answer = (status: string) => admin.ask('PATCH', `${PATH}/${object_id}?action=respond`, { status });
  const refused = (text: string) => ({ status: 409, body: { text } });
  const staysFor = async (text: string) => {
    expect(await office.ask('DELETE', `attachments/${_id}`)).toMatchObject(refused(text));
    expect(await attach('receipt.txt', `${_id}`)).toMatchObject(refused(text));
    expect((await attach(`${text}.txt`)).status).toBe(200);
  };
  await answer('CONFIRMED');
  await staysFor('JOURNAL.FILES_CONFIRMED');
  await answer('QUERIED');
  await admin.put(`financefiscalyears/${running._id}`, { is_enabled: false });
  await staysFor('JOURNAL.FILES_CLOSED');
  await admin.put(`financefiscalyears/${running._id}`, { is_enabled: true });
  expect((await attach('receipt.txt', `${_id}`)).status).toBe(200);
});
