import { badRequest } from '../http/refusal.ts';
import type { SqlValue } from '../database/database.ts';

/** What a list may ask of its records. Values are always bound, never part of the statement. */
export type Condition =
  | { readonly path: string; readonly is: string | number | boolean | readonly (string | number)[] }
  | { readonly path: string; readonly contains: string }
  | { readonly path: string; readonly from?: string; readonly to?: string }
  | { readonly search: string }
  | { readonly any: readonly Condition[] }
  | { readonly all: readonly Condition[] }
  | { readonly not: Condition };

export const nothing: Condition = { any: [] };

/** Where the values of a collection's paths are found. */
export interface PathSql {
  /** The column that holds the path's value in lower case, when there is one. */
  column(path: string): string | undefined;
  /** The value as `jsonb`, for a path that does not lead into the stored record itself. */
  special?(path: string): string | undefined;
}

const STEP = /^[A-Za-z][A-Za-z0-9_]*$|^_id$|^\d{1,6}$/;

/** Paths from outside are plain dotted names; list markers ("a.$.b") are dropped, as a path goes through lists anyway. */
export function plainPath(path: string): string {
  const steps = path.split('.').filter((step) => step !== '$');
  if (!steps.length || !steps.every((step) => STEP.test(step))) throw badRequest(`Not a field: ${path.slice(0, 80)}`);
  return steps.join('.');
}

export const isPlainPath = (path: string) =>
  path.split('.').every((step) => step === '$' || STEP.test(step));

export const escapeLike = (text: string) => text.toLowerCase().replace(/[\\%_]/g, '\\$&');

/** Collects the values of a statement and hands out their places. */
export class SqlValues {
  readonly values: SqlValue[] = [];

  place(value: SqlValue): string {
    this.values.push(value);
    return `$${this.values.length}`;
  }
}

/** Goes through lists on its way and gives the entries of one at its end. */
export const jsonPath = (path: string) => `'$${path.split('.').map((step) => (/^\d+$/.test(step) ? `[${step}]` : `.${step}`)).join('')}[*]'`;
const oneOf = (values: readonly (string | number)[], sql: SqlValues) =>
  `any(${sql.place(values.map((value) => String(value).toLowerCase()))}::text[])`;

/** Some value at the path passes the test; `test` gets the value as lower-case text. */
const someValue = (path: string, paths: PathSql, test: (value: string) => string) => {
  const column = paths.column(path);
  if (column) return test(column);
  const special = paths.special?.(path);
  if (special) return test(`lower(${special} #>> '{}')`);
  return `exists (select 1 from jsonb_path_query(data, ${jsonPath(path)}) v where ${test(`lower(v #>> '{}')`)})`;
};

/** Whether a condition looks only at what has an index. */
export function isIndexed(condition: Condition, paths: PathSql): boolean {
  if ('any' in condition) return condition.any.every((part) => isIndexed(part, paths));
  if ('all' in condition) return condition.all.every((part) => isIndexed(part, paths));
  if ('not' in condition) return isIndexed(condition.not, paths);
  if ('search' in condition) return false;
  return condition.path === '_id' || condition.path === 'enterprise.enterprise_id' || paths.column(condition.path) !== undefined;
}

export function conditionSql(condition: Condition, paths: PathSql, sql: SqlValues): string {
  if ('any' in condition)
    return condition.any.length ? `(${condition.any.map((c) => conditionSql(c, paths, sql)).join(' or ')})` : 'false';
  if ('all' in condition)
    return condition.all.length ? `(${condition.all.map((c) => conditionSql(c, paths, sql)).join(' and ')})` : 'true';
  if ('not' in condition) return `not coalesce(${conditionSql(condition.not, paths, sql)}, false)`;
  if ('search' in condition) return `search like ${sql.place(`%${escapeLike(condition.search)}%`)}`;

  const { path } = condition;
  if (path === '_id' || path === 'enterprise.enterprise_id') {
    if (!('is' in condition)) throw badRequest(`Not a text: ${path}`);
    const ids = [condition.is].flat().map(Number).filter(Number.isSafeInteger);
    const column = path === '_id' ? 'id' : 'enterprise_id';
    return ids.length === 1 ? `${column} = ${sql.place(ids[0]!)}` : `${column} = any(${sql.place(ids)}::bigint[])`;
  }
  if ('is' in condition) {
    const { is } = condition;
    // A flag that was never set counts as off.
    if (is === false || is === 'false') return `not coalesce(${someValue(path, paths, (value) => `${value} = 'true'`)}, false)`;
    return Array.isArray(is)
      ? someValue(path, paths, (value) => `${value} = ${oneOf(is, sql)}`)
      : someValue(path, paths, (value) => `${value} = ${sql.place(String(is).toLowerCase())}`);
  }
  if ('contains' in condition)
    return someValue(path, paths, (value) => `${value} like ${sql.place(`%${escapeLike(condition.contains)}%`)}`);
  return someValue(path, paths, (value) =>
    [
      condition.from && `${value} >= ${sql.place(condition.from.toLowerCase())}`,
      condition.to && `${value} < ${sql.place(condition.to.toLowerCase())}`,
    ]
      .filter(Boolean)
      .join(' and ') || 'true',
  );
}
