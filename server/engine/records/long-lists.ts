import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { inTurn, PORTION, portionOf } from '../threads/portions.ts';
import type { Work } from '../work.ts';
import type { Condition } from './conditions.ts';
import type { Page } from './records.ts';

type Show<T, Row> = (found: readonly T[]) => Promise<Row[]>;

export const firstPortion = <P extends Page & { readonly limit: number }>(page: P): P => ({
  ...page,
  limit: Math.min(page.limit, PORTION),
});

/** Shows the beginning of a list and, where the page goes on, all others. Everybody else is answered in between. */
export async function showInPortions<T extends StoredRecord, Row>(
  core: CoreOf<T>,
  condition: Condition,
  page: Page & { readonly limit: number },
  first: readonly T[],
  show: Show<T, Row>,
  work: Work,
): Promise<Row[]> {
  const size = portionOf(first);
  const isAll = first.length < PORTION || page.limit <= PORTION;
  if (isAll && first.length <= size) return show(first);
  const rest = { ...page, skip: (page.skip ?? 0) + PORTION, limit: page.limit - PORTION };
  const ids = isAll ? [] : await work.records.ids(core, condition, rest);
  // A portion may be waiting for a transaction to end, which then must not wait for its turn.
  const run = work.tx === work.server.database ? inTurn : (portion: () => Promise<Row[]>) => portion();
  const shown: Row[] = [];
  for (let i = 0; i < first.length; i += size) shown.push(...(await run(() => show(first.slice(i, i + size)))));
  for (let i = 0; i < ids.length; i += size) {
    const portion = ids.slice(i, i + size);
    const rows = await run(async () => {
      const found = await work.records.find<T>(core, { path: '_id', is: portion });
      const byId = new Map(found.map((one) => [one._id, one]));
      return show(portion.flatMap((id) => byId.get(id) ?? []));
    });
    shown.push(...rows);
  }
  return shown;
}
