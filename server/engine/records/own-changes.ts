import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Queryable } from '../database/database.ts';

const keyOf = ({ path }: AnyCore, id: number) => `${path}/${id}`;

/** What a transaction has locked or written. Nobody else can change that until it ends, so it isn't read again. */
export class OwnChanges {
  readonly #records = new Map<string, string>();
  readonly #collections = new Set<string>();
  #keeps = true;

  /** The transaction as its work should use it: what is undone on the way is no longer known. */
  watch(tx: Queryable): Queryable {
    return {
      query: (sql, values) => {
        if (sql.startsWith('rollback to')) this.#records.clear();
        return tx.query(sql, values);
      },
    };
  }

  /** The record as JSON, if it is known to be current. */
  get(core: AnyCore, id: number): string | undefined {
    return this.#records.get(keyOf(core, id));
  }

  hold(core: AnyCore, id: number, data: string): void {
    if (this.#keeps) this.#records.set(keyOf(core, id), data);
  }

  /** For writes that are sent later than they are asked for. */
  keepNothing(): void {
    this.#keeps = false;
    this.#records.clear();
  }

  hasWritten({ path }: AnyCore): boolean {
    return this.#collections.has(path);
  }

  /** To be called before the statement is sent, since others may follow it at once. */
  write(core: AnyCore, id: number, data: string): void {
    this.#collections.add(core.path);
    this.hold(core, id, data);
  }

  /** Whatever is needed of the collection is read again. */
  writeMany({ path }: AnyCore): void {
    this.#collections.add(path);
    for (const key of this.#records.keys()) if (key.startsWith(`${path}/`)) this.#records.delete(key);
  }
}
