/*
 * Measures the making of one large payroll through the API, then its edit page in a browser. A
 * first server start sets up the data folder, and once that server has stopped, the employees are
 * written straight into its database. A second server then works on the enlarged data. The payroll
 * made there is the one the browser opens, so the steps cannot be reordered.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { effortLog } from '../domain/work/projects/efforts/effort-log.ts';
import { payProfile } from '../domain/work/workforce/pay-profile.ts';
import type { WorkPayroll } from '../domain/work/workforce/pay/work-payroll.ts';
import { refOf, workResource } from '../domain/work/workforce/work-resource.ts';
import { signIn } from '../e2e/sign-in.ts';
import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { Records } from '../server/engine/records/records.ts';
import { startServerProcess } from '../server/engine/testing/server-process.ts';
import { Visitor } from '../server/engine/testing/visitor.ts';
import { CHROMIUM_ARGS, findChromium } from './find-chromium.ts';
import { keyPress } from './measure-pages.ts';

export const EMPLOYEES = 1000;
/**
 * Ids are laid out in blocks of EMPLOYEES: people from 4,000,000, pay profiles from 4,001,000, the
 * effort of day 1 from 4,002,000 and that of day 20 from 4,021,000. The blocks grow with EMPLOYEES
 * and so never overlap.
 */
const FIRST_ID = 4_000_000;
const LOGGED_DAYS = 20;
/**
 * Read once, so that the effort and the payroll period fall in the same month even if the run
 * passes midnight.
 */
const now = new Date();
/** The demo content has payrolls for this month and the last one. */
const dayBeforeThose = (day: number, months = 2) =>
  new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() - months, day)).toISOString();

/** Harbour Works hires many, modelled on one of its people. Each has a pay profile and a month of approved effort. */
async function fill(folder: string): Promise<void> {
  const database = await openEmbeddedDatabase(join(folder, 'database'));
  await database.transaction(async (tx) => {
    const records = new Records(tx, now, undefined, () => undefined);
    const model = (await records.first(workResource, { path: 'work_resource_name', is: 'Marco Bianchi' }))!;
    const terms = await records.first(payProfile, { path: 'resource.work_resource_id', is: model._id });
    const log = await records.first(effortLog, {
      all: [
        { path: 'enterprise.enterprise_id', is: model.enterprise.enterprise_id },
        { path: 'status.lookup_name', is: 'APPROVED' },
      ],
    });
    // The copies keep the model's other fields, its enterprise among them. The id and the user
    // profile differ, so that they count as separate people.
    const hired = Array.from({ length: EMPLOYEES }, (_, i) => ({
      ...model,
      _id: FIRST_ID + i,
      user_profile: { user_profile_id: FIRST_ID + i },
      work_resource_name: `Dock worker ${i + 1}`,
    }));
    await records.insertAll(workResource, hired);
    await records.insertAll(
      payProfile,
      hired.map((one) => ({ ...terms, _id: one._id + EMPLOYEES, resource: refOf(one), user_profile_id: one._id })),
    );
    for (let day = 1; day <= LOGGED_DAYS; day++)
      await records.insertAll(
        effortLog,
        hired.map((one) => ({
          ...log,
          _id: one._id + EMPLOYEES * (day + 1),
          work_resource: refOf(one),
          effort_log_date: dayBeforeThose(day),
        })),
      );
  });
  // PostgreSQL refuses to vacuum inside a transaction, so this waits until the inserts are
  // committed. It also renews the statistics by which queries are planned.
  await database.execute('vacuum analyze records');
  await database.close();
}

async function measureGrid(address: string, payrollId: number): Promise<{ opened: number; key: number }> {
  const browser = await chromium.launch({ executablePath: findChromium(), args: CHROMIUM_ARGS });
  try {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    await page.goto(new URL('login', address).href);
    await signIn(page, 'harbour.finance');
    // Signing in is not counted, but the page is loaded in full by its address, so the start of
    // the app is.
    const start = performance.now();
    await page.goto(new URL(`workresourcetransactions/workpayrolls/${payrollId}/edit`, address).href);
    const cell = page.locator('app-edit-grid input').first();
    await cell.waitFor();
    // The time of opening is taken before the typing begins, because the properties are evaluated
    // in this order.
    return { opened: performance.now() - start, key: await keyPress(page, cell, '12345') };
  } finally {
    await browser.close();
  }
}

/** In milliseconds: making a large payroll, opening its edit page, and a key press in its grid. */
export async function measurePayroll(): Promise<{ made: number; opened: number; key: number }> {
  const folder = await mkdtemp(join(tmpdir(), 'bench-payroll-'));
  const start = () => startServerProcess(folder, { DATABASE_URL: '' }, []);
  // Stopping is awaited because fill opens the same database folder itself.
  await (await start()).stop();
  await fill(folder);
  const server = await start();
  try {
    const finance = await new Visitor(server.address).signIn('harbour.finance', 'secret');
    const { rows } = await finance.list<WorkPayroll>('workpayrolls?type=list');
    // An existing payroll lends its business entity and basis, so that the new one differs from it
    // in period.
    const { business_entity, basis } = rows[0]!;
    // Day 0 of a month is the last day of the one before. In March this gives 1 January to 31
    // January, which holds the 20 logged days.
    const period = { start_date: dayBeforeThose(1), end_date: dayBeforeThose(0, 1) };
    const before = performance.now();
    const payroll = await finance.post<WorkPayroll>('workpayrolls', { business_entity, basis, ...period });
    const made = performance.now() - before;
    // A payroll that missed the new employees would be made quickly and give a flattering time.
    if (payroll.payroll_editable_details.length < EMPLOYEES) throw new Error('The payroll lacks employees');
    return { made, ...(await measureGrid(server.address, payroll._id)) };
  } finally {
    // The server is stopped first, as it works in the folder that is removed next.
    await server.stop();
    await rm(folder, { recursive: true, force: true });
  }
}
