import { valueAt, valuesAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Database, SqlValue } from '../database/database.ts';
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
      const rows = await tx.query<{ id: number; data: string }>(
        `select id::int as id, data from records where collection = '${core.path}'`,
      );
      for (const { id, data } of rows) {
        const record = JSON.parse(data) as object;
        const keys = { ...keysOf(core, record), search: searchTextOf(core, record) };
        await tx.query(
          `update records set ${Object.keys(keys).map((name, i) => `${name} = $${i + 2}`).join(', ')} where collection = '${core.path}' and id = $1`,
          [id, ...Object.values(keys)],
        );
      }
      await tx.query(
        `insert into key_columns values ($1, $2) on conflict (collection) do update set paths = excluded.paths`,
        [core.path, paths],
      );
    });
  }
}
