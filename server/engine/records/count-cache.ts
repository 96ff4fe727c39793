/** Fewer records are counted about as fast as they are looked up. */
const WORTH_KEEPING = 2000;
const MOST_PER_COLLECTION = 200;

type Counts = Record<string, number>;

/** Large counts until their collection is next written to: paging through a long list counts it once. */
export class CountCache {
  readonly #collections = new Map<string, Map<string, Counts>>();

  async get(collection: string, statement: string, count: () => Promise<Counts>): Promise<Counts> {
    // A write during the count replaces this map, so that a stale result goes nowhere.
    const known = this.#collections.get(collection) ?? new Map<string, Counts>();
    this.#collections.set(collection, known);
    const counts = known.get(statement) ?? (await count());
    known.delete(statement);
    if (counts['total']! >= WORTH_KEEPING) known.set(statement, counts);
    if (known.size > MOST_PER_COLLECTION) known.delete(known.keys().next().value!);
    return counts;
  }

  forget(collection: string): void {
    this.#collections.delete(collection);
  }
}
