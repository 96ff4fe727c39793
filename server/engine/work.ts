import type { Queryable } from './database/database.ts';
import type { Server } from './server.ts';
import type { Caller } from './session/caller.ts';
import type { Records } from './records/records.ts';

export type Step = () => void | Promise<void>;

/** The context of one request, event or job: the caller, the time and the transaction. */
export interface Work {
  readonly caller: Caller;
  readonly now: Date;
  readonly tx: Queryable;
  readonly records: Records;
  readonly server: Server;
  /** Runs after the commit, before the reply. */
  afterCommit(step: Step): void;
  /** Runs after a rollback, for what must be stored even when the request is refused. */
  afterRefusal(step: Step): void;
}
