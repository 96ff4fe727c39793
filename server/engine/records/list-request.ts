import { moved } from '../../../domain/dates/utc-offset.ts';
import { refuseOddNames } from '../http/odd-names.ts';
import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { specAt } from '../../../domain/records/field-specs.ts';
import type { ReferenceSpec } from '../../../domain/records/fields.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { keyOf } from '../../../domain/records/reference-values.ts';
import { badRequest } from '../http/refusal.ts';
import { isPlainPath, plainPath, type Condition } from './conditions.ts';

export type Query = Readonly<Record<string, string>>;

/** The keys that every list understands; all others name fields or are declared by the collection. */
const STANDARD = new Set([
  'skip',
  'limit',
  'sort',
  'type',
  'search',
  'condition',
  'advSearchString',
  'mobileview',
  'filtertype',
  'action',
  'language',
  'listed_page',
  'tab',
  'tabs',
  'period_from',
  'period_to',
  'recount',
]);
const MOST_ROWS = 5000;
/** Each condition may read every record once, and the embedded database answers nobody else meanwhile. */
const MOST_CONDITIONS = 16;
const MOST_WORDS = 4;
const LOOKUP_COPIES: Partial<ReferenceSpec> = { id: 'lookup_id', copy: ['lookup_name'] };
const LAST_PAGE = 1_000_000_000;
const FILTER_DAYS = /^LAST_(7|30|60|120|365)$/;

/** The path to look at for one that a request names, unless it may not ask about it. */
export type AskedField = (path: string) => string;

export interface ListRequest {
  readonly query: Query;
  /** Pages count from 1. */
  readonly page: number;
  /** Without one the list is not divided into pages. */
  readonly limit?: number;
  readonly sort?: string;
  readonly search: string;
  /** A tile's field, a status word or the text of an advanced search. */
  readonly condition: string;
  readonly phone: boolean;
  /** Of the texts that the server composes. */
  readonly language: string;
}

const wholeNumber = (text: string | undefined, name: string): number | undefined => {
  if (text === undefined) return undefined;
  const value = Number(text);
  if (!Number.isSafeInteger(value) || value < 0) throw badRequest(`Not a whole number: ${name}`);
  return value;
};

const LANGUAGE_CODES: readonly string[] = LANGUAGES.map(({ language_code }) => language_code);

/**
 * Absent, empty, "undefined" and "null" all mean that a key was not given. So does a language that the app doesn't speak.
 * The enterprise has one key from here on: what judges a request and what answers it must not read different ones.
 */
export function readQuery(search: string): Query {
  const query: Record<string, string> = {};
  for (const [key, value] of new URLSearchParams(search))
    if (key && value !== '' && value !== 'undefined' && value !== 'null') query[key] = value;
  if (!LANGUAGE_CODES.includes(query['language'] ?? '')) delete query['language'];
  const { enterpriseId } = query;
  delete query['enterpriseId'];
  if (enterpriseId) query['enterprise.enterprise_id'] ??= enterpriseId;
  return query;
}

export function readListRequest(query: Query): ListRequest {
  const limit = wholeNumber(query['limit'], 'limit');
  const sort = query['sort'];
  return {
    query,
    page: Math.min(LAST_PAGE, Math.max(1, wholeNumber(query['skip'], 'skip') ?? 1)),
    limit: limit ? Math.min(limit, MOST_ROWS) : undefined,
    sort: sort?.includes('$')
      ? `${plainPath(sort.slice(0, sort.lastIndexOf('$')))}$${sort.endsWith('$1') ? 1 : -1}`
      : undefined,
    search: query['search']?.trim() ?? '',
    condition: query['condition'] ?? '',
    phone: query['mobileview'] === 'true',
    language: query['language'] ?? 'en',
  };
}

function capped(conditions: Condition[]): Condition[] {
  if (conditions.length > MOST_CONDITIONS) throw badRequest(`More than ${MOST_CONDITIONS} conditions`);
  return conditions;
}

/** The fields that a query names directly. Keys that are neither standard, declared nor field-like mean nothing here. */
export function fieldConditions(query: Query, declared: ReadonlySet<string>, field: AskedField): Condition[] {
  const conditions = Object.entries(query)
    .filter(([key]) => !STANDARD.has(key) && !declared.has(key))
    .filter(([key]) => isPlainPath(key) && (key.includes('.') || key.endsWith('_id') || key.startsWith('is_')))
    .filter(([key]) => key !== 'enterprise.enterprise_id')
    .map(([key, value]) => ({ path: field(plainPath(key)), is: value }));
  return capped(conditions);
}

const isRange = (value: object): value is { start_date?: string; end_date?: string; is_time?: boolean } =>
  'start_date' in value || 'end_date' in value;

const instant = (text: unknown): string | undefined => {
  if (text === undefined || text === null || text === '') return undefined;
  const date = new Date(String(text));
  // Others are written with a sign and six digits, of which the first ten characters are no day.
  if (Number.isNaN(date.getTime()) || !/^\d{4}-/.test(date.toISOString())) throw badRequest('Not a date');
  return date.toISOString();
};

const isMoment = (path: string, { fields }: AnyCore) =>
  path === 'createdAt' || path === 'updatedAt' || specAt(fields, path)?.kind === 'datetime';

/** The instant at which a day, or one that many days later, begins in the caller's time zone. */
const startOfDay = (day: string | undefined, utcOffset = 0, later = 0): string | undefined =>
  day && moved(new Date(Date.parse(day.slice(0, 10)) + later * 86_400_000), -utcOffset).toISOString();

/** A lookup or a reference is chosen by its id. Typed words are each looked for in the names that it carries. */
function choiceCondition(
  key: string,
  value: unknown,
  { fields = {} }: AnyCore,
  field: AskedField,
): Condition | undefined {
  const spec = specAt(fields, key);
  if (spec?.kind !== 'lookup' && spec?.kind !== 'reference') return undefined;
  const { flat, id = '_id', copy = [], shown } = spec.kind === 'reference' ? spec : LOOKUP_COPIES;
  const inside = (name: string) => field(flat ? keyOf(key, name) : `${key}.${name}`);
  if (typeof value !== 'string') return { path: flat ? field(key) : inside(id), is: value as number | number[] };
  const names = shown ?? (Array.isArray(copy) ? copy : Object.keys(copy)).slice(0, 1);
  const words = value.trim().split(/\s+/).slice(0, MOST_WORDS);
  return { all: words.map((contains) => ({ any: names.map((name) => ({ path: inside(name), contains })) })) };
}

/** An advanced search: each member names a field; texts are contained, numbers and flags equal, lists mean any of them. */
export function advancedSearch(
  text: string | undefined,
  core: AnyCore,
  field: AskedField,
  utcOffset: number | undefined,
): Condition[] {
  if (!text) return [];
  let fields: unknown;
  try {
    fields = JSON.parse(text);
  } catch {
    throw badRequest('The search is not valid JSON');
  }
  if (fields === null || typeof fields !== 'object' || Array.isArray(fields))
    throw badRequest('The search is no object');
  refuseOddNames(Object.values(fields));
  const conditions = Object.entries(fields).flatMap(([key, value]): Condition[] => {
    if (value === null || value === '' || value === undefined) return [];
    const path = field(plainPath(key));
    const choice = () => choiceCondition(path, value, core, field);
    if (typeof value === 'string') return [choice() ?? { path, contains: value }];
    if (typeof value === 'number' || typeof value === 'boolean') return [choice() ?? { path, is: value }];
    if (Array.isArray(value)) {
      if (!value.every((entry) => typeof entry === 'string' || typeof entry === 'number'))
        throw badRequest(`Not a value: ${key}`);
      return value.length ? [choice() ?? { path, is: value }] : [];
    }
    if (!isRange(value)) throw badRequest(`Not a value: ${key}`);
    const [first, last] = [instant(value.start_date), instant(value.end_date)];
    if (value.is_time) return [{ path, from: first, to: last }];
    const offset = isMoment(path, core) ? utcOffset : 0;
    return [{ path, from: startOfDay(first, offset), to: startOfDay(last, offset, 1) }];
  });
  return capped(conditions);
}

/** Records whose period touches the one asked for; one without an end counts by its start alone. */
export function during(query: Query, period: AnyCore['period']): Condition[] {
  const [from, to] = [instant(query['period_from']), instant(query['period_to'])];
  if (!from && !to) return [];
  if (!period) throw badRequest('These records have no period');
  // Dates may be stored without a time, and then sort before their own midnight.
  const [first, behind] = [from, to].map((bound) => bound?.replace('T00:00:00.000Z', ''));
  const paths = period.end ? [period.start, period.end] : [period.start];
  return [{ path: period.start, to: behind }, { any: paths.map((path) => ({ path, from: first })) }];
}

/** The ready-made filters of a list's header. Words that are none of them ask for nothing. */
export function filterType(word: string | undefined, profileId: number, now: Date): Condition[] {
  if (word === 'ENABLED') return [{ path: 'is_enabled', is: true }];
  if (word === 'DISABLED') return [{ path: 'is_enabled', is: false }];
  if (word === 'MINE') return [{ path: 'created_by._id', is: profileId }];
  const days = FILTER_DAYS.exec(word ?? '')?.[1];
  // Whole minutes, so that the pages of one list share their cached count.
  const minute = now.getTime() - (now.getTime() % 60_000);
  return days ? [{ path: 'createdAt', from: new Date(minute - Number(days) * 86_400_000).toISOString() }] : [];
}
