import type { AnyCore } from '../../../domain/records/record-core.ts';

/** Opening a shorter one takes no time worth speaking of. */
export const LONG = 16_000;

interface Known {
  readonly lengths: Map<number, number>;
  readonly read: Promise<void>;
  /** How many of them were removed or written with less in them since. */
  shortened: number;
}

/**
 * How long the long records of each collection are. Statements that open records go through these some at a time, since
 * one statement may keep everybody waiting. A record that is missing here is still found, only more slowly.
 */
export class LongRecords {
  readonly #collections = new Map<string, Known>();

  /** By their ids. `read` finds them at first. */
  async in(
    core: AnyCore,
    read: () => Promise<readonly { id: number; length: number }[]>,
  ): Promise<ReadonlyMap<number, number>> {
    let known = this.#collections.get(core.path);
    if (!known) {
      const lengths = new Map<number, number>();
      const fill = async () => {
        for (const { id, length } of await read()) if (!lengths.has(id)) lengths.set(id, length);
      };
      known = { lengths, read: fill(), shortened: 0 };
      this.#collections.set(core.path, known);
      known.read.catch(() => this.#collections.delete(core.path));
    }
    await known.read;
    return known.lengths;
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
