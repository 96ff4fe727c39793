import { badRequest, unlessRefused } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import { readable } from './access.ts';
import { askedFields } from './asked-fields.ts';
import type { AnyCollection } from './collection.ts';
import type { Condition } from './conditions.ts';
import type { Query } from './list-request.ts';
import { pickRecords } from './read-records.ts';

const MOST_PAGES = 5;

/** The records whose value at the path the caller is shown. */
async function listed(naming: AnyCollection, path: string, work: Work, enterprise: string | undefined) {
  const shown = await askedFields(naming, work, false, Number(enterprise ?? work.caller.enterprise.enterprise_id));
  shown(path);
  return readable(naming, work, enterprise, false, {});
}

/** "unused_in" names a collection, "unused_at" the path by which its records name what is picked. */
export const asksForUnused = (query: Query): boolean => 'unused_in' in query;

/**
 * The options that no record of another collection names yet, where only one may: by one of its `unique` lists of paths,
 * whose other values the query gives too. It finds those that the caller may read.
 */
export async function pickUnused(collection: AnyCollection, query: Query, work: Work): Promise<object[]> {
  const { unused_in = '', unused_at = '', unused_of, ...asked } = query;
  const naming = work.server.collection(unused_in);
  const given = (path: string) => asked[`unused_with.${path}`];
  const unique = naming?.core.unique?.find(
    (paths) => paths.includes(unused_at) && paths.every((path) => path === unused_at || given(path) !== undefined),
  );
  if (!naming || !unique) throw badRequest('Nothing is unique there');
  const others = unique.filter((path) => path !== unused_at).map((path): Condition => ({ path, is: given(path)! }));
  const options = Object.fromEntries(Object.entries(asked).filter(([key]) => !key.startsWith('unused_with.')));
  const seen = await unlessRefused(listed(naming, unused_at, work, unused_of));
  if (!seen) return pickRecords(collection, options, work);

  const [free, limit]: [object[], number] = [[], Number(options['limit'] ?? Infinity)];
  for (let page = 1; page <= MOST_PAGES; page++) {
    const found = (await pickRecords(collection, { ...options, skip: String(page) }, work)) as { _id: number }[];
    const named: Condition = { path: unused_at, is: found.map(({ _id }) => _id) };
    const used = await work.records.findValues<[number]>(naming.core, { all: [seen, named, ...others] }, [unused_at]);
    const ids = new Set(used.map(([id]) => Number(id)));
    free.push(...found.filter(({ _id }) => !ids.has(_id)));
    if (found.length < limit || free.length >= limit) break;
  }
  return free.slice(0, limit);
}
