import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { isSame } from '../../engine/records/is-same.ts';
import type { Work } from '../../engine/work.ts';

/** Stores a record that follows from a template. One that is up to date keeps its stamps. */
export async function keepSheet<T extends StoredRecord>(
  { records }: Work,
  core: CoreOf<T>,
  wanted: Partial<NoInfer<T>>,
  stored: NoInfer<T> | undefined,
): Promise<T> {
  if (!stored) return records.insert(core, wanted);
  const changes = Object.entries(wanted).filter(([name, value]) => !isSame(value, stored[name as keyof T]));
  return changes.length ? records.update(core, stored._id, Object.fromEntries(changes) as Partial<T>) : stored;
}

/** Reads and locks records one by one, in the order of their ids. */
export async function holdAll<T extends StoredRecord>({ records }: Work, core: CoreOf<T>, found: readonly T[]) {
  const held: T[] = [];
  for (const { _id } of found) {
    const record = await records.hold(core, _id);
    if (record) held.push(record);
  }
  return held;
}
