import type { FieldSpec } from './fields.ts';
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

/** The top-level fields that requests may write. */
export function writableNames({ fields = {} }: Pick<AnyCore, 'fields'>): Set<string> {
  const all = Object.entries(fields);
  const owned = all.filter(([, spec]) => spec?.owned === true);
  const names = new Set(all.flatMap(namesOf).map(topOf));
  for (const name of owned.flatMap(namesOf)) names.delete(name);
  return names;
}
