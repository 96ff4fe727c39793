import type { Collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';
import { checkedQuery } from './check-query.ts';
import type { ParameterValues } from './match-condition.ts';

/** Only a script's `match`, to narrow a list by. What the caller may read there is the list's to add. */
export async function queryCondition(
  work: Work,
  script: string,
  values?: ParameterValues,
): Promise<{ collection: Collection; condition: Condition }> {
  const { table, condition } = await checkedQuery(work, script, values);
  return { collection: table.collection, condition };
}
