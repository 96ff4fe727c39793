import type { FieldSpecs } from '../../../domain/records/fields.ts';
import { isUnchanged } from '../../../domain/records/rules.ts';
import type { Values } from './form-field.ts';

/** What was entered in a form, and what stood there before. */
export interface TypedInput {
  readonly before: Values;
  readonly own: Values;
}

/** By which a form is found again on its page. */
export const inputKey = (layout: readonly { readonly name: string }[]): string =>
  layout.map(({ name }) => name).join(' ');

const isObject = (value: unknown): value is Values => value !== null && typeof value === 'object';

const secretNames = (specs: FieldSpecs): readonly string[] =>
  Object.entries(specs).flatMap(([path, spec]) => {
    if (spec?.kind === 'lines') return secretNames(spec.fields);
    return spec?.kind === 'secret' ? [path.split('.').at(-1)!] : [];
  });

/** A value with what was there before in the place of each file. */
function withoutFiles(value: unknown, before: unknown): unknown {
  if (value instanceof Blob) return before;
  if (Array.isArray(value)) {
    const lines = (Array.isArray(before) ? before : []).filter(isObject);
    const storedOf = (line: unknown) =>
      isObject(line) && line['_id'] !== undefined ? lines.find(({ _id }) => _id === line['_id']) : undefined;
    return value.filter((one) => !(one instanceof Blob)).map((one) => withoutFiles(one, storedOf(one)));
  }
  if (!isObject(value)) return value;
  const stored = isObject(before) ? before : {};
  return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, withoutFiles(one, stored[name])]));
}

/** The part of it that browsers may store: only what was changed, without secrets and files. */
export function storableInput({ before, own }: TypedInput, specs: FieldSpecs): TypedInput {
  const secrets = new Set(secretNames(specs));
  const open = (value: unknown) =>
    JSON.parse(JSON.stringify(value ?? null, (name, one: unknown) => (secrets.has(name) ? undefined : one))) as unknown;
  const changed = Object.keys(own).flatMap((name) => {
    const value = withoutFiles(own[name], before[name]);
    return secrets.has(name) || isUnchanged(before[name], value)
      ? []
      : [[name, { before: open(before[name]), own: open(value) }] as const];
  });
  return {
    before: Object.fromEntries(changed.map(([name, one]) => [name, one.before])),
    own: Object.fromEntries(changed.map(([name, one]) => [name, one.own])),
  };
}
