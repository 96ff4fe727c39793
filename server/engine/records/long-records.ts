import type { AnyCore } from '../../../domain/records/record-core.ts';

/** Opening a shorter one takes no time worth speaking of. */
export const LONG = 16_000;

export interface KnownLengths {
  /** Of the long records, by id. */
  readonly lengths: ReadonlyMap<number, number>;
  /** Of all records, more or less. */
  readonly count: number;
}

interface Known extends KnownLengths {
  readonly lengths: Map<number, number>;
  count: number;
  /** How many of the long ones were removed or written with less in them since. */
  shortened: number;
  readonly read: Promise<void>;
}

/**
 * How much each collection holds. Statements that open records go through many of them, or long ones, some at a time,
 * since one statement may keep everybody waiting. A record that is missing here is still found, only more slowly.
 */
export class LongRecords {
  readonly #collections = new Map<string, Known>();

  /** `read` finds the long ones at first, and how many there are in all: that has no id. */
  async in(
    core: AnyCore,
    read: () => Promise<readonly { id: number | null; length: number }[]>,
  ): Promise<KnownLengths> {
    let known = this.#collections.get(core.path);
    if (!known) {
      const fill = async () => {
        for (const { id, length } of await read())
          if (id === null) added.count += length;
          else if (!added.lengths.has(id)) added.lengths.set(id, length);
      };
      const reading = Promise.resolve().then(fill);
      const added: Known = { lengths: new Map(), count: 0, shortened: 0, read: reading };
      this.#collections.set(core.path, (known = added));
      reading.catch(() => this.#collections.delete(core.path));
    }
    await known.read;
    return known;
  }

  add({ path }: AnyCore, count: number): void {
    const known = this.#collections.get(path);
    if (known) known.count += count;
  }

  /** Called for each record that is written, with no length for one that is removed. */
  note({ path }: AnyCore, id: number, length = 0): void {
    const known = this.#collections.get(path);
    if (!known) return;
    if (length >= LONG) known.lengths.set(id, length);
    // It stays, since the transaction may yet be rolled back, until they are read anew.
    else if (known.lengths.has(id) && ++known.shortened > known.lengths.size) this.#collections.delete(path);
  }
}
