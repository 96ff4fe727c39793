import type { FieldSpecs } from '../../../domain/records/fields.ts';
import { idIn } from '../../../domain/records/reference-values.ts';
import { isUnchanged } from '../../../domain/records/rules.ts';
import type { Values } from './form-field.ts';

/** Two people's changes to the same value, and where both have changed the same. There, one's own stay. */
export interface Joined<T = unknown> {
  readonly value: T;
  readonly clashes: readonly string[];
}

const isObject = (value: unknown): value is Values =>
  value !== null && typeof value === 'object' && Object.getPrototypeOf(value) === Object.prototype;

/** By what the entries of a list are known. A list that has no such key is one value. */
function keyIn(specs: FieldSpecs, path: string): ((entry: Values) => unknown) | undefined {
  const spec = specs[path];
  if (spec?.kind === 'lines' && !spec.withoutIds) return (line) => line['_id'];
  if (spec?.kind === 'lookup') return (code) => code['lookup_id'];
  if (spec?.kind === 'reference') return (one) => idIn(spec, one);
  if (spec && 'part' in spec) return (file) => file[spec.name];
  return undefined;
}

function joinedLists(
  specs: FieldSpecs,
  path: string,
  [before, own, others]: readonly Values[][],
  keyOf: (entry: Values) => unknown,
): Joined {
  const [known, kept, newer] = [before!, own!, others!].map((list) => new Map(list.map((one) => [keyOf(one), one])));
  const spec = specs[path];
  const inner = spec?.kind === 'lines' ? spec.fields : {};
  let isClash = false;
  const joined = own!.flatMap((entry) => {
    const key = keyOf(entry);
    const [old, other] = [known!.get(key), newer!.get(key)];
    if (key === undefined || !old) return [entry];
    if (!other) {
      const isChanged = !isUnchanged(old, entry);
      isClash ||= isChanged;
      return isChanged ? [entry] : [];
    }
    const { value, clashes } = joinedValues(inner, old, entry, other);
    isClash ||= spec?.kind === 'lines' && clashes.length > 0;
    return [value];
  });
  const rest = others!.filter((entry) => !kept!.has(keyOf(entry)));
  // What was removed here, but changed there.
  isClash ||= rest.some((entry) => known!.has(keyOf(entry)) && !isUnchanged(known!.get(keyOf(entry)), entry));
  const added = rest.filter((entry) => !known!.has(keyOf(entry)));
  return { value: [...joined, ...added], clashes: isClash ? [path] : [] };
}

function joinedValue(specs: FieldSpecs, path: string, before: unknown, own: unknown, others: unknown): Joined {
  if (isUnchanged(before, others) || isUnchanged(own, others)) return { value: own, clashes: [] };
  if (isUnchanged(before, own)) return { value: others, clashes: [] };
  const versions = [before ?? [], own ?? [], others ?? []];
  const keyOf = versions.every(Array.isArray) && keyIn(specs, path);
  if (keyOf) return joinedLists(specs, path, versions as Values[][], keyOf);
  const hasMembers = Object.keys(specs).some((name) => name.startsWith(`${path}.`));
  if (hasMembers && isObject(own) && isObject(others))
    return joinedValues(specs, isObject(before) ? before : {}, own, others, `${path}.`);
  return { value: own, clashes: [path] };
}

/** What somebody else has changed meanwhile, beneath one's own changes to the same version. */
export function joinedValues(specs: FieldSpecs, before: Values, own: Values, others: Values, at = ''): Joined<Values> {
  const joined = Object.keys({ ...own, ...others }).map(
    (name) => [name, joinedValue(specs, at + name, before[name], own[name], others[name])] as const,
  );
  return {
    value: Object.fromEntries(joined.map(([name, { value }]) => [name, value])),
    clashes: joined.flatMap(([, { clashes }]) => clashes),
  };
}
