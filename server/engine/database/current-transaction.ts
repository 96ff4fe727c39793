import { AsyncLocalStorage } from 'node:async_hooks';
import type { Database, Queryable } from './database.ts';

const current = new AsyncLocalStorage<Queryable>();

export const isInTransaction = () => current.getStore() !== undefined;

/** Queries sent to the database during a transaction join that transaction, instead of deadlocking on it. */
export function joinTransactions(database: Database): Database {
  return {
    query: (sql, values) => (current.getStore() ?? database).query(sql, values),
    execute: (sql) => database.execute(sql),
    transaction: (work, unsure) => {
      if (current.getStore()) throw new Error('Already inside a transaction');
      return database.transaction((tx) => current.run(tx, () => work(tx)), unsure);
    },
    mostTransactions: database.mostTransactions,
    close: () => database.close(),
  };
}
