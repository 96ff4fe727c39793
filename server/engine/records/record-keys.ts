import { valueAt, valuesAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Database, Queryable, SqlValue } from '../database/database.ts';
import { jsonText } from '../database/json-text.ts';
import { KEY_COLUMNS } from '../database/schema.ts';
import type { PathSql } from './conditions.ts';

const columns = new WeakMap<AnyCore, ReadonlyMap<string, string>>();

function columnsOf(core: AnyCore): ReadonlyMap<string, string> {
  let found = columns.get(core);
  if (!found) {
    const indexed = core.indexed ?? [];
    if (indexed.length > KEY_COLUMNS.length) throw new Error(`${core.path} has more indexed paths than columns`);
    found = new Map([['updatedAt', 'updated_at'], ...indexed.map((path, i) => [path, KEY_COLUMNS[i]!] as const)]);
    columns.set(core, found);
  }
  return found;
}

/** Where to look for a path's value; of a shared record, as the given enterprise has set it. */
export function pathsOf(core: AnyCore, seenBy?: number): PathSql {
  const found = columnsOf(core);
  const own = seenBy === undefined ? [] : (core.perEnterprise ?? []);
  return {
    column: (path) => ((own as readonly string[]).includes(path) ? undefined : found.get(path)),
    special: (path) =>
      (own as readonly string[]).includes(path)
        ? `coalesce(jsonb_path_query_first(data, '$.enterprises[*] ? (@.enterprise.enterprise_id == ${Number(seenBy)}).${path}'), data -> '${path}')`
        : undefined,
  };
}

const asText = (value: unknown): string | null =>
  value === undefined || value === null ? null : (typeof value === 'object' ? JSON.stringify(value) : String(value)).toLowerCase();

export const keysOf = (core: AnyCore, record: object): Record<string, SqlValue> =>
  Object.fromEntries(
    KEY_COLUMNS.map((column, i) => {
      const path = core.indexed?.[i];
      return [column, path ? asText(valueAt(record, path)) : null];
    }),
  );

/** The searched texts, one below the other, so that no match spans two of them. */
export const searchTextOf = (core: AnyCore, record: object): string =>
  (core.search ?? [core.display])
    .flatMap((path) => valuesAt(record, path).map(asText))
    .join('\n');

const AT_ONCE = 2000;

async function fillColumns(tx: Queryable, core: AnyCore): Promise<void> {
  const columns = [...KEY_COLUMNS, 'search'];
  for (let last = -1, rows: { id: number; data: string }[]; ; last = rows.at(-1)!.id) {
    rows = await tx.query(`select id::int as id, data from records where collection = '${core.path}' and id > $1 order by id limit ${AT_ONCE}`, [last]);
    if (!rows.length) return;
    const filled = rows.map(({ id, data }) => {
      const record = JSON.parse(data) as object;
      return { id, ...keysOf(core, record), search: searchTextOf(core, record) };
    });
    await tx.query(
      `update records set ${columns.map((column) => `${column} = filled.${column}`).join(', ')}
       from jsonb_to_recordset($1::jsonb) as filled(id bigint, ${columns.map((column) => `${column} text`).join(', ')})
       where collection = '${core.path}' and records.id = filled.id`,
      [jsonText(filled)],
    );
  }
}

/** Fills the columns again where a declaration has changed since they were written. */
export async function prepareKeys(database: Database, cores: readonly AnyCore[]): Promise<void> {
  const known = new Map(
    (await database.query<{ collection: string; paths: string }>('select collection, paths from key_columns')).map(
      (row) => [row.collection, row.paths],
    ),
  );
  for (const core of cores) {
    const paths = JSON.stringify([core.indexed ?? [], core.search ?? [core.display]]);
    if (known.get(core.path) === paths) continue;
    await database.transaction(async (tx) => {
      await fillColumns(tx, core);
      await tx.query(
        `insert into key_columns values ($1, $2) on conflict (collection) do update set paths = excluded.paths`,
        [core.path, paths],
      );
    });
  }
}
