import { criteriaOf, distinctPathOf } from '../../../domain/records/criteria.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { badRequest } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import type { Condition } from './conditions.ts';
import { meets } from './criteria.ts';
import { readQuery, type Query } from './list-request.ts';

const MOST_TABS = 8;
/** Changing the tab drops these, so a tab's count leaves them out too. A calendar's tabs count as the list's do. */
const DROPPED_BY_TABS = ['search', 'advSearchString', 'tabs', 'period_from', 'period_to'];

/** What each tile of the collection counts among the records that meet the condition. */
export async function countTiles(
  core: AnyCore,
  condition: Condition,
  work: Work,
  seenBy: number | undefined,
): Promise<Record<string, number>> {
  const parts: Record<string, Condition> = {};
  const distinct: Record<string, number> = {};
  for (const [name, tile] of Object.entries(core.tiles ?? {})) {
    const path = distinctPathOf(tile);
    if (path) distinct[name] = await work.records.countValues(core, condition, path, seenBy);
    else parts[name] = meets(criteriaOf(tile), core, work);
  }
  const { total: _, ...counts } = await work.records.count(core, condition, parts, seenBy);
  return { ...counts, ...distinct };
}

/** The list's query as it would be on each of the tabs that it names: `tabs` is a JSON list of query texts. */
export function tabQueries(query: Query): Query[] {
  let texts: unknown;
  try {
    texts = JSON.parse(query['tabs'] ?? '[]');
  } catch {
    throw badRequest('The tabs are not valid JSON');
  }
  if (!Array.isArray(texts) || texts.length > MOST_TABS || texts.some((text) => typeof text !== 'string'))
    throw badRequest(`The tabs must be at most ${MOST_TABS} query texts`);
  const tabs = (texts as string[]).map(readQuery);
  const replaced = new Set([...DROPPED_BY_TABS, ...tabs.flatMap((tab) => Object.keys(tab))]);
  const shared = Object.fromEntries(Object.entries(query).filter(([key]) => !replaced.has(key)));
  return tabs.map((tab) => ({ ...shared, ...tab }));
}
