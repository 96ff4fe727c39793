import { setTimeout as pause } from 'node:timers/promises';
import pg from 'pg';
import { StartRefused } from '../start-refused.ts';

/** In the key space of two numbers, apart from the locks that requests take. */
const SERVER_LOCK = '1, 1';
const LOCK_NOT_AVAILABLE = '55P03';
const RETRY_MS = 500;

/** Waits a little: the lock of a server that has just ended may not be free yet. */
async function lock(url: string): Promise<pg.Client> {
  const client = new pg.Client({ connectionString: url, keepAlive: true, connectionTimeoutMillis: 30_000 });
  // The "end" event follows, which is the one acted on.
  client.on('error', () => undefined);
  try {
    await client.connect();
    // Keep-alives free the lock of a machine that has vanished.
    await client.query(`set tcp_keepalives_idle = 20; set tcp_keepalives_interval = 5; set lock_timeout = '3s'`);
    await client.query(`select pg_advisory_lock(${SERVER_LOCK})`);
    return client;
  } catch (error) {
    await client.end().catch(() => undefined);
    throw error;
  }
}

const isTaken = (error: unknown) => (error as { code?: string }).code === LOCK_NOT_AVAILABLE;
const TAKEN = 'Another server uses the database in DATABASE_URL. Files, sockets and caches belong to one server.';

interface Claim {
  /** How often the lock was lost. A database that restarts always loses it. */
  losses(): number;
  release(): Promise<void>;
}

/** Holds a lock for as long as this server runs, and takes it again after a lost connection. */
export async function claimDatabase(url: string): Promise<Claim> {
  let losses = 0;
  let released = false;
  let client = await lock(url).catch((error: Error & { code?: string }) => {
    const unreachable = `The database in DATABASE_URL can't be reached: ${error.message || error.code}`;
    throw new StartRefused(isTaken(error) ? TAKEN : unreachable);
  });
  const claimAgain = async () => {
    losses++;
    for (;;) {
      if (released) return;
      try {
        client = await lock(url);
        return void (released ? client.end() : client.once('end', claimAgain));
      } catch (error) {
        if (isTaken(error)) {
          console.error(TAKEN);
          process.exit(1);
        }
        await pause(RETRY_MS);
      }
    }
  };
  client.once('end', claimAgain);
  return {
    losses: () => losses,
    release: async () => {
      released = true;
      await client.end();
    },
  };
}
