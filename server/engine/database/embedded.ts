import { dirname } from 'node:path';
import { Worker } from 'node:worker_threads';
import { needSpaceForChanges } from './disk-space.ts';
import { storable, type Database, type Queryable, type SqlValue } from './database.ts';
import type { DatabaseReply, DatabaseRequest } from './embedded-worker.ts';
import { startFromEmptyDatabase } from './empty-database.ts';
import { OneChange } from './one-change.ts';

/**
 * The embedded database runs in a worker thread, so that queries don't block requests and sockets. It has one
 * connection, so transactions are serialised.
 */
export async function openEmbeddedDatabase(folder: string): Promise<Database> {
  const disk = dirname(folder);
  needSpaceForChanges(disk);
  await startFromEmptyDatabase(folder);
  const worker = new Worker(new URL('./embedded-worker.ts', import.meta.url), { workerData: { folder } });
  const waiting = new Map<number, { resolve(rows: object[]): void; reject(error: Error): void }>();
  let lastId = 0;
  let ended: Error | undefined;
  let inUse = false;
  const changes = new OneChange();

  worker.on('message', ({ id, rows, error }: DatabaseReply) => {
    const request = waiting.get(id);
    waiting.delete(id);
    if (error) request?.reject(Object.assign(new Error(error.message), { code: error.code }));
    else request?.resolve(rows!);
  });
  const end = (error: Error) => {
    ended ??= error;
    for (const request of waiting.values()) request.reject(error);
    waiting.clear();
  };
  worker.on('error', (error) => end(error as Error));
  worker.on('exit', () => {
    end(new Error('The database has ended'));
    // The database is gone: exit, so that the supervisor restarts the server.
    if (inUse) throw ended;
  });

  const answer = (id: number) =>
    new Promise<object[]>((resolve, reject) => (ended ? reject(ended) : void waiting.set(id, { resolve, reject })));
  const send = (request: Omit<DatabaseRequest, 'id'>) => {
    const id = ++lastId;
    const reply = answer(id);
    worker.postMessage({ id, ...request });
    return reply;
  };
  const query = <Row extends object>(sql: string, values: readonly SqlValue[] = []) =>
    send({ sql, values: storable(values) }) as Promise<Row[]>;
  const connection: Queryable = { query: (sql, values) => query(sql, values) };

  await answer(0);
  inUse = true;
  return {
    // The worker takes statements in the order in which they are sent.
    query: (sql, values) => changes.read(() => query(sql, values)),
    execute: (sql) => changes.change(async () => void (await send({ sql, script: true }))),
    transaction: (work) =>
      changes.change(async () => {
        needSpaceForChanges(disk);
        try {
          const [, result] = await Promise.all([send({ sql: 'begin' }), work(connection)]);
          await send({ sql: 'commit' });
          return result;
        } catch (error) {
          await send({ sql: 'rollback' }).catch(() => undefined);
          throw error;
        }
      }),
    mostTransactions: 1,
    close: () =>
      changes.change(async () => {
        inUse = false;
        await send({ close: true });
        await worker.terminate();
      }),
  };
}
