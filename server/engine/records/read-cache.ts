/** What a large list or report reads is rarely read again. */
const LARGEST = 200_000;
const MOST = 50_000_000;

interface Entry {
  /** The enterprises whose records were read; all without it. */
  readonly owners?: readonly number[];
  readonly result: Promise<unknown>;
  /** 0 while it is read. */
  size: number;
}

/** Characters, more or less. */
const sizeOf = (result: unknown): number =>
  typeof result === 'string'
    ? result.length
    : typeof result === 'object' && result !== null
      ? Object.values(result).reduce<number>((sum, part) => sum + sizeOf(part), 50)
      : 10;

/**
 * What the database has answered, until one of the records asked about is written: most of what a page needs has not
 * changed since somebody else was shown it. One process writes to a database, so nothing here is ever out of date.
 */
export class ReadCache {
  readonly #collections = new Map<string, Map<string, Entry>>();
  #size = 0;

  /**
   * `read` must answer with plain data that nobody changes. A transaction may not wait for the reads of others, since they
   * may be waiting for its own end.
   */
  async get<T>(
    collection: string,
    owners: readonly number[] | undefined,
    statement: string,
    read: () => Promise<T>,
    mayWait = true,
  ): Promise<T> {
    const entries = this.#collections.get(collection) ?? new Map<string, Entry>();
    this.#collections.set(collection, entries);
    const known = entries.get(statement);
    if (known) return mayWait || known.size ? (known.result as Promise<T>) : read();
    // Entered while it is read: a write meanwhile drops it, and the stale result is kept by nobody.
    const entry: Entry = { owners, result: read(), size: 0 };
    entries.set(statement, entry);
    let size = Infinity;
    try {
      const result = (await entry.result) as T;
      size = statement.length + sizeOf(result);
      return result;
    } finally {
      if (entries.get(statement) === entry) {
        if (size > LARGEST) entries.delete(statement);
        else this.#size += entry.size = size;
      }
      if (this.#size > MOST) this.#forgetAll();
    }
  }

  /** Called with the owners of the records that were written. */
  forget(collection: string, written: ReadonlySet<number>): void {
    const entries = this.#collections.get(collection);
    for (const [statement, { owners, size }] of entries ?? [])
      // The platform's records hold the settings that other enterprises have for them.
      if (!owners || owners.some((id) => id === 0 || written.has(id))) {
        entries!.delete(statement);
        this.#size -= size;
      }
  }

  #forgetAll(): void {
    for (const entries of this.#collections.values()) entries.clear();
    this.#size = 0;
  }
}
