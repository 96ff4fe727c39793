import { randomBytes } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { loadAreas, type Provided } from './areas.ts';
import { joinTransactions } from './database/current-transaction.ts';
import type { Database } from './database/database.ts';
import { Housekeeping } from './database/housekeeping.ts';
import { openEmbeddedDatabase } from './database/embedded.ts';
import { lockFolder } from './database/folder-lock.ts';
import { prepareDatabase } from './database/schema.ts';
import { createHttpServer } from './http/http-server.ts';
import { registerLookups } from './lookups/register-lookups.ts';
import { prepareKeys } from './records/record-keys.ts';
import { registerPages } from './pages/register-pages.ts';
import { setDemoPassword, type DemoAccounts } from './seeds/demo-accounts.ts';
import { addFirstAdministrator } from './seeds/first-administrator.ts';
import { runSeeds } from './seeds/run-seeds.ts';
import { Server } from './server.ts';
import { rightsFromRecords } from './session/role-rights-source.ts';
import type { Settings } from './settings.ts';
import { SocketHub } from './sockets/socket-hub.ts';

/** So long connections may stay open when the server closes: longer, but not for ever, while somebody waits for an answer. */
const LAST_REQUESTS_MS = 1500;
const LONGEST_ANSWERS_MS = 6000;

async function lastRequests({ gate }: Server): Promise<void> {
  const end = performance.now() + LONGEST_ANSWERS_MS;
  do await pause(LAST_REQUESTS_MS);
  while (gate.isBusy && performance.now() < end);
}

export interface RunningServer {
  readonly server: Server;
  readonly address: string;
  /** The demo accounts, when their password was set at this start. */
  readonly accounts?: DemoAccounts;
  close(): Promise<void>;
}

async function openDatabase({ dataFolder, databaseUrl }: Settings): Promise<Database> {
  const unlock = lockFolder(dataFolder);
  const opened = databaseUrl
    ? (await import('./database/postgres.ts')).openPostgres(databaseUrl)
    : openEmbeddedDatabase(join(dataFolder, 'database'));
  const database = joinTransactions(await opened);
  return { ...database, close: () => database.close().finally(unlock) };
}

/** Made once and kept with the data, readable by the server's user only. */
async function signingKey(folder: string): Promise<string> {
  const file = join(folder, 'signing-key');
  const known = await readFile(file, 'utf8').catch(() => '');
  if (known) return known;
  const key = randomBytes(32).toString('base64url');
  await writeFile(`${file}.part`, key, { mode: 0o600 });
  await rename(`${file}.part`, file);
  return key;
}

export async function startServer(settings: Settings, more: readonly Provided[] = []): Promise<RunningServer> {
  // Codes in mails, sessions and files of all tenants lie there: for the server's user only.
  await mkdir(join(settings.dataFolder, 'public', 'assets', 'enterprises'), { recursive: true, mode: 0o700 });
  const [database, areas] = await Promise.all([
    openDatabase(settings),
    loadAreas(fileURLToPath(new URL('..', import.meta.url)), more),
  ]);
  await prepareDatabase(database);
  await prepareKeys(
    database,
    areas.all('collection').map((collection) => collection.core),
  );

  const server = new Server(
    settings,
    database,
    areas,
    await signingKey(settings.dataFolder),
    rightsFromRecords(database),
  );
  // The platform's own record comes first: it owns the lookups, which all other seeds and the pages need.
  await runSeeds(server, (order) => order === 0);
  await registerLookups(server);
  await runSeeds(server, (order) => order < 10);
  await registerPages(server);
  await runSeeds(server, (order) => order >= 10);
  await addFirstAdministrator(server);
  const accounts = await setDemoPassword(server);
  await server.publisher.start();
  server.pageChanges.start();

  const http = await createHttpServer(server);
  server.sockets = new SocketHub(http.server, server, areas.all('socket'));
  const address = await http.listen({ port: settings.port, host: settings.host });
  server.startJobs();
  server.mailer.start().catch((error: unknown) => server.log('waiting mails', error));
  if (!settings.databaseUrl) {
    server.housekeeping = new Housekeeping(database);
    server.housekeeping.start().catch((error: unknown) => server.log('housekeeping', error));
  }
  return {
    server,
    address,
    accounts,
    close: async () => {
      // From here on new requests are refused, also on connections that stay open.
      const closed = Promise.all([http.close(), server.sockets.close()]);
      // Some connections are still getting their last answers.
      const tidying = setInterval(() => http.server.closeIdleConnections(), 20);
      await Promise.race([closed, lastRequests(server)]);
      clearInterval(tidying);
      http.server.closeAllConnections();
      await server.close();
    },
  };
}
