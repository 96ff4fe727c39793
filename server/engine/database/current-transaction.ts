import { AsyncLocalStorage } from 'node:async_hooks';
import { currentSender } from '../current-sender.ts';
import { Lines } from '../lines.ts';
import { fairShare } from '../threads/fair-share.ts';
import type { Database, Queryable, SqlValue } from './database.ts';

const current = new AsyncLocalStorage<Queryable>();

export const isInTransaction = () => current.getStore() !== undefined;

/** Queries sent to the database during a transaction join that transaction, instead of deadlocking on it. */
export function joinTransactions(database: Database): Database {
  const lines = new Lines();
  /** A page sends many statements at once. Others' come in between, and the next one when it is this one's turn again. */
  const read = <Row extends object>(sql: string, values?: readonly SqlValue[]) => {
    const sender = currentSender();
    const ask = () => database.query<Row>(sql, values);
    return sender ? lines.run(sender, database.mostReads, () => ask().finally(fairShare)) : ask();
  };
  return {
    query: (sql, values) => current.getStore()?.query(sql, values) ?? read(sql, values),
    execute: (sql) => database.execute(sql),
    transaction: (work, unsure) => {
      if (current.getStore()) throw new Error('Already inside a transaction');
      return database.transaction((tx) => current.run(tx, () => work(tx)), unsure);
    },
    mostTransactions: database.mostTransactions,
    mostReads: database.mostReads,
    close: () => database.close(),
  };
}
