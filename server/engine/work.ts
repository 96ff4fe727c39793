import type { Queryable } from './database/database.ts';
import type { Server } from './server.ts';
import type { Caller } from './session/caller.ts';
import type { Records } from './records/records.ts';

export type Step = () => void | Promise<void>;

/** One request, event or job: who asks, when, and the transaction that all its reads and writes belong to. */
export interface Work {
  readonly caller: Caller;
  readonly now: Date;
  readonly tx: Queryable;
  readonly records: Records;
  readonly server: Server;
  /** Runs once the transaction has been stored, before the reply. */
  afterCommit(step: Step): void;
  /** Runs when the request was refused and its transaction undone: for what must be remembered all the same. */
  afterRefusal(step: Step): void;
}
