import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Queryable } from '../database/database.ts';
import type { Work } from '../work.ts';

export interface BatchedInserts {
  /** Flushes before each of its statements, so it reads what has been queued. */
  readonly work: Work;
  queue(core: AnyCore, records: readonly { _id: number }[]): void;
  flush(): Promise<void>;
}

/** Turns any number of inserts into one statement for each collection. */
export function batchedInserts(work: Work): BatchedInserts {
  let queued = new Map<AnyCore, { _id: number }[]>();
  let flushed = Promise.resolve();
  const flush = () => {
    const batch = queued;
    queued = new Map();
    return (flushed = flushed.then(async () => {
      for (const [core, records] of batch) await work.records.insertAll(core, records);
    }));
  };
  const tx: Queryable = { query: (sql, values) => flush().then(() => work.tx.query(sql, values)) };
  return {
    work: { ...work, tx, records: work.records.through(tx) },
    queue: (core, records) => void queued.set(core, (queued.get(core) ?? []).concat(records)),
    flush,
  };
}
