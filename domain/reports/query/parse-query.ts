/*
 * Turns a script into a ReportQuery, or throws a QueryFault that starts with the place at fault.
 * parseQuery blanks out the declaration, parses the rest as JSON and reads the columns first,
 * because group and sort are looked up among their headings. Conditions go through a MatchReader,
 * which counts tests across one whole match and therefore is made anew for each. parseMatch reads
 * a condition alone, with no parameters allowed, and queryFault turns a thrown fault into its
 * message.
 */
import { DECLARATION_END, DECLARATION_START, declaredNames } from './declared-names.ts';
import {
  parameterIn,
  PERIODS,
  QueryFault,
  TOTALS,
  type Match,
  type Operand,
  type QueryColumn,
  type ReportQuery,
  type Test,
} from './report-query.ts';

type Json = Readonly<Record<string, unknown>>;

export const LONGEST_SCRIPT = 20_000;
const KEYS = ['tablename', 'match', 'columns', 'group', 'sort', 'limit'];
const MOST_COLUMNS = 50;
const MOST_TESTS = 16;
const MOST_DAYS = 36_500;
/**
 * One to eight names joined by dots, each `_id` or starting with a letter. `owner.name` passes;
 * `$where`, `a..b` and `items.0` don't.
 */
const PATH = /^(_id|[A-Za-z]\w*)(\.(_id|[A-Za-z]\w*)){0,7}$/;

const isObject = (value: unknown): value is Json => !!value && typeof value === 'object' && !Array.isArray(value);
/**
 * Returns the word itself, typed as one of the list, or undefined, so callers need no cast.
 */
const among = <Word extends string>(words: readonly Word[], word: unknown) => words.find((one) => one === word);

/** The script with its declaration blanked out, so that lines and columns keep their numbers. */
export function jsonPartOf(script: string): string {
  if (!script.trimStart().startsWith(DECLARATION_START)) return script;
  const end = script.indexOf(DECLARATION_END);
  if (end < 0) throw new QueryFault('dynamicParams', `the list must end in "${DECLARATION_END}"`);
  const after = end + DECLARATION_END.length;
  return script.slice(0, after).replace(/[^\n]/g, ' ') + script.slice(after);
}

function readJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    const { message } = error as Error;
    const line = /line (\d+) column (\d+)/.exec(message);
    // Not every message of JSON.parse names a line and column; the others are passed on, flattened
    // to one line and cut to 100 characters.
    if (line) throw new QueryFault(`line ${line[1]}, column ${line[2]}`, 'not valid JSON');
    throw new QueryFault('query', `not valid JSON (${message.replace(/\s+/g, ' ').slice(0, 100)})`);
  }
}

function pathAt(place: string, path: unknown): string {
  // `items.$.name` is read as `items.name`. A value that isn't a text becomes an empty one, which
  // the pattern refuses.
  const plain = typeof path === 'string' ? path.replaceAll('.$.', '.') : '';
  if (!PATH.test(plain)) throw new QueryFault(place, "expected a column's name");
  return plain;
}

class MatchReader {
  readonly #isDeclared: (name: string) => boolean;
  /**
   * Counts nested parts too and is never reset, so a second match on the same reader would start
   * with less room.
   */
  #parts = 0;

  constructor(isDeclared: (name: string) => boolean) {
    this.#isDeclared = isDeclared;
  }

  match(place: string, json: unknown): Match {
    if (!isObject(json)) throw new QueryFault(place, 'expected an object');
    // An empty object gives an empty `all`, which is also how a query without `match` is read.
    return { all: Object.entries(json).map(([key, value]) => this.#member(`${place}.${key}`, key, value)) };
  }

  #member(place: string, key: string, value: unknown): Match {
    if (key !== 'any') return { place, path: pathAt(place, key), test: this.#test(place, value) };
    // The list counts as well as its tests: an `any` of two single tests takes 3 of the 16. In the
    // same way, a `not` counts along with the test inside it.
    this.#count(place);
    if (!Array.isArray(value) || !value.length) throw new QueryFault(place, 'expected a list of alternatives');
    return { any: value.map((one, i) => this.match(`${place}[${i + 1}]`, one)) };
  }

  #count(place: string): void {
    if (++this.#parts > MOST_TESTS) throw new QueryFault(place, `more than ${MOST_TESTS} tests`);
  }

  #test(place: string, json: unknown): Test {
    this.#count(place);
    // `"a"` and `["a"]` both become a list of one. Only one level is opened, so a list within the
    // list, like null, fails as an operand.
    if (!isObject(json)) return { is: [json].flat().map((one) => this.#operand(place, one)) };
    const keys = Object.keys(json);
    // The length check matters because `every` holds for no keys at all; without it `{}` would
    // pass as a range without ends.
    if (keys.length && keys.every((key) => key === 'from' || key === 'to'))
      return { range: Object.fromEntries(keys.map((key) => [key, this.#operand(`${place}.${key}`, json[key])])) };
    const [key] = keys;
    // Stays undefined for two or more keys, so that none of the forms below match and the fault is
    // thrown.
    const value = keys.length === 1 ? json[key!] : undefined;
    const time = among(['past', 'future'], value);
    if (key === 'not' && value !== undefined) return { not: this.#test(`${place}.not`, value) };
    if (key === 'contains' && value !== undefined) return { contains: this.#operand(`${place}.contains`, value) };
    // `set: false` is stored as the negation of `set: true`, so readers of a Test have one form to
    // handle.
    if (key === 'set' && typeof value === 'boolean') return value ? { set: true } : { not: { set: true } };
    if (key === 'mine' && value === true) return { mine: true };
    if (key === 'time' && time) return { time };
    // Days may have either sign: [-7, 0] passes, while [0, 0.5] and [0, 36501] don't.
    const isDays = (days: unknown) => Number.isInteger(days) && Math.abs(days as number) <= MOST_DAYS;
    if (key === 'days' && Array.isArray(value) && value.length === 2 && value.every(isDays))
      return { days: value as [number, number] };
    throw new QueryFault(place, 'expected a value, a list, or one of from/to, contains, not, set, mine, time, days');
  }

  #operand(place: string, json: unknown): Operand {
    if (typeof json !== 'string' && typeof json !== 'number' && typeof json !== 'boolean')
      throw new QueryFault(place, 'expected a text, a number, true or false');
    // "$least" has to be declared, but "$$5" and a lone "$" name no parameter and pass as plain
    // texts.
    const name = parameterIn(json);
    if (name && !this.#isDeclared(name)) throw new QueryFault(place, `"${name}" is not in dynamicParams`);
    return json;
  }
}

function columnAt(heading: string, json: unknown): QueryColumn {
  const place = `columns.${heading}`;
  // A leading "-" marks a descending sort key, so a heading can't start with one. `__proto__` is
  // no ordinary key on row objects, which are keyed by heading.
  if (!heading.trim() || heading.startsWith('-') || heading === '__proto__')
    throw new QueryFault(place, 'not a heading');
  if (!isObject(json)) return { heading, path: pathAt(place, json) };
  // The default lets `{}` through to the fault below with no key, and `second` catches an object
  // with more than one.
  const [[key, value] = [], second] = Object.entries(json);
  const [total, period] = [among(TOTALS, key), among(PERIODS, key)];
  if (second || !(total ?? period))
    throw new QueryFault(place, `expected a column's name, or one of ${[...TOTALS, ...PERIODS].join(', ')}`);
  if (total === 'count' && value !== true) throw new QueryFault(place, 'write { "count": true }');
  // A count names no column and takes `_id`. `{ "sum": "price" }` gives the path `price` with the
  // total `sum`.
  return { heading, path: total === 'count' ? '_id' : pathAt(place, value), total, period };
}

function columnsAt(json: unknown): QueryColumn[] {
  // In a plain list each path is its own heading: `["name"]` reads like `{ "name": "name" }`.
  const named = Array.isArray(json) ? json.map((path) => [String(path), path] as const) : undefined;
  const entries = named ?? (isObject(json) ? Object.entries(json) : []);
  if (!entries.length || entries.length > MOST_COLUMNS)
    throw new QueryFault('columns', `expected 1 to ${MOST_COLUMNS} columns`);
  return entries.map(([heading, column]) => columnAt(heading, column));
}

function headingsAt(place: string, json: unknown): string[] {
  const headings = json === undefined ? [] : [json].flat();
  if (!headings.every((one) => typeof one === 'string')) throw new QueryFault(place, 'expected a list of headings');
  return headings;
}

/** Reads a script. Whether its table and columns exist is known only to the server. */
export function parseQuery(
  script: string,
  isDeclared = (name: string) => declaredNames(script).includes(name),
): ReportQuery {
  if (script.length > LONGEST_SCRIPT) throw new QueryFault('query', `more than ${LONGEST_SCRIPT} characters`);
  const json = readJson(jsonPartOf(script));
  if (!isObject(json)) throw new QueryFault('query', 'expected an object');
  const unknown = Object.keys(json).find((key) => !KEYS.includes(key));
  if (unknown !== undefined) throw new QueryFault(unknown, `expected one of ${KEYS.join(', ')}`);
  const { tablename, limit } = json;
  if (typeof tablename !== 'string' || !tablename) throw new QueryFault('tablename', "expected a table's name");
  if (limit !== undefined && !(Number.isSafeInteger(limit) && (limit as number) > 0))
    throw new QueryFault('limit', 'expected a whole number above 0');

  const columns = columnsAt(json['columns']);
  const indexOf = (place: string, heading: string) => {
    const index = columns.findIndex((column) => column.heading === heading);
    if (index < 0) throw new QueryFault(`${place}.${heading}`, 'no column has this heading');
    return index;
  };
  const group = headingsAt('group', json['group']);
  for (const heading of group)
    if (columns[indexOf('group', heading)]!.total) throw new QueryFault(`group.${heading}`, 'is a total');
  // One total is enough to make rows stand for groups. Name beside a count is then refused unless
  // `group` lists it, as a group could hold several names; totals alone need no `group`.
  const grouped = group.length > 0 || columns.some(({ total }) => total);
  const loose = grouped && columns.find(({ heading, total }) => !total && !group.includes(heading));
  if (loose) throw new QueryFault(`columns.${loose.heading}`, 'must be a total, or be named in group');

  // Sort keys become column positions: with the columns Name and All, "-All" gives column 1,
  // descending.
  return {
    tablename,
    match: new MatchReader(isDeclared).match('match', json['match'] ?? {}),
    columns,
    grouped,
    sort: headingsAt('sort', json['sort']).map((key) => ({
      column: indexOf('sort', key.replace(/^-/, '')),
      descending: key.startsWith('-'),
    })),
    limit: limit as number | undefined,
  };
}

/** A `match` that stands alone, as the where clause of a parameter's list does. */
export const parseMatch = (text: string): Match => new MatchReader(() => false).match('where', readJson(text));

/** What is wrong with a script, and where. An empty one has no fault: it is written later. */
export function queryFault(script: string | null | undefined): string | undefined {
  try {
    if (script?.trim()) parseQuery(script);
    return undefined;
  } catch (error) {
    // Only a QueryFault speaks of the script; any other error is passed on rather than shown as a
    // mistake in the query.
    if (error instanceof QueryFault) return error.message;
    throw error;
  }
}
