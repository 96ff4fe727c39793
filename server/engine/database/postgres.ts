import pg from 'pg';
import { storable, type Database, type Queryable, type SqlValue } from './database.ts';

const JSON_TYPES = new Set([114, 3802]);

/** A PostgreSQL server, with a connection of its own for each transaction. */
export async function openPostgres(url: string): Promise<Database> {
  const types = {
    getTypeParser: (id: number, format?: 'text' | 'binary') =>
      JSON_TYPES.has(id) ? (text: string) => text : pg.types.getTypeParser(id, format as 'text'),
  };
  const pool = new pg.Pool({ connectionString: url, types: types as never, max: 10 });
  // A connection that breaks while nobody uses it is replaced by the next query.
  pool.on('error', (error) => console.error(`${new Date().toISOString()} database connection: ${error.message}`));
  const queryable = (client: pg.Pool | pg.PoolClient): Queryable => ({
    query: async <Row extends object>(sql: string, values: readonly SqlValue[] = []) =>
      (await client.query(sql, storable(values))).rows as Row[],
  });
  await pool.query('select 1');
  return {
    ...queryable(pool),
    execute: async (sql) => void (await pool.query(sql)),
    transaction: async (work) => {
      const client = await pool.connect();
      try {
        await client.query('begin');
        const result = await work(queryable(client));
        await client.query('commit');
        return result;
      } catch (error) {
        // When the connection itself is gone, there is nothing to undo.
        await client.query('rollback').catch(() => undefined);
        throw error;
      } finally {
        client.release();
      }
    },
    close: () => pool.end(),
  };
}
