import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { FieldPath } from '../../../domain/records/fields.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import type { KindField } from '../forms/form-declaration.ts';
import type { Values } from '../forms/form-field.ts';

/** Form fields above a list that narrow it. */
export interface ListFilters<T> {
  /**
   * Each is sent under its name, a lookup or a reference by its id; names with "$" are for the list's `query` hook
   * alone. While a required one is empty, nothing is read.
   */
  readonly fields: { readonly [name in FieldPath<T> | (string & {})]?: KindField & { readonly required?: boolean } };
  /** The label of a button that applies them; without one, each change does. */
  readonly submit?: string;
  /** The label of a button beside that one, which empties them. */
  readonly cancel?: string;
}

const isSet = (value: unknown) => value !== undefined && value !== null && value !== '' && value !== false;

export const lacksRequired = <T>(filters: ListFilters<T> | undefined, values: Values): boolean =>
  Object.entries(filters?.fields ?? {}).some(([name, field]) => field?.required && !isSet(valueAt(values, name)));

/** Whether more is chosen than has to be. */
export const isNarrowedBy = <T>(filters: ListFilters<T> | undefined, values: Values): boolean =>
  Object.entries(filters?.fields ?? {}).some(([name, field]) => !field?.required && isSet(valueAt(values, name)));

export function filtersQuery<T>(filters: ListFilters<T> | undefined, values: Values, core: AnyCore): QueryPart[] {
  return Object.keys(filters?.fields ?? {}).flatMap((name): QueryPart[] => {
    const value = valueAt(values, name);
    if (name.startsWith('$') || !isSet(value)) return [];
    if (typeof value !== 'object' || Array.isArray(value)) return [[name, String(value)]];
    const spec = core.fields?.[name];
    const path = `${name}.${spec?.kind === 'reference' ? (spec.id ?? '_id') : 'lookup_id'}`;
    return [[path, valueAt(values, path) as number]];
  });
}
