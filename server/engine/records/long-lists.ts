import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { inTurn } from '../threads/portions.ts';
import type { Work } from '../work.ts';
import type { Condition } from './conditions.ts';
import type { Page } from './records.ts';

type Show<T, Row> = (found: readonly T[]) => Promise<Row[]>;

/** Shows the first portion of a page and, where it goes on, all others. Everybody else is answered in between. */
export async function showInPortions<T extends StoredRecord, Row>(
  core: CoreOf<T>,
  condition: Condition,
  page: Page & { readonly limit: number },
  { rows: first, isLast }: { readonly rows: readonly T[]; readonly isLast: boolean },
  show: Show<T, Row>,
  work: Work,
): Promise<Row[]> {
  const limit = page.limit - first.length;
  if (isLast || limit <= 0) return show(first);
  const portions = await work.records.portions(core, condition, {
    ...page,
    skip: (page.skip ?? 0) + first.length,
    limit,
  });
  const shown = await inTurn(() => show(first));
  for (const ids of portions) {
    const rows = await inTurn(async () => {
      // The condition may say who sees a record, and others go on writing.
      const wanted = { all: [{ path: '_id', is: ids }, condition] };
      const found = await work.records.find<T>(core, wanted, { seenBy: page.seenBy });
      const byId = new Map(found.map((one) => [one._id, one]));
      return show(ids.flatMap((id) => byId.get(id) ?? []));
    });
    shown.push(...rows);
  }
  return shown;
}
