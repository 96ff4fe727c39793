import pg from 'pg';
import { claimDatabase } from './claim-database.ts';
import { Lines } from '../lines.ts';
import { PAGE_COST, SEARCHES, storable, type Database, type Queryable, type SqlValue } from './database.ts';

const MOST_CONNECTIONS = 20;
/** They may all wait for the same lock. The other connections are left to those who only read. */
const MOST_TRANSACTIONS = 14;
const JSON_TYPES = new Set([114, 3802]);

const logLost = (error: Error) => console.error(`${new Date().toISOString()} database connection: ${error.message}`);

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
  const release = await claimDatabase(url);
  const types = {
    getTypeParser: (id: number, format?: 'text' | 'binary') =>
      JSON_TYPES.has(id) ? (text: string) => text : pg.types.getTypeParser(id, format as 'text'),
  };
  // Statements that don't wait for each other's results travel together.
  const pool = new pg.Pool({
    connectionString: url,
    types: types as never,
    max: MOST_CONNECTIONS,
    pipeline: true,
  } as pg.PoolConfig);
  // An error event without a listener ends the process. The pool drops a broken connection and opens another.
  pool.on('error', () => undefined);
  pool.on('connect', (client) => {
    client.on('error', logLost);
    client.query(`set random_page_cost = ${PAGE_COST}`).catch(logLost);
  });
  const transactions = new Lines();
  const transact = async <T>(work: (tx: Queryable) => Promise<T>): Promise<T> => {
    const client = await pool.connect();
    const tx = queryable(client);
    let broken = false;
    try {
      const [, result] = await Promise.all([tx.query('begin'), work(tx)]);
      await tx.query('commit');
      return result;
    } catch (error) {
      await tx.query('rollback').catch(() => (broken = true));
      throw error;
    } finally {
      client.release(broken);
    }
  };
  return {
    ...queryable(pool),
    execute: async (sql) => void (await pool.query(sql)),
    transaction: (work) => transactions.run('', MOST_TRANSACTIONS, () => transact(work)),
    mostTransactions: MOST_TRANSACTIONS,
    close: () => pool.end().finally(release),
  };
}
