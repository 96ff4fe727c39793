import { setTimeout as pause } from 'node:timers/promises';
import pg from 'pg';
import { claimDatabase } from './claim-database.ts';
import { diskFull } from './disk-space.ts';
import { Refusal } from '../http/refusal.ts';
import {
  PAGE_COST,
  SEARCHES,
  storable,
  UnsureCommit,
  type Database,
  type Queryable,
  type SqlValue,
} from './database.ts';

/** Transactions may all wait for the same lock: whoever only reads has connections of their own. */
const MOST_CONNECTIONS = { transactions: 14, reads: 6 };
/** How long somebody waits to learn whether their change is stored. */
const UNSURE_MS = 5000;
const ASK_AGAIN_MS = 100;
/** The answer to the number of a transaction of which the database has kept nothing. */
const INVALID_PARAMETER = '22023';
/** The database server's own disk, which may be another one. */
const DISK_FULL = '53100';
const JSON_TYPES = new Set([114, 3802]);

const logLost = (error: Error) => console.error(`${new Date().toISOString()} database connection: ${error.message}`);

const UNREACHABLE = "The database can't be reached: try again in a moment";
const UNREACHABLE_TEXT = 'REFUSALS.NO_DATABASE';

/** Who sends again on such a refusal, such as the app's outbox, finds the database back. */
const unreachable = (cause: unknown) => new Refusal(503, UNREACHABLE, { text: UNREACHABLE_TEXT }, { cause });

/** The database has answered, and isn't about to end. */
const isAnswer = (error: Error) => error instanceof pg.DatabaseError && !error.code?.startsWith('57P');

const MOST_PREPARED = 300;
const prepared = new Map<string, string>();

/** A statement with a name is parsed and planned once by each connection. */
function nameOf(sql: string): string | undefined {
  const known = prepared.get(sql);
  if (known || prepared.size >= MOST_PREPARED || SEARCHES.test(sql)) return known;
  prepared.set(sql, `s${prepared.size}`);
  return prepared.get(sql);
}

const queryable = (client: pg.Pool | pg.PoolClient): Queryable => ({
  query: async <Row extends object>(sql: string, values: readonly SqlValue[] = []) =>
    (await client.query({ text: sql, name: nameOf(sql), values: storable(values) })).rows as Row[],
});

/** A PostgreSQL server, with a connection of its own for each transaction. */
export async function openPostgres(url: string): Promise<Database> {
  const claim = await claimDatabase(url);
  const types = {
    getTypeParser: (id: number, format?: 'text' | 'binary') =>
      JSON_TYPES.has(id) ? (text: string) => text : pg.types.getTypeParser(id, format as 'text'),
  };
  const openPool = (max: number) => {
    // Statements that don't wait for each other's results travel together.
    const config = { connectionString: url, types: types as never, max, pipeline: true } as pg.PoolConfig;
    const pool = new pg.Pool(config);
    // An error event without a listener ends the process. The pool drops a broken connection and opens another.
    pool.on('error', () => undefined);
    pool.on('connect', (client) => {
      client.on('error', logLost);
      client.query(`set random_page_cost = ${PAGE_COST}`).catch(logLost);
    });
    return pool;
  };
  const transactions = openPool(MOST_CONNECTIONS.transactions);
  const reads = openPool(MOST_CONNECTIONS.reads);
  let isClosing = false;

  /** A connection can end after the commit and before the database has said so. */
  const isStored = async (id: string): Promise<boolean> => {
    const losses = claim.losses();
    while (!isClosing) {
      const ask = reads.query<{ status: string | null }>('select pg_xact_status($1::xid8) as status', [id]);
      const status = await ask.then(
        ({ rows }) => rows[0]!.status,
        ({ code }: { code?: string }) => (code === INVALID_PARAMETER ? 'aborted' : 'unknown'),
      );
      if (status === 'aborted') return false;
      // After a crash the number may be another transaction's.
      if (status === 'committed' && claim.losses() === losses) return true;
      if (status === 'committed' || status === null) break;
      await pause(ASK_AGAIN_MS);
    }
    throw new UnsureCommit('The database was lost during a commit');
  };

  const transact = async <T>(work: (tx: Queryable) => Promise<T>, unsure?: () => void): Promise<T> => {
    const client = await transactions.connect().catch((cause: Error) => {
      logLost(cause);
      throw unreachable(cause);
    });
    const tx = queryable(client);
    let broken = false;
    try {
      const [, [number], result] = await Promise.all([
        tx.query('begin'),
        tx.query<{ id: string }>('select pg_current_xact_id()::text as id'),
        work(tx),
      ]);
      await tx.query('commit').catch(async (error: unknown) => {
        broken = true;
        const timer = setTimeout(() => unsure?.(), UNSURE_MS);
        if (!(await isStored(number!.id).finally(() => clearTimeout(timer)))) throw error;
      });
      return result;
    } catch (error) {
      const isLost = await tx.query('rollback').then(
        () => false,
        () => true,
      );
      broken ||= isLost;
      const { code, message } = error as Error & { code?: string };
      if (code === DISK_FULL) throw diskFull(message);
      throw isLost && !(error instanceof Refusal || error instanceof UnsureCommit) ? unreachable(error) : error;
    } finally {
      client.release(broken);
    }
  };
  const plain = queryable(reads);
  return {
    query: (sql, values) =>
      plain.query<never>(sql, values).catch((cause: Error) => {
        if (isAnswer(cause)) throw cause;
        logLost(cause);
        // No refusal: some callers go on without what they are refused.
        throw Object.assign(new Error(UNREACHABLE, { cause }), { statusCode: 503, text: UNREACHABLE_TEXT });
      }),
    execute: async (sql) => void (await reads.query(sql)),
    transaction: transact,
    mostTransactions: MOST_CONNECTIONS.transactions,
    close: () => {
      isClosing = true;
      return Promise.all([transactions.end(), reads.end()]).then(claim.release, claim.release);
    },
  };
}
