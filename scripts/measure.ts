import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { loadavg, tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { Records } from '../server/engine/records/records.ts';
import { boat, type Boat } from '../server/engine/testing/boat.ts';
import { startServerProcess } from '../server/engine/testing/server-process.ts';
import { Visitor } from '../server/engine/testing/visitor.ts';
import { firstScripts } from './build-client.ts';
import { measurePages } from './measure-pages.ts';
import { prepare } from './prepare.ts';

const RECORDS = 100_000;
const AT_ONCE = 5_000;
const TRIES = 60;

const client = process.env['CLIENT_DIR'] ?? join(dirname(dirname(fileURLToPath(import.meta.url))), 'dist', 'app', 'browser');
const table: { what: string; measured: string; budget: string; kept: string }[] = [];
const report = (what: string, value: number, unit: string, budget?: number) =>
  table.push({
    what,
    measured: `${value.toFixed(value < 10 ? 1 : 0)} ${unit}`,
    budget: budget === undefined ? '' : `${budget} ${unit}`,
    kept: budget === undefined ? '' : value <= budget ? 'yes' : 'NO',
  });

async function milliseconds(run: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await run();
  return performance.now() - start;
}
async function median(run: (i: number) => Promise<unknown>): Promise<number> {
  for (let i = 0; i < 5; i++) await run(i);
  const times: number[] = [];
  for (let i = 0; i < TRIES; i++) times.push(await milliseconds(() => run(i)));
  return times.sort((a, b) => a - b)[TRIES / 2]!;
}

const WORDS = ['amber', 'breeze', 'coral', 'drift', 'ember', 'fjord', 'gale', 'harbour', 'island', 'jetty', 'kelp', 'lagoon'];
const word = (i: number) => WORDS[Math.abs(Math.trunc(Math.sin(i + 1) * 1e6)) % WORDS.length]!;
const STATUSES = ['ACTIVE', 'ACTIVE', 'ACTIVE', 'INACTIVE', 'RETIRED'];

const someBoat = (i: number): Partial<Boat> & { _id: number } => ({
  _id: 1_000_000 + i,
  enterprise: { enterprise_id: 1, enterprise_name: 'Ridge School', short_name: 'Ridge' },
  name: `${word(i)} ${word(i * 7)} ${i}`,
  registration: String(i),
  places: i % 50,
  length_m: 5 + (i % 30),
  is_afloat: i % 3 === 0,
  status: { lookup_id: 1, lookup_name: STATUSES[i % STATUSES.length]! },
  berth: { pier: word(i * 3), number: String(i % 400) },
  crew: [{ name: `${word(i * 5)} ${word(i * 11)}`, role: 'mate' }],
  notes: `${word(i)} `.repeat(60),
  trips: 0,
});

async function fill(folder: string): Promise<void> {
  const database = await openEmbeddedDatabase(join(folder, 'database'));
  for (let next = 0; next < RECORDS; next += AT_ONCE)
    await database.transaction((tx) =>
      new Records(tx, new Date(), undefined, () => undefined).insertAll(boat, Array.from({ length: AT_ONCE }, (_, i) => someBoat(next + i))),
    );
  await database.close();
}

async function measureRequests(address: string): Promise<void> {
  const visitor = new Visitor(address);
  const admin = await visitor.signIn('ridge.admin', 'secret');
  const pages = (i: number) => `boats?limit=20&sort=name$1&condition=INACTIVE&skip=${i}`;
  const search = (i: number) => `boats?limit=20&skip=2&search=${word(i)} ${word(i * 7).slice(0, 3)}`;
  report('A filtered, sorted page of 20', await median((i) => admin.list(pages(2 + (i % 5)))), 'ms', 20);
  report('The same with its tile counts', await median(() => admin.list(pages(1))), 'ms', 80);
  report('A text search', await median((i) => admin.list(search(i))), 'ms', 150);
  report('One record', await median((i) => admin.get(`boats/${1_000_000 + i * 997}`)), 'ms', 3);

  let searching = true;
  const others = (async () => {
    for (let i = 0; searching; i++) await admin.list(search(i));
  })();
  report('A published file, while others search', await median(() => visitor.ask('GET', '/assets/enterprises/1/languages.json')), 'ms');
  report('One record, while others search', await median((i) => admin.get(`boats/${1_000_000 + i * 997}`)), 'ms');
  searching = false;
  await others;
}

async function firstLoad(): Promise<number> {
  const scripts = firstScripts(client);
  const sizes = await Promise.all(scripts.map(async (script) => (await readFile(join(client, `${script}.gz`))).length));
  return sizes.reduce((sum, size) => sum + size, 0) / 1000;
}

if (!process.env['CLIENT_DIR']) await prepare();
const folder = await mkdtemp(join(tmpdir(), 'bench-'));
try {
  let server!: Awaited<ReturnType<typeof startServerProcess>>;
  report('First start to ready', (await milliseconds(async () => (server = await startServerProcess(folder, {}, [])))) / 1000, 's', 5);
  await server.stop();
  console.log(`Adding ${RECORDS} records…`);
  await fill(folder);
  report(`Start to ready with ${RECORDS} records`, (await milliseconds(async () => (server = await startServerProcess(folder, {}, [])))) / 1000, 's', 5);
  await measureRequests(server.address);
  const pages = await measurePages(server.address);
  report('From the reply to 50 painted rows', pages.list, 'ms', 100);
  report('Work for a key press in a large form', pages.key, 'ms');
  await server.stop();
  report('Compressed script of the first load', await firstLoad(), 'kB', 250);
  console.table(table);
  console.log(`Other work on this machine slows all this: its load was ${loadavg()[0]!.toFixed(1)}.`);
} finally {
  await rm(folder, { recursive: true, force: true });
}
process.exit(0);
