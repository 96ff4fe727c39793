/*
 * Runs the benchmark scenes from the command line, one after another, and prints a table of
 * measured times and sizes beside their budgets. A scene calls its measuring functions and hands
 * each figure to a common reporter, which fills the shared table and prints the figure at once.
 * The median function here is also passed to scenes that live elsewhere, so that they warm up and
 * count alike. Scenes that start servers use temporary data, while the one on script sizes reads
 * the built client.
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { loadavg, tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { ChatMessage } from '../domain/messaging/chat/chat-message.ts';
import type { PersonRef } from '../domain/records/references.ts';
import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { startServerProcess } from '../server/engine/testing/server-process.ts';
import { Visitor } from '../server/engine/testing/visitor.ts';
import { firstScripts, largestArea } from './build-client.ts';
import { addBoats, BOATS as RECORDS, sortedPage, twoWords } from './many-boats.ts';
import { FANS, measureBoards } from './measure-boards.ts';
import { fillRoom, measureDelivery, MESSAGES, roomOpener, startRoom } from './measure-chat.ts';
import { measureCrowd } from './measure-crowd.ts';
import { measureFeed } from './measure-feed.ts';
import { MARKERS, measureFloorChange } from './measure-map.ts';
import { measurePages } from './measure-pages.ts';
import { EMPLOYEES, measurePayroll } from './measure-payroll.ts';
import { measureTenants, TENANTS } from './measure-tenants.ts';
import { gridRouter, NODES } from './measure-route.ts';
import { LEDGER_LINES, measureReports } from './measure-reports.ts';
import { prepare } from './prepare.ts';
import { startPostgres } from './throwaway-postgres.ts';

/**
 * Has to be even, as half of it serves as an index: the median is the 21st of 40 sorted times.
 */
const TRIES = 40;
const NO_POSTGRES = 'PostgreSQL is not installed, so nothing is measured on it.';
const ENV = { BOATS_UNPUBLISHED: 'yes', DATABASE_URL: '' };

/**
 * Without CLIENT_DIR, the build is looked for in dist/app/browser next to the folder of the
 * scripts.
 */
const client =
  process.env['CLIENT_DIR'] ?? join(dirname(dirname(fileURLToPath(import.meta.url))), 'dist', 'app', 'browser');
const table: { what: string; measured: string; budget: string; kept: string }[] = [];
function report(what: string, value: number, unit: string, budget?: number): void {
  // Small values keep one decimal, so 3.24 becomes "3.2 ms" and 12.6 becomes "13 ms". Counts have
  // no unit and stay whole.
  const measured = `${value.toFixed(value < 10 && unit ? 1 : 0)} ${unit}`;
  // The unrounded value is compared: 20.4 ms against a budget of 20 shows as "20 ms" and yet as
  // not kept. Figures without a budget leave both columns empty.
  table.push({
    what,
    measured,
    budget: budget === undefined ? '' : `${budget} ${unit}`,
    kept: budget === undefined ? '' : value <= budget ? 'yes' : 'NO',
  });
  // All scenes take a quarter of an hour, and one that fails ends the others.
  console.log(`${what}: ${measured}`);
}

async function milliseconds(run: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await run();
  return performance.now() - start;
}
async function median(run: (i: number) => Promise<unknown>): Promise<number> {
  // Five runs go uncounted, so that first-time work such as filling caches does not weigh in. The
  // counted runs start at 0 again and thus repeat these five arguments.
  for (let i = 0; i < 5; i++) await run(i);
  const times: number[] = [];
  for (let i = 0; i < TRIES; i++) times.push(await milliseconds(() => run(i)));
  return times.sort((a, b) => a - b)[TRIES / 2]!;
}

/**
 * Writes to the database folder directly, so no server may be running on it. The author and the
 * message come from a server that ran before.
 */
async function fill(folder: string, author: PersonRef, message: ChatMessage): Promise<void> {
  const database = await openEmbeddedDatabase(join(folder, 'database'));
  await addBoats(database, 1, author);
  await fillRoom(database, message);
  // A running server does this whenever a fifth of the records have changed.
  await database.execute('vacuum analyze records, search_texts');
  await database.close();
}

/**
 * The keys become the lines of the table, and the values are added to the query of a boats list.
 * They share one budget.
 */
const LISTS = {
  'A page of the enabled ones': 'filtertype=ENABLED',
  'A page of the disabled ones': 'filtertype=DISABLED',
  'A page of my own': 'filtertype=MINE',
  'A page of the last 30 days': 'filtertype=LAST_30',
  'A page of the last 30 days, by name': 'filtertype=LAST_30&sort=name$1',
  'A page sorted by an indexed number': 'sort=places$-1',
};

async function measureRequests(address: string): Promise<void> {
  const visitor = new Visitor(address);
  const admin = await visitor.signIn('ridge.admin', 'secret');
  // Page 1 is the one that brings the tile counts, so other pages are asked for unless the counts
  // are to be measured.
  const search = (i: number, page = 2) => `boats?limit=20&skip=${page}&search=${twoWords(i)}`;
  report('A filtered, sorted page of 20', await median((i) => admin.list(sortedPage(i))), 'ms', 20);
  // The number at the end of the path is replaced by 1, which turns the same query into one for
  // the first page. This relies on sortedPage putting the page number last.
  report(
    'The same with its tile counts',
    await median((i) => admin.list(sortedPage(i).replace(/\d+$/, '1'))),
    'ms',
    80,
  );
  report('A text search', await median((i) => admin.list(search(i))), 'ms', 50);
  report('The same on page 1, with its tile counts', await median((i) => admin.list(search(i, 1))), 'ms', 80);
  // The page number moves on with i, from 2 to 41, so that the counted runs ask for different
  // pages.
  for (const [what, query] of Object.entries(LISTS))
    report(what, await median((i) => admin.list(`boats?limit=20&skip=${2 + i}&${query}`)), 'ms', 20);
  // Shared by the two measurements that create boats, so that the second goes on from where the
  // first ended and no number is used twice.
  let registration = RECORDS;
  const create = () => admin.post('boats', { name: 'New', registration: String(++registration) });
  report('A create with a unique value', await median(create), 'ms', 15);
  const recount = () => create().then(() => admin.list('boats?limit=20&filtertype=ENABLED'));
  // The budget is the sum of those for a create and for a first page with counts, as both happen
  // here.
  report('A create, then page 1 with all counts anew', await median(recount), 'ms', 15 + 80);
  report('One record', await median((i) => admin.get(`boats/${1_000_000 + i * 997}`)), 'ms', 3);

  // From here on a second chain of requests keeps the server busy, one search at a time. The loop
  // looks at the flag between searches.
  let searching = true;
  const others = (async () => {
    for (let i = 0; searching; i++) await admin.list(search(i));
  })();
  report(
    'A published file, while others search',
    await median(() => visitor.ask('GET', '/assets/enterprises/1/languages.json')),
    'ms',
  );
  report('One record, while others search', await median((i) => admin.get(`boats/${1_000_000 + i * 997}`)), 'ms');
  searching = false;
  // The last search is still under way when the flag is cleared. Waiting for it keeps it out of
  // the next measurement, and a failed search is raised here.
  await others;
}

async function firstLoad(): Promise<number> {
  const scripts = firstScripts(client);
  // The compressed files beside the scripts are measured, so the build must have written them. A
  // kB is 1000 bytes here.
  const sizes = await Promise.all(scripts.map(async (script) => (await readFile(join(client, `${script}.gz`))).length));
  return sizes.reduce((sum, size) => sum + size, 0) / 1000;
}

async function measureRecords(): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'bench-'));
  try {
    // Assigned inside the timed callbacks, because the start itself is what is measured and the
    // server is needed afterwards.
    let server!: Awaited<ReturnType<typeof startServerProcess>>;
    report(
      'First start to ready',
      (await milliseconds(async () => (server = await startServerProcess(folder, ENV, [])))) / 1000,
      's',
      10,
    );
    const admin = await new Visitor(server.address).signIn('ridge.admin', 'secret');
    // One boat and one room are made through the API to get an author and a message as the server
    // writes them. They serve as models for the mass of data.
    const author = (await admin.post('boats', { name: 'First' })).created_by!;
    const message = await startRoom(server.address);
    // The embedded database is opened by this process next, so the server has to let go of it
    // first.
    await server.stop();
    console.log(`Adding ${RECORDS} records and ${MESSAGES} messages…`);
    await fill(folder, author, message);
    report(
      `Start to ready with ${RECORDS} records`,
      (await milliseconds(async () => (server = await startServerProcess(folder, ENV, [])))) / 1000,
      's',
      3,
    );
    await measureRequests(server.address);
    // The opener is prepared before the median starts, so that its preparation is not timed.
    report(`Opening a room of ${MESSAGES} messages`, await median(await roomOpener(server.address, message)), 'ms', 30);
    report("From send to the other's screen, in that room", await measureDelivery(server.address, message), 'ms', 100);
    const pages = await measurePages(server.address);
    report('From the reply to 50 painted rows', pages.list, 'ms', 100);
    report('Work for a key press in a large form', pages.key, 'ms');
    report(`A change of floor with ${MARKERS} markers`, await measureFloorChange(server.address), 'ms', 200);
    await server.stop();
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

async function reportCrowd(
  people: number,
  where: string,
  databaseUrl: string | undefined,
  usual: number,
  slow: number,
) {
  // A single measurement yields all the figures below, so they describe the same crowd. Errors and
  // lost messages have a budget of 0, which one of them is enough to break.
  const crowd = await measureCrowd(people, databaseUrl);
  const who = `${people} people at once ${where}`;
  report(`${who}: half of all requests take up to`, crowd.median, 'ms', usual);
  report('  99 of 100 take up to', crowd.slow, 'ms', slow);
  report("  the server's CPU for each request", crowd.cpu, 'ms');
  report('  errors, and requests of more than 30 s', crowd.failed, '', 0);
  report('  opening the app, 99 of 100', crowd.slowArrival, 'ms', 1000);
  report('  stopping meanwhile', crowd.stop / 1000, 's', 3);
  report('  comments and messages lost or doubled', crowd.lost, '', 0);
}

/** Each can be measured alone: `npm run bench -- crowd`. */
const SCENES: Readonly<Record<string, () => Promise<void>>> = {
  records: measureRecords,
  async crowd() {
    await reportCrowd(200, 'on the embedded database', undefined, 30, 500);
    const postgres = await startPostgres();
    // Without PostgreSQL the scene ends here without failing, and the figures for the embedded
    // database stay in the table.
    if (!postgres) return console.log(NO_POSTGRES);
    await reportCrowd(600, 'on PostgreSQL', await postgres.newDatabase(), 15, 200);
    await postgres.stop();
  },
  async tenants() {
    // The search has the same budget alone and among others, since the size of other enterprises
    // should not slow it down.
    const on = async (where: string, databaseUrl: string | undefined, search: number) => {
      const { alone, among } = await measureTenants(median, databaseUrl);
      report(`A search page with its count ${where}, in the one large enterprise`, alone.search, 'ms', search);
      report(`  with ${TENANTS - 1} more of that size`, among.search, 'ms', search);
      report('  a filtered, sorted page there', among.page, 'ms', 5);
      report('  one record', among.record, 'ms', 3);
      report('  a create with a unique value', among.create, 'ms', 15);
    };
    await on('on the embedded database', undefined, 15);
    const postgres = await startPostgres();
    if (!postgres) return console.log(NO_POSTGRES);
    await on('on PostgreSQL', await postgres.newDatabase(), 12);
    await postgres.stop();
  },
  async routes() {
    // The network is built once, before the median begins, so that just the routing is timed.
    report(`A route over a network of ${NODES} nodes`, await median(gridRouter()), 'ms', 50);
  },
  async feed() {
    const feed = await measureFeed(median);
    report('The first page of 100,000 posts, for a member of 20 groups', feed.page, 'ms', 50);
    report('From a post to 200 open sockets', feed.delivery, 'ms', 200);
  },
  async boards() {
    const boards = await measureBoards();
    report(`The board of an event on which ${FANS} fans cheer is behind by`, boards.behind / 1000, 's', 10);
    report("Another person's request meanwhile, at most", boards.longestWait, 'ms');
  },
  async payroll() {
    const payroll = await measurePayroll();
    report(`Making a payroll of ${EMPLOYEES} employees`, payroll.made / 1000, 's', 5);
    report('Loading the app on its edit page', payroll.opened / 1000, 's');
    report('Work for a key press in its grid', payroll.key, 'ms', 50);
  },
  async reports() {
    const reports = await measureReports();
    report(`A finance report over ${LEDGER_LINES} ledger lines`, reports.statement, 'ms', 1000);
    report(`Writing a report of ${LEDGER_LINES} rows`, reports.written / 1000, 's');
    report("Another person's request meanwhile", reports.usualWait, 'ms', 100);
    report('The longest of those', reports.longestWait, 'ms', 500);
  },
  async scripts() {
    report('Compressed script of the first load', await firstLoad(), 'kB', 250);
    const { area, size } = largestArea(client);
    report(`The same of the largest area, ${area}`, size / 1000, 'kB', 200);
  },
};

/**
 * The first two arguments are the Node.js program and this script.
 */
const asked = process.argv.slice(2);
// Object.hasOwn refuses names such as toString, which every object inherits and which would
// otherwise pass for a scene. One unknown name stops the run before any work is done.
if (asked.some((name) => !Object.hasOwn(SCENES, name))) {
  console.error(`Can be measured alone: ${Object.keys(SCENES).join(', ')}`);
  process.exit(1);
}
// A given CLIENT_DIR is taken as it is. Otherwise the preparation has to finish before the first
// scene starts.
if (!process.env['CLIENT_DIR']) await prepare();
// Each scene is awaited, as two at once would slow each other. Without names, all of them run.
for (const [name, measure] of Object.entries(SCENES)) if (!asked.length || asked.includes(name)) await measure();
console.table(table);
console.log(`Other work on this machine slows all this: its load was ${loadavg()[0]!.toFixed(1)}.`);
// Ends the process even if something still holds it open. A budget that was not kept shows in the
// table but does not change the exit code.
process.exit(0);
