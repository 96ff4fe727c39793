import { allSpecs } from '../../../domain/records/field-specs.ts';
import { badRequest } from '../http/refusal.ts';
import { inCircle } from '../session/caller.ts';
import type { Work } from '../work.ts';
import type { AnyCollection } from './collection.ts';
import type { Condition } from './conditions.ts';
import { secretPaths } from './secret-fields.ts';

/** The fields that the options of a pick list carry. */
export const pickedFields = ({ core, pick }: AnyCollection): string[] => [
  '_id',
  'ID',
  'NAME',
  core.display,
  ...(pick?.fields ?? []),
];

/** The database takes any value for a list of one, so "0.a" and "a.0.b" lead where "a" and "a.b" do. */
const withoutPositions = (path: string) => `${path}.`.replace(/(?<=^|\.)\d+\./g, '');

export const isWithin = (path: string, outer: string): boolean =>
  withoutPositions(path).startsWith(withoutPositions(outer));

/** Tells whether the caller is shown a path: what a list can be asked about can be found out letter by letter. */
async function shownPaths(
  collection: AnyCollection,
  work: Work,
  picking: boolean,
  listedIn = work.caller.enterprise.enterprise_id,
): Promise<(path: string) => boolean> {
  const { core, scope = 'tenant' } = collection;
  const seesPeople = scope === 'tenant' ? work.caller.role !== '' : inCircle(work.caller, 'admins', listedIn);
  const hidden = [
    'enterprises',
    ...secretPaths(core),
    ...(collection.unsearchable ?? []),
    ...((await collection.hidden?.({ work, listedIn })) ?? []),
    ...(seesPeople ? [] : ['created_by', 'updated_by']),
  ];
  const picked = pickedFields(collection);
  return (path) =>
    !hidden.some((one) => isWithin(path, one) || isWithin(one, path)) &&
    (!picking || picked.some((one) => isWithin(path, one)));
}

/** The paths by which the pickers of references to the collection are narrowed. */
const cascades = ({ core }: AnyCollection, work: Work): string[] =>
  work.server.areas
    .all('collection')
    .flatMap((other) => allSpecs(other.core.fields))
    .flatMap(([, spec]) => (spec.kind === 'reference' && spec.to === core.path ? Object.keys(spec.within ?? {}) : []));

/** What a request may filter and sort by: gives the path to look at, or refuses one that the caller is never shown. */
export async function askedFields(
  collection: AnyCollection,
  work: Work,
  picking: boolean,
  listedIn?: number,
): Promise<(path: string) => string> {
  const isShown = await shownPaths(collection, work, picking, listedIn);
  const isNamed = (path: string) =>
    picking &&
    (['is_enabled', ...(collection.pick?.by ?? [])].includes(path) || cascades(collection, work).includes(path));
  return (asked) => {
    // Of a shared record, callers see their own enterprise's settings under these names.
    const path = collection.scope === 'shared' ? asked.replace(/^enterprise(s|Obj)\./, '') : asked;
    if (!isShown(path) && !isNamed(path)) throw badRequest(`Not a field: ${asked.slice(0, 80)}`);
    return path;
  };
}

/** A text search in those of the searched fields that the caller is shown. */
export async function searchFor(
  collection: AnyCollection,
  work: Work,
  text: string,
  picking: boolean,
  listedIn?: number,
): Promise<Condition> {
  const { search = [], display } = collection.core;
  const isShown = await shownPaths(collection, work, picking, listedIn);
  // The search column holds a shared record's own texts, not what an enterprise has renamed it to.
  const renamed = search.filter((path) => collection.core.perEnterprise?.includes(path));
  if (search.every(isShown))
    return renamed.length
      ? { any: [{ search: text }, ...renamed.map((path) => ({ path, contains: text }))] }
      : { search: text };
  const paths = new Set([display, ...search].filter(isShown));
  const shown: Condition = { any: [...paths].map((path) => ({ path, contains: text })) };
  // The search column is the fast way to the few records that are worth a closer look.
  return search.includes(display) ? { all: [{ search: text }, shown] } : shown;
}
