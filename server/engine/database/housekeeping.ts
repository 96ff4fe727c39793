import type { Database } from './database.ts';

/** A table this small is read as fast without an index. */
const FEW = 500;

/** The embedded database has no autovacuum: without a periodic ANALYZE its planner scans where an index would do. */
export class Housekeeping {
  readonly #database: Database;
  #known = 0;
  #changed = 0;

  constructor(database: Database) {
    this.#database = database;
  }

  /** Reads how much has changed since the last run. */
  async start(): Promise<void> {
    const [row] = await this.#database.query<{ known: number; present: number }>(
      `select reltuples::int as known, (select count(*)::int from records) as present from pg_class where relname = 'records'`,
    );
    this.#known = row!.known;
    await this.#tidy(Math.abs(row!.present - row!.known));
  }

  /** Called for each written record. */
  noted(): void {
    this.#changed++;
  }

  /** Runs the maintenance when a fifth of the records have changed. */
  afterChanges(): Promise<void> {
    return this.#tidy(this.#changed);
  }

  async #tidy(changed: number): Promise<void> {
    if (changed < Math.max(FEW, this.#known / 5)) return;
    this.#changed = 0;
    // In short steps: everybody waits for each of them.
    for (const table of ['records', 'search_texts']) {
      await this.#database.execute(`vacuum ${table}`);
      const columns = await this.#database.query<{ name: string }>(
        `select attname as name from pg_attribute where attrelid = '${table}'::regclass and attnum > 0 and not attisdropped`,
      );
      for (const { name } of columns) await this.#database.execute(`analyze ${table} (${name})`);
    }
    const [row] = await this.#database.query<{ known: number }>(
      `select reltuples::int as known from pg_class where relname = 'records'`,
    );
    this.#known = row!.known;
  }
}
