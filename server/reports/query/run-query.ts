import { setImmediate as nextTurn } from 'node:timers/promises';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { Match, QueryCell, QueryResult } from '../../../domain/reports/query/report-query.ts';
import { type RecordValues, ResultRows } from '../../../domain/reports/query/result-rows.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import { oncePerWork } from '../../engine/once-per-work.ts';
import { hiddenOf } from '../../engine/records/access.ts';
import { isIndexed, pathsIn, type Condition } from '../../engine/records/conditions.ts';
import { present } from '../../engine/records/present-records.ts';
import { listScope, type ListScope } from '../../engine/records/read-records.ts';
import { pathsOf } from '../../engine/records/record-keys.ts';
import type { Work } from '../../engine/work.ts';
import { checkedQuery, type CheckedQuery } from './check-query.ts';
import type { ParameterValues } from './match-condition.ts';
import { valueReader } from './record-values.ts';

export interface RunOptions {
  readonly values?: ParameterValues;
  /** The caller's own when not given. */
  readonly enterpriseId?: number;
  /** Of the lookups' names. */
  readonly language?: string;
  /** The result is cut after so many rows. */
  readonly most?: number;
  /** Each value of the first column makes a row, where a record has several. */
  readonly apart?: boolean;
  /** Called before each piece; what it throws ends the run. */
  readonly between?: () => void | Promise<void>;
}

/** The embedded database answers nobody else while it reads a piece. */
const PIECE = 125;
const USUAL_ROWS = 1000;
/** Rows are sorted in memory. */
export const MOST_ROWS = 500_000;

const partsOf = (condition: Condition): Condition[] =>
  'all' in condition ? condition.all.flatMap(partsOf) : [condition];

const testedFields = (match: Match): string[] =>
  'test' in match ? [match.path.split('.')[0]!] : ('all' in match ? match.all : match.any).flatMap(testedFields);

/** Without the records that hide a tested field from the caller: matching or not would give its value away. */
async function testable(records: StoredRecord[], { query, table }: CheckedQuery, work: Work) {
  const tested = testedFields(query.match);
  const hidden = await Promise.all(
    records.map((record) => (tested.length && table.collection.hidden ? hiddenOf(table.collection, work, record) : [])),
  );
  return records.filter((_, i) => !hidden[i]!.some((field) => tested.includes(field)));
}

/** The listed records that match, in the order of their ids. No statement opens more than one piece of them. */
async function* pieces({ table, condition }: CheckedQuery, { listed, seenBy }: ListScope, { records }: Work) {
  const { core } = table.collection;
  const parts = partsOf({ all: [listed, condition] });
  const indexed = parts.filter((part) => isIndexed(part, pathsOf(core, seenBy)));
  const ids = await records.ids(core, { all: indexed }, { seenBy });
  for (let first = 0; first < ids.length; first += PIECE) {
    const piece: Condition = { path: '_id', is: ids.slice(first, first + PIECE) };
    yield await records.find<StoredRecord>(core, { all: [piece, ...parts] }, { seenBy });
  }
}

const scopes = oncePerWork<ListScope>();

/** The caller's list that a query reads. Refuses one that they don't have, or that can't be asked about the query's fields. */
export async function queryScope(
  { table: { collection }, condition }: CheckedQuery,
  work: Work,
  enterpriseId: number,
  language = 'en',
): Promise<ListScope> {
  const { core, servedAs = core.path, listedWith } = collection;
  const scope = await scopes(work, `${servedAs} ${enterpriseId} ${language}`, () =>
    listScope(collection, { ...listedWith, 'enterprise.enterprise_id': String(enterpriseId), language }, work),
  );
  // The query was checked in the caller's own enterprise, where they may be shown more.
  for (const path of pathsIn(condition)) scope.field(path);
  return scope;
}

/** One for each value of the first column. A column with as many values goes along in step, any other as a whole. */
const eachValue = (record: RecordValues): RecordValues[] =>
  record[0]!.cells.map((_, i, { length }) =>
    record.map((column) =>
      column.cells.length === length ? { cells: [column.cells[i]!], ids: column.ids?.slice(i, i + 1) } : column,
    ),
  );

/** The rows of a checked query, made from the records as the caller's own list would show them. */
export async function queryRows(work: Work, checked: CheckedQuery, options: RunOptions): Promise<QueryCell[][]> {
  const { query, table, condition } = checked;
  const { collection } = table;
  const { enterpriseId = work.caller.enterprise.enterprise_id, language = 'en', most = Infinity } = options;
  const scope = await queryScope(checked, work, enterpriseId, language);
  const mayHide = collection.hidden && testedFields(query.match).length > 0;
  if (!mayHide && query.columns.every(({ total }) => total === 'count')) {
    const { total } = await work.records.count(collection.core, { all: [scope.listed, condition] }, {}, scope.seenBy);
    return [query.columns.map(() => total)];
  }
  const limit = Math.min(query.limit ?? Infinity, most);
  const rows = new ResultRows({ ...query, limit: Number.isFinite(limit) ? limit : undefined });
  const valuesOf = valueReader(checked, scope.enterprise, language, work);
  for await (const piece of pieces(checked, scope, work)) {
    await options.between?.();
    const shown = await present(
      collection,
      await testable(piece, checked, work),
      work,
      scope.enterprise,
      scope.request,
    );
    const read = await valuesOf(shown);
    for (const values of options.apart ? read.flatMap(eachValue) : read) rows.add(values);
    if (!query.grouped && !query.sort.length && rows.size >= limit) break;
    if (rows.size > MOST_ROWS) throw new Refusal(413, `More than ${MOST_ROWS} rows: narrow the query`);
    await nextTurn();
  }
  return rows.all();
}

/** Runs a script for the caller. It is refused like their list of the table would be. */
export async function runQuery(work: Work, script: string, options: RunOptions = {}): Promise<QueryResult> {
  const checked = await checkedQuery(work, script, options.values);
  const columns = checked.query.columns.map(({ heading }) => heading);
  const rows = await queryRows(work, checked, { ...options, most: options.most ?? USUAL_ROWS });
  return { columns, rows: rows.map((row) => Object.fromEntries(columns.map((heading, i) => [heading, row[i]!]))) };
}
