/*
 * Measures finance reports over a large ledger, then the writing of a report with all its lines
 * while somebody else uses the server. The ledger is written straight into the database between
 * two server starts, since the first start provides the postings that are copied. Finance reports
 * are asked for one by one and answered directly, whereas the large report is submitted and then
 * asked after until it is no longer open.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { glAccountTrx } from '../domain/finance/journal/gl-account-trx.ts';
import type { FinanceReportReply } from '../domain/finance/reports/finance-report.ts';
import type { ReportDefinition } from '../domain/reports/report-definition.ts';
import { isOpenRun, type ReportSubmission } from '../domain/reports/report-submission.ts';
import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { Records } from '../server/engine/records/records.ts';
import { startServerProcess } from '../server/engine/testing/server-process.ts';
import { Visitor } from '../server/engine/testing/visitor.ts';

export const LEDGER_LINES = 100_000;
/**
 * LEDGER_LINES has to be a multiple of this, as batches are always full: 100,000 lines make 20
 * batches, but 102,000 would be written as 105,000.
 */
const AT_ONCE = 5_000;
const FIRST_ID = 5_000_000;
const DAY_MS = 86_400_000;
const QUERY = JSON.stringify({
  tablename: glAccountTrx.path,
  columns: [
    'gl_account_trx_num',
    'je_date',
    'business_entity_name',
    'gl_account_name',
    'debit_amount',
    'credit_amount',
  ],
  sort: ['-je_date'],
});

/** Ridge School's postings, repeated over two years. Gives their business entity. */
async function fill(folder: string): Promise<number> {
  const database = await openEmbeddedDatabase(join(folder, 'database'));
  const records = new Records(database, new Date(), undefined, () => undefined);
  const models = await records.find(glAccountTrx, { path: 'enterprise.enterprise_id', is: 1 });
  const line = (i: number) => ({
    ...models[i % models.length]!,
    _id: FIRST_ID + i,
    je_date: new Date(Date.UTC(2024, 0, 1) + (i % 731) * DAY_MS).toISOString(),
  });
  for (let next = 0; next < LEDGER_LINES; next += AT_ONCE)
    await records.insertAll(
      glAccountTrx,
      Array.from({ length: AT_ONCE }, (_, i) => line(next + i)),
    );
  await database.execute('vacuum analyze records');
  await database.close();
  // The postings found first decide for which business entity the finance reports are asked.
  return models[0]!.business_entity_name.lookup_id;
}

async function slowestStatement(admin: Visitor, entity: number): Promise<number> {
  const times: number[] = [];
  // The trial balance comes twice because the first result is dropped below. That way it still
  // counts among the three that remain.
  for (const name of ['TRIAL_BALANCE', 'TRIAL_BALANCE', 'BALANCE_SHEET', 'PROFIT_AND_LOSS']) {
    const start = performance.now();
    const { error } = await admin.get<FinanceReportReply>(
      `financetrialbalances?business_entity_id=${entity}&report_name=${name}&start_date=2025-01-01&end_date=2025-12-31`,
    );
    // A failure can come as a field of the reply, and its time must not pass for that of a report.
    if (error) throw new Error(error);
    times.push(performance.now() - start);
  }
  // The first one loads the workbook library.
  return Math.max(...times.slice(1));
}

/** Another person reads a record again and again while the report is made. */
async function largeReport(admin: Visitor, member: Visitor) {
  const [model] = (await admin.list<ReportDefinition>('reportdefinitions')).rows;
  // The first definition found is overwritten with the large query, which is harmless in a folder
  // that is removed afterwards.
  await admin.put(`reportdefinitions/${model!._id}`, { report_query: QUERY, parameters: [] });
  const waits: number[] = [];
  const start = performance.now();
  let run = await admin.post<ReportSubmission>('reportsubmissions', { report_id: model!._id });
  // The member's request is timed alone, without the pause. The total does include pauses, so it
  // can exceed the true end of the report by about one round.
  while (isOpenRun(run)) {
    const asked = performance.now();
    await member.get('enterprises/1');
    waits.push(performance.now() - asked);
    await pause(50);
    run = await admin.get(`reportsubmissions/${run._id}`);
  }
  // Written as a negation so that a missing count fails too: undefined >= 100,000 is false, and so
  // would be undefined < 100,000.
  if (!(run.recCount! >= LEDGER_LINES)) throw new Error(`The report failed: ${JSON.stringify(run.failure)}`);
  waits.sort((a, b) => a - b);
  // With 7 sorted waits, the usual one is at index 3 and the longest at index 6.
  return { written: performance.now() - start, usualWait: waits[waits.length >> 1]!, longestWait: waits.at(-1)! };
}

/** In milliseconds: a finance report over a large ledger, and a workbook of all its lines. */
export async function measureReports() {
  const folder = await mkdtemp(join(tmpdir(), 'bench-reports-'));
  const start = () => startServerProcess(folder, { DATABASE_URL: '' }, []);
  await (await start()).stop();
  const entity = await fill(folder);
  const server = await start();
  try {
    const signIn = (account: string) => new Visitor(server.address).signIn(account, 'secret');
    const [admin, member] = [await signIn('ridge.admin'), await signIn('ridge.member')];
    return { statement: await slowestStatement(admin, entity), ...(await largeReport(admin, member)) };
  } finally {
    await server.stop();
    await rm(folder, { recursive: true, force: true });
  }
}
