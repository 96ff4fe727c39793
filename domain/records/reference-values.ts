import type { FieldSpec, ReferenceSpec } from './fields.ts';
import { valueAt } from './paths.ts';

type Fields = Record<string, unknown>;

export const idKeyOf = (spec: ReferenceSpec): string => spec.id ?? '_id';

/** Each copy's key, with its path in the named record. */
export const copiesOf = ({ copy = [] }: ReferenceSpec): [key: string, path: string][] =>
  Array.isArray(copy) ? copy.map((path) => [path, path]) : Object.entries(copy);

/** The path of a key that stands beside the field. */
export const keyOf = (field: string, key: string): string => field.slice(0, field.lastIndexOf('.') + 1) + key;

/** Where the copies of a reference at `path` are stored, with their paths in the named record. */
export const copyPathsOf = (spec: ReferenceSpec, path: string): [at: string, path: string][] =>
  copiesOf(spec).map(([key, from]) => [spec.flat ? keyOf(path, key) : `${path}.${key}`, from]);

/** Where the id of a reference at `path` is stored. */
export const idPathOf = (spec: ReferenceSpec, path: string): string => (spec.flat ? path : `${path}.${idKeyOf(spec)}`);

const isFields = (value: unknown): value is Fields => value !== null && typeof value === 'object';

/**
 * The id in a stored value, in a pick-list option, or the bare id; as it came, so not always a number. Some replies show
 * the named record in place of its id.
 */
export function idIn(spec: ReferenceSpec, value: unknown): unknown {
  const named = isFields(value) ? (value[idKeyOf(spec)] ?? value['ID'] ?? value['_id']) : value;
  const id = isFields(named) ? named['_id'] : named;
  return id === '' || id === null ? undefined : id;
}

/** The id and the copies of a record, as a field that names it stores them. */
export function referenceTo<R = Fields>(spec: FieldSpec | undefined, record: object): R {
  if (spec?.kind !== 'reference') throw new Error('Not a reference');
  return {
    [idKeyOf(spec)]: valueAt(record, '_id'),
    ...Object.fromEntries(copiesOf(spec).map(([key, path]) => [key, valueAt(record, path)])),
  } as R;
}

/** What the field at `path` names, each as an object of id and copies, whichever way it is stored. */
export function referencesIn(spec: ReferenceSpec, holder: unknown, path: string): Fields[] {
  const value = valueAt(holder, path);
  const beside = spec.flat && !spec.many ? copiesOf(spec) : [];
  return (spec.many ? (Array.isArray(value) ? value : []) : [value]).map((one: unknown) => ({
    ...Object.fromEntries(beside.map(([key]) => [key, valueAt(holder, keyOf(path, key))])),
    ...(typeof one === 'object' && one),
    [idKeyOf(spec)]: idIn(spec, one),
  }));
}

/** The paths and values that store these references in the field at `path`; `null` empties. */
export function storedAs(spec: ReferenceSpec, path: string, references: readonly Fields[]): [string, unknown][] {
  const values = spec.flat ? references.map((one) => one[idKeyOf(spec)]) : references;
  if (spec.many) return [[path, values]];
  const beside = spec.flat ? copiesOf(spec) : [];
  return [
    [path, values[0] ?? null],
    ...beside.map(([key]): [string, unknown] => [keyOf(path, key), references[0]?.[key] ?? null]),
  ];
}

/** What a page calls the record that a reference names. */
export const referenceName = (spec: ReferenceSpec, reference: Fields): string =>
  (
    spec.shown ??
    copiesOf(spec)
      .slice(0, 1)
      .map(([key]) => key)
  )
    .map((key) => reference[key])
    .filter(Boolean)
    .join(spec.separator ?? ' ');

/** What a cascade asks of the named record; a field that is still empty asks nothing. */
export const cascadeOf = ({ within = {} }: ReferenceSpec, values: unknown): [path: string, value: string][] =>
  Object.entries(within).flatMap(([path, own]): [string, string][] => {
    const value = valueAt(values, own);
    return (typeof value === 'string' && value !== '') || typeof value === 'number' ? [[path, String(value)]] : [];
  });
