import { searchedText } from '../../../domain/records/searched-text.ts';
import { badRequest } from '../http/refusal.ts';
import type { SqlValue } from '../database/database.ts';
import { keyText, NUMBER_PREFIX_LENGTH, searchable, type KeyKind } from './key-text.ts';

/** What a list may ask of its records. Values are always bound, never part of the statement. */
export type Condition =
  | { readonly path: string; readonly is: string | number | boolean | readonly (string | number)[] }
  | { readonly path: string; readonly contains: string }
  | { readonly path: string; readonly from?: string; readonly to?: string }
  /** Compared as numbers, with both bounds included; always opens the record. */
  | { readonly path: string; readonly between: readonly [least?: number, most?: number] }
  | { readonly search: string }
  | { readonly any: readonly Condition[] }
  | { readonly all: readonly Condition[] }
  | { readonly not: Condition };

export const nothing: Condition = { any: [] };

/** Where the values of a collection's paths are found. */
export interface PathSql {
  readonly collection: string;
  /** The statement reads the table of searched texts instead of the records. */
  readonly inTexts?: boolean;
  /** The column that holds the path's value in lower case, when there is one. */
  column(path: string): string | undefined;
  kind(path: string): KeyKind;
  /** The value as `jsonb`, for a path that does not lead into the stored record itself. */
  special?(path: string): string | undefined;
}

const MANY_IDS = 1000;
const MOST_STEPS = 12;
const STEP = /^[A-Za-z][A-Za-z0-9_]*$|^_id$|^\d{1,6}$/;

/** Declarations are looked up by what a request names, and would seem to have a field "constructor". */
const isStep = (step: string) => STEP.test(step) && !(step in Object.prototype);

/** Paths from outside are plain dotted names; list markers ("a.$.b") are dropped, as a path goes through lists anyway. */
export function plainPath(path: string): string {
  const steps = path.split('.').filter((step) => step !== '$');
  if (!steps.length || steps.length > MOST_STEPS || !steps.every(isStep))
    throw badRequest(`Not a field: ${path.slice(0, 80)}`);
  return steps.join('.');
}

export const isPlainPath = (path: unknown): path is string =>
  typeof path === 'string' && path.split('.').every((step) => step === '$' || isStep(step));

const escapeLike = (text: string) => text.toLowerCase().replace(/[\\%_]/g, '\\$&');

/** Collects a statement's parameters and returns their placeholders. */
export class SqlValues {
  readonly values: SqlValue[] = [];

  place(value: SqlValue): string {
    this.values.push(value);
    return `$${this.values.length}`;
  }
}

/** Goes through lists on its way and gives the entries of one at its end. */
export const jsonPath = (path: string) =>
  `'$${path
    .split('.')
    .map((step) => (/^\d+$/.test(step) ? `[${step}]` : `.${step}`))
    .join('')}[*]'`;

/** Some value at the path passes the test; `test` gets the value as lower-case text. */
const someValue = (path: string, paths: PathSql, test: (value: string) => string) => {
  const column = paths.column(path);
  if (column) return test(column);
  const special = paths.special?.(path);
  if (special) return test(`lower(${special} #>> '{}')`);
  return `exists (select 1 from jsonb_path_query(data, ${jsonPath(path)}) v where ${test(`lower(v #>> '{}')`)})`;
};

/** The paths that a condition looks at. */
export function pathsIn(condition: Condition): string[] {
  if ('any' in condition) return condition.any.flatMap(pathsIn);
  if ('all' in condition) return condition.all.flatMap(pathsIn);
  if ('not' in condition) return pathsIn(condition.not);
  return 'path' in condition ? [condition.path] : [];
}

/** Whether all records that meet the condition hold a text. */
export const searches = (condition: Condition): boolean =>
  'all' in condition ? condition.all.some(searches) : 'search' in condition && condition.search !== '';

/** Whether a condition looks only at what stands beside the searched texts, too. */
export function isInTexts(condition: Condition): boolean {
  if ('any' in condition) return condition.any.every(isInTexts);
  if ('all' in condition) return condition.all.every(isInTexts);
  if ('not' in condition) return isInTexts(condition.not);
  return 'search' in condition || ['_id', 'enterprise.enterprise_id'].includes(condition.path);
}

/** Whether a condition looks only at what has an index. */
export function isIndexed(condition: Condition, paths: PathSql): boolean {
  if ('any' in condition) return condition.any.every((part) => isIndexed(part, paths));
  if ('all' in condition) return condition.all.every((part) => isIndexed(part, paths));
  if ('not' in condition) return isIndexed(condition.not, paths);
  if ('search' in condition || 'between' in condition) return false;
  return (
    condition.path === '_id' ||
    condition.path === 'enterprise.enterprise_id' ||
    paths.column(condition.path) !== undefined
  );
}

function idRangeSql(column: string, { from, to }: { from?: string; to?: string }, sql: SqlValues): string {
  const bound = (operator: string, value?: string) => {
    if (!value) return 'true';
    if (!/^\d{1,15}$/.test(value)) throw badRequest('Not an id');
    return `${column} ${operator} ${sql.place(Number(value))}`;
  };
  return `(${bound('>=', from)} and ${bound('<', to)})`;
}

/** The enterprises that a condition narrows the records to, if it says so at its top. */
export function ownersIn(condition: Condition): readonly number[] | undefined {
  if ('all' in condition) return condition.all.map(ownersIn).find((owners) => owners);
  if (!('path' in condition) || condition.path !== 'enterprise.enterprise_id' || !('is' in condition)) return undefined;
  return [condition.is].flat().map(Number).filter(Number.isSafeInteger);
}

/** Whether all records of an enterprise meet the condition, whatever they hold. */
export function isMetThroughout(condition: Condition, enterpriseId: number): boolean {
  if ('all' in condition) return condition.all.every((part) => isMetThroughout(part, enterpriseId));
  if ('any' in condition) return condition.any.some((part) => isMetThroughout(part, enterpriseId));
  return ownersIn(condition)?.includes(enterpriseId) === true;
}

/** The texts have an index that starts with the collection and the enterprise. */
function searchSql(text: string, paths: PathSql, sql: SqlValues, owners?: readonly number[]): string {
  if (!text) return 'true';
  const holds = `search like ${sql.place(`%${searchable(escapeLike(text))}%`)}`;
  if (paths.inTexts) return holds;
  const among = (ids: readonly number[]) =>
    `and texts.enterprise_id ${ids.length === 1 ? `= ${sql.place(ids[0]!)}::bigint` : `= any(${sql.place(ids)}::bigint[])`}`;
  return `id in (select texts.id from search_texts as texts where texts.collection = '${paths.collection}'
    ${owners ? among(owners) : ''} and texts.${holds})`;
}

export function conditionSql(
  condition: Condition,
  paths: PathSql,
  sql: SqlValues,
  owners = ownersIn(condition),
): string {
  const part = (one: Condition) => conditionSql(one, paths, sql, ownersIn(one) ?? owners);
  if ('any' in condition) return condition.any.length ? `(${condition.any.map(part).join(' or ')})` : 'false';
  if ('all' in condition) return condition.all.length ? `(${condition.all.map(part).join(' and ')})` : 'true';
  if ('not' in condition) return `not coalesce(${part(condition.not)}, false)`;
  if ('search' in condition) return searchSql(condition.search, paths, sql, owners);

  const { path } = condition;
  if ('between' in condition) {
    const bounds = condition.between.flatMap((bound, upper) =>
      bound === undefined ? [] : `sort_number(v #>> '{}') ${upper ? '<=' : '>='} ${sql.place(String(bound))}::numeric`,
    );
    return `exists (select 1 from jsonb_path_query(data, ${jsonPath(path)}) v where ${bounds.join(' and ') || 'true'})`;
  }
  if (path === '_id' || path === 'enterprise.enterprise_id') {
    if ('contains' in condition) throw badRequest(`Not a text: ${path}`);
    const column = path === '_id' ? 'id' : 'enterprise_id';
    if (!('is' in condition)) return idRangeSql(column, condition, sql);
    const ids = [condition.is].flat().map(Number).filter(Number.isSafeInteger);
    if (ids.length === 1) return `${column} = ${sql.place(ids[0]!)}`;
    const list = `${sql.place(ids)}::bigint[]`;
    // Each record would be compared with all of them.
    return ids.length > MANY_IDS ? `${column} in (select unnest(${list}))` : `${column} = any(${list})`;
  }
  const kind = paths.column(path) ? paths.kind(path) : undefined;
  const key = (value: string | number | boolean) => {
    const text = String(value).toLowerCase();
    return kind ? keyText(kind, text) : text;
  };
  if ('is' in condition) {
    const { is } = condition;
    // A flag that was never set counts as off.
    if (is === false || is === 'false')
      return kind === 'flag'
        ? `${paths.column(path)} < 'true'`
        : `not coalesce(${someValue(path, paths, (value) => `${value} = 'true'`)}, false)`;
    // "coalesce" makes the planner expect many matches: for few it would sort them all instead of reading in order.
    if (kind === 'ids')
      return `coalesce(string_to_array(${paths.column(path)}, ',') && ${sql.place([is].flat().map(key))}::text[], false)`;
    const wanted = typeof is === 'object' ? `any(${sql.place(is.map(key))}::text[])` : sql.place(key(is));
    return someValue(path, paths, (value) => `${value} = ${wanted}`);
  }
  if ('contains' in condition) {
    const part = sql.place(`%${searchedText(escapeLike(condition.contains))}%`);
    const plain = (value: string) =>
      kind === 'number' ? `substr(${value}, ${NUMBER_PREFIX_LENGTH + 1})` : `searched_text(${value})`;
    return someValue(path, paths, (value) => `${plain(value)} like ${part}`);
  }
  return someValue(
    path,
    paths,
    (value) =>
      [
        condition.from && `${value} >= ${sql.place(key(condition.from))}`,
        condition.to && `${value} < ${sql.place(key(condition.to))}`,
      ]
        .filter(Boolean)
        .join(' and ') || 'true',
  );
}
