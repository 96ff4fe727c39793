import type { FieldSpec, FieldSpecs } from './fields.ts';
import type { AnyCore } from './record-core.ts';
import { copiesOf, keyOf } from './reference-values.ts';

const topOf = (path: string) => path.split('.')[0]!;

/** The names that a field goes by in a body: its own, and those of what is sent beside it. */
function namesOf([path, spec]: [string, FieldSpec | undefined]): string[] {
  if (!spec) return [];
  if (spec.kind === 'lines') return spec.removed ? [path, spec.removed] : [path];
  if ('part' in spec) return [path, spec.name];
  return spec.kind === 'reference' && spec.flat ? [path, ...copiesOf(spec).map(([key]) => keyOf(path, key))] : [path];
}

/** What requests carry for hooks only. */
export const unstoredNames = ({ fields = {} }: Pick<AnyCore, 'fields'>): string[] =>
  Object.entries(fields).flatMap(([path, spec]) => (spec && 'unstored' in spec ? [path] : []));

/** What keeps its stored value, whatever a change says of it. */
export const keptNames = (fields: FieldSpecs): string[] =>
  Object.entries(fields).flatMap((entry) => (entry[1]?.fixed === 'kept' ? namesOf(entry) : []));

/** Whether a stored record keeps the field, or an object that it stands in. */
export const isFixed = (fields: FieldSpecs, path: string): boolean =>
  path.split('.').some((_, depth, steps) => !!fields[steps.slice(0, depth + 1).join('.')]?.fixed);

/** The top-level fields that requests may write. */
export function writableNames({ fields = {} }: Pick<AnyCore, 'fields'>): Set<string> {
  const all = Object.entries(fields);
  const owned = all.filter(([, spec]) => spec?.owned === true);
  const names = new Set(all.flatMap(namesOf).map(topOf));
  for (const name of owned.flatMap(namesOf)) names.delete(name);
  return names;
}

export function declaredOnly(core: Pick<AnyCore, 'fields'>, body: object): Record<string, unknown> {
  const names = writableNames(core);
  return Object.fromEntries(Object.entries(body).filter(([name]) => names.has(name)));
}

/**
 * The members that requests may write in each object, by the object's path. An object of which no member is declared is
 * not among them: it may hold anything.
 */
export function writableMembers(fields: FieldSpecs): ReadonlyMap<string, ReadonlySet<string>> {
  const known = membersByFields.get(fields);
  if (known) return known;
  const members = new Map<string, Set<string>>();
  for (const entry of Object.entries(fields))
    for (const name of namesOf(entry)) {
      const steps = name.split('.');
      for (let depth = 1; depth < steps.length; depth++) {
        const path = steps.slice(0, depth).join('.');
        if (!members.has(path)) members.set(path, new Set());
        if (entry[1]?.owned !== true) members.get(path)!.add(steps[depth]!);
      }
    }
  membersByFields.set(fields, members);
  return members;
}
const membersByFields = new WeakMap<FieldSpecs, ReadonlyMap<string, ReadonlySet<string>>>();
