/*
 * Compares the same requests in one large enterprise before and after others of its size join the
 * database. Data is added while no server runs, and each round of requests gets a freshly started
 * one. The caller passes in the way to take a median and, if wanted, the address of a PostgreSQL
 * database. Without that, the embedded database in the temporary folder is used.
 */
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { Agent, get, type IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { PersonRef } from '../domain/records/references.ts';
import { openEmbeddedDatabase } from '../server/engine/database/embedded.ts';
import { openPostgres } from '../server/engine/database/postgres.ts';
import { startServerProcess } from '../server/engine/testing/server-process.ts';
import { Visitor } from '../server/engine/testing/visitor.ts';
import { addBoats, BOATS, sortedPage, twoWords } from './many-boats.ts';

export const TENANTS = 6;

type Median = (run: (i: number) => Promise<unknown>) => Promise<number>;

/** Takes lists as they come. To unpack them would keep this young process busy for longer than the server. */
function reader({ address, token }: Visitor) {
  // One kept connection serves request after request, so that connecting anew is not part of the
  // times.
  const options = { agent: new Agent({ keepAlive: true }), headers: { token, 'accept-encoding': 'gzip' } };
  return async (path: string) => {
    const [reply] = (await once(get(new URL(`api/v1/${path}`, address), options), 'response')) as [IncomingMessage];
    if (reply.statusCode !== 200) throw new Error(`${path}: ${reply.statusCode}`);
    // The body is thrown away unread, but its end is awaited so that the whole transfer counts and
    // the connection is free again.
    await once(reply.resume(), 'end');
  };
}

async function measureRequests(address: string, median: Median, firstNumber: number) {
  const admin = await new Visitor(address).signIn('ridge.admin', 'secret');
  const read = reader(admin);
  // Registrations have to be unique, and both rounds write to the same database. They start from
  // BOATS and 2 * BOATS, far enough apart for the few creates of a round.
  let registration = firstNumber;
  return {
    // Some 1,400 are found, which are counted anew each time.
    search: await median((i) => read(`boats?limit=20&skip=2&search=${twoWords(i)}`)),
    page: await median((i) => read(sortedPage(i))),
    record: await median((i) => read(`boats/${1_000_000 + i * 997}`)),
    create: await median(() => admin.post('boats', { name: 'New', registration: String(++registration) })),
  };
}

/** What requests in one large enterprise take, first alone and then among others of the same size. */
export async function measureTenants(median: Median, databaseUrl = '') {
  const folder = await mkdtemp(join(tmpdir(), 'bench-tenants-'));
  const start = (more = {}) =>
    startServerProcess(folder, { BOATS_UNPUBLISHED: 'yes', DATABASE_URL: databaseUrl, ...more }, []);
  const fill = async (owners: readonly number[], author: PersonRef) => {
    // This must open the same database that the servers use, or they would be measured without the
    // added records.
    const database = await (databaseUrl ? openPostgres(databaseUrl) : openEmbeddedDatabase(join(folder, 'database')));
    for (const owner of owners) {
      console.log(`Adding ${BOATS} records to enterprise ${owner}…`);
      await addBoats(database, owner, author);
    }
    await database.execute('vacuum analyze records, search_texts');
    await database.close();
  };
  const measure = async (firstNumber: number) => {
    const server = await start();
    return measureRequests(server.address, median, firstNumber).finally(() => server.stop());
  };
  try {
    const first = await start();
    const admin = await new Visitor(first.address).signIn('ridge.admin', 'secret');
    // The reply to a create shows how the server refers to a person, which the added records then
    // use as their author.
    const author = (await admin.post('boats', { name: 'First' })).created_by!;
    await first.stop();
    // A first start goes on to publish files for a while, which would be measured too.
    await (await start({ PUBLISH_AND_END: 'on' })).ended();
    await fill([1], author);
    const alone = await measure(BOATS);
    // Enterprise 1 is filled already, so these are 2 to 6.
    await fill(
      Array.from({ length: TENANTS - 1 }, (_, i) => i + 2),
      author,
    );
    return { alone, among: await measure(2 * BOATS) };
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}
