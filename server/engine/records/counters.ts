import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Records } from './records.ts';

/** Sums of amounts would otherwise collect floating-point errors. */
const rounded = (sum: number) => Math.round(sum * 1e6) / 1e6;

/** Takes the old versions of records out of their parents' counters, and puts the new ones in. */
export async function moveCounters(
  records: Records,
  core: AnyCore,
  before: readonly object[],
  after: readonly object[],
): Promise<void> {
  for (const { on, by, count } of core.counters ?? []) {
    const byParent = new Map<number, Map<string, number>>();
    const add = (record: object, sign: number) => {
      const id = Number(valueAt(record, by) || NaN);
      if (!Number.isSafeInteger(id)) return;
      const steps = byParent.get(id) ?? new Map<string, number>();
      byParent.set(id, steps);
      for (const [field, counts] of Object.entries(count))
        steps.set(field, (steps.get(field) ?? 0) + sign * (Number(counts(record as never)) || 0));
    };
    for (const record of before) add(record, -1);
    for (const record of after) add(record, 1);
    // Always locked in the same order, so that two opposite moves can't wait for each other.
    for (const [id, steps] of [...byParent].sort(([a], [b]) => a - b)) {
      const moved = [...steps].filter(([, step]) => rounded(step) !== 0);
      const parent = moved.length ? await records.hold(on, id) : undefined;
      if (!parent) continue;
      const sums = moved.map(([field, step]) => [field, rounded(Number(valueAt(parent, field) ?? 0) + step)]);
      await records.recount(on, id, Object.fromEntries(sums));
    }
  }
}
