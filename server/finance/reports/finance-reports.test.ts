import { expect, test } from 'vitest';
import type { FiscalYear } from '../../../domain/finance/fiscal-year.ts';
import type { GlAccountClass } from '../../../domain/finance/gl-account-class.ts';
import type { GlAccountCode } from '../../../domain/finance/gl-account-code.ts';
import type { JournalEntry } from '../../../domain/finance/journal/journal-entry.ts';
import type { FinanceReportReply } from '../../../domain/finance/reports/finance-report.ts';
import type { ServerError } from '../../../domain/records/list-reply.ts';
import { readWorkbook } from '../../engine/reports/workbooks.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const codes = (await admin.list<GlAccountCode>('financeglaccountcodes')).rows;
const [{ business_entity_name, currency, je_type }] = (await admin.list<JournalEntry>('financejournalentries'))
  .rows as [JournalEntry];
const types = await admin.get<{ ID: number; NAME: string }[]>(
  'queryvalues?tablename=LOOKUP_CODES&column=JOURNAL_ENTRY_TYPES',
);

/** Debits by account code, and credits as negative amounts. */
const linesOf = (amounts: Record<number, number>) =>
  Object.entries(amounts).map(([number, amount]) => ({
    gl_account_code_id: codes.find((code) => code.gl_account_code === number)!._id,
    [amount > 0 ? 'debit_amount' : 'credit_amount']: Math.abs(amount),
  }));
const post = (je_date: string, amounts: Record<number, number>, more = {}) =>
  admin.post<JournalEntry>('financejournalentries', {
    business_entity_name,
    currency,
    je_type,
    je_date,
    je_ref_num: je_date,
    je_memo: 'A small year',
    gl_account_trx: linesOf(amounts),
    ...more,
  });

const years = (await admin.list<FiscalYear>('financefiscalyears')).rows;
const small = await admin.post('financefiscalyears', {
  business_entity_name,
  financial_year_name: 'Small years',
  start_date: '2018-01-01',
  end_date: '2021-12-31',
  status: years.find(({ status }) => status.lookup_name === 'OPEN')!.status,
});
await post('2018-12-31', { 1120: 1000, 3110: -1000 });
await post('2019-01-01', { 1120: 200, 4110: -200 });
await post(
  '2019-12-31',
  { 4110: 200, 3110: -200 },
  { je_type: { lookup_id: types.find(({ NAME }) => NAME === 'Closing')!.ID } },
);
await post('2020-01-01', { 1120: 500.1, 4110: -500.1 });
await post('2020-03-05', { 1120: 0.2, 4110: -0.2 });
const rent = await post('2020-06-01', { 5220: 99, 1120: -99 });
await admin.put(`financejournalentries/${rent._id}`, { gl_account_trx: linesOf({ 5210: 120.005, 1120: -120.005 }) });
const mistake = await post('2020-07-01', { 5230: 7, 1120: -7 });
await admin.put(`financejournalentries/${mistake._id}`, { is_enabled: false });
await post('2020-12-31', { 5230: 30.3, 2110: -30.3 });
await post('2021-01-01', { 5230: 1, 2110: -1 });

const path = (name: string, start = '2020-01-01', end = '2020-12-31') =>
  `financetrialbalances?type=list&enterprise_id=1&business_entity_id=${business_entity_name.lookup_id}&report_name=${name}&start_date=${start}&end_date=${end}`;
const _ = undefined;

test.each([
  [
    'TRIAL_BALANCE',
    [
      ['1120', 1200, 0, 1200, 500.3, 120.005, 380.295, 1700.3, 120.005, 1580.295],
      ['2110', 0, 0, 0, 0, 30.3, -30.3, 0, 30.3, -30.3],
      ['3110', 0, 1200, -1200, 0, 0, 0, 0, 1200, -1200],
      ['4110', 200, 200, 0, 0, 500.3, -500.3, 200, 700.3, -500.3],
      ['5210', 0, 0, 0, 120.005, 0, 120.005, 120.005, 0, 120.005],
      ['5230', 0, 0, 0, 30.3, 0, 30.3, 30.3, 0, 30.3],
      ['Total', 1400, 1400, 0, 650.605, 650.605, 0, 2050.605, 2050.605, 0],
    ],
  ],
  [
    'BALANCE_SHEET',
    [
      ['1120', 1200, 0, 1200, 1700.3, 120.005, 1580.295],
      ['2110', 0, 0, 0, 0, 30.3, -30.3],
      ['3110', 0, 1200, -1200, 0, 1200, -1200],
      ['Profit or loss to date', 200, 200, 0, 350.305, 700.3, -349.995],
      ['Total', 1400, 1400, 0, 2050.605, 2050.605, 0],
    ],
  ],
  [
    'PROFIT_AND_LOSS',
    [
      ['4110', 0, 200, -200, 0, 500.3, -500.3],
      ['5210', 0, 0, 0, 120.005, 0, 120.005],
      ['5230', 0, 0, 0, 30.3, 0, 30.3],
      ['Total', 0, 200, -200, 150.305, 500.3, -349.995],
      ['Profit or loss', _, _, 200, _, _, 349.995],
    ],
  ],
])('the %s of a small year is the one worked out by hand, in the reply and in the file', async (name, byHand) => {
  const { data, totals, report_path } = await admin.get<FinanceReportReply>(path(name));
  const keys = Object.keys(totals!);
  const replied = [...data!, { account_code: '', account_name: 'Total', ...totals }].map((row) => [
    row.account_code || row.account_name,
    ...keys.map((key) => Reflect.get(row, key)),
  ]);
  expect(replied).toEqual(byHand.slice(0, data!.length + 1));
  const file = await fetch(server.address + report_path, { headers: { token: admin.token! } });
  const { rows } = await readWorkbook(Buffer.from(await file.arrayBuffer()));
  expect(rows.at(-1)).toEqual([expect.stringContaining(currency.lookup_name)]);
  expect(rows.slice(0, -1).map((row) => [row[1] ?? row[2], ...row.slice(-keys.length)])).toEqual(byHand);
});

test('accounts that are booked in a closed year stay in the profit, or out of it', async () => {
  const classes = (await admin.list<GlAccountClass>('financeglaccountclasses')).rows;
  const named = (type: string) => classes.find((one) => one.gl_account_class_type.lookup_name === type)!;
  const fees = codes.find(({ gl_account_code }) => gl_account_code === '4110')!;
  const { _id: _old, ...rest } = fees;
  const unbooked = await admin.post<GlAccountCode>('financeglaccountcodes', { ...rest, gl_account_code: '4199' });
  const move = async ({ _id }: GlAccountCode, type: string) => {
    const gl_account_class = { gl_account_class_id: named(type)._id };
    const { status, body } = await admin.ask('PUT', `financeglaccountcodes/${_id}`, { gl_account_class });
    return status === 200 ? status : (body as ServerError).text;
  };
  // What was booked before there were fiscal years is in no closed one.
  await admin.put(`financefiscalyears/${small._id}`, { is_enabled: false });
  expect([await move(fees, 'ASSETS'), await move(fees, 'INCOME')]).toEqual([200, 200]);
  const closed = years.find(({ status }) => status.lookup_name === 'CLOSED')!;
  const year = { financial_year_name: '2020', start_date: '2020-01-01', end_date: '2020-12-31' };
  await admin.post('financefiscalyears', { business_entity_name, ...year, status: closed.status });
  const moves = [];
  for (const type of ['ASSETS', 'EXPENSES', 'INCOME']) moves.push(await move(fees, type));
  expect([...moves, await move(unbooked, 'ASSETS')]).toEqual(['JOURNAL.PROFIT_CLOSED', 200, 200, 200]);
  const { _id, gl_account_class_type } = named('INCOME');
  const retype = async (type: object) =>
    (await admin.ask('PUT', `financeglaccountclasses/${_id}`, { gl_account_class_type: type })).status;
  expect([await retype(named('EQUITY').gl_account_class_type), await retype(gl_account_class_type)]).toEqual([
    409, 200,
  ]);
});

test('a report without postings or with a reversed period says so, and others get none', async () => {
  const until = (end: string) => admin.get(path('TRIAL_BALANCE', '2010-01-01', end));
  expect(await until('2010-12-31')).toEqual({ error: expect.any(String) as string, code: 'NO_POSTINGS' });
  expect(Object.keys(await until('2009-01-01'))).toEqual(['error']);
  for (const account of ['ridge.member', 'harbour.admin'])
    expect((await (await server.signIn(account)).ask('GET', path('TRIAL_BALANCE'))).status).toBe(403);
});
