/** Fewer records are counted about as fast as they are looked up. */
const WORTH_KEEPING = 2000;
const MOST_PER_COLLECTION = 200;

type Counts = Record<string, number>;

interface Entry {
  /** The enterprises whose records are counted; all without it. */
  readonly owners?: readonly number[];
  readonly counts: Promise<Counts>;
}

/** Large counts until their records are next written to: paging through a long list counts it once. */
export class CountCache {
  readonly #collections = new Map<string, Map<string, Entry>>();

  async get(
    collection: string,
    owners: readonly number[] | undefined,
    statement: string,
    count: () => Promise<Counts>,
  ): Promise<Counts> {
    const known = this.#collections.get(collection) ?? new Map<string, Entry>();
    this.#collections.set(collection, known);
    // Entered while it is counted: a write meanwhile drops it, and the stale result goes nowhere.
    const entry = known.get(statement) ?? { owners, counts: count() };
    known.delete(statement);
    known.set(statement, entry);
    if (known.size > MOST_PER_COLLECTION) known.delete(known.keys().next().value!);
    let total = 0;
    try {
      const counts = await entry.counts;
      total = counts['total']!;
      return counts;
    } finally {
      if (total < WORTH_KEEPING && known.get(statement) === entry) known.delete(statement);
    }
  }

  /** Called with the owners of the records that were written. */
  forget(collection: string, written: ReadonlySet<number>): void {
    const known = this.#collections.get(collection);
    for (const [statement, { owners }] of known ?? [])
      if (!owners || owners.some((id) => written.has(id))) known!.delete(statement);
  }
}
