import { valueAt, valuesAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { decoded } from '../../../domain/records/without-markup.ts';
import type { Database, Queryable, SqlValue } from '../database/database.ts';
import { jsonText } from '../database/json-text.ts';
import { announceIndex, COMMON_COLUMNS, KEY_COLUMNS } from '../database/schema.ts';
import { oncePer } from '../once-per.ts';
import { keyText, searchable, type KeyKind } from './key-text.ts';
import { jsonPath, type PathSql } from './conditions.ts';

const OWN_COLUMNS = ['_id', 'enterprise.enterprise_id'];

/** The column of each indexed path: those of all records, the declared ones, and those of `unique` while there is room. */
const columnsOf = oncePer((core: AnyCore): ReadonlyMap<string, string> => {
  const unique = core.unique ?? [];
  // The last path of a set tends to be the most selective one.
  const needed = [...(core.indexed ?? []), ...unique.flatMap((paths) => paths.slice(-1))];
  const paths = [...new Set([...needed, ...unique.flat()])].filter(
    (path) => !Object.hasOwn(COMMON_COLUMNS, path) && !OWN_COLUMNS.includes(path),
  );
  if (paths.slice(KEY_COLUMNS.length).some((path) => needed.includes(path)))
    throw new Error(`${core.path} has more than ${KEY_COLUMNS.length} indexed and unique paths`);
  const own = paths.slice(0, KEY_COLUMNS.length).map((path, i) => [path, KEY_COLUMNS[i]!] as const);
  return new Map<string, string>([...Object.entries(COMMON_COLUMNS), ...own]);
});

function kindOf(core: AnyCore, path: string): KeyKind {
  const top = core.fields?.[path.split('.')[0]!];
  if (path.endsWith('_id') && (top?.kind === 'list' || (top?.kind === 'reference' && top.many))) return 'ids';
  // A reference inside an object, or one whose id has another name.
  const holder = core.fields?.[path.replace(/\.[^.]+$/, '')];
  if (holder?.kind === 'reference' && holder.many && path.endsWith(`.${holder.id}`)) return 'ids';
  const kind = path === 'is_enabled' ? 'flag' : core.fields?.[path]?.kind;
  return kind === 'flag' || kind === 'number' ? kind : 'text';
}

const HOLDER = 'from records as holder';

/** Whether a statement also reads what other collections keep, which may change without a write to this one. */
export const readsHolders = ({ keptIn }: AnyCore, statement: string): boolean => !!keptIn && statement.includes(HOLDER);

/** A value that stands in the record of another collection. Statements read this one's as "records". */
function keptSql({ keptIn }: AnyCore, path: string): string | undefined {
  if (!keptIn?.fields.includes(path.split('.')[0]!)) return undefined;
  return `(select jsonb_path_query_first(holder.data, ${jsonPath(path)}) ${HOLDER}
    where holder.collection = '${keptIn.path}' and holder.id = (records.data ->> '${keptIn.by}')::bigint)`;
}

/** Where to look for a path's value; of a shared record, as the given enterprise has set it. */
export function pathsOf(core: AnyCore, seenBy?: number): PathSql {
  const found = columnsOf(core);
  const own: readonly string[] = seenBy === undefined ? [] : (core.perEnterprise ?? []);
  return {
    collection: core.path,
    column: (path) => (own.includes(path) ? undefined : found.get(path)),
    kind: (path) => kindOf(core, path),
    special: (path) =>
      own.includes(path)
        ? `coalesce(jsonb_path_query_first(data, '$.enterprises[*] ? (@.enterprise.enterprise_id == ${Number(seenBy)}).${path}'), data -> '${path}')`
        : keptSql(core, path),
  };
}

const asText = (value: unknown): string | null =>
  value === undefined || value === null
    ? null
    : (typeof value === 'object' ? JSON.stringify(value) : String(value)).toLowerCase();

export function keysOf(core: AnyCore, record: object): Record<string, SqlValue> {
  const keys: Record<string, SqlValue> = Object.fromEntries(KEY_COLUMNS.map((column) => [column, null]));
  for (const [path, column] of columnsOf(core)) {
    const kind = kindOf(core, path);
    const value = kind === 'ids' ? valuesAt(record, path).join() : valueAt(record, path);
    // A flag that was never set sorts beside "false", so that one range of the index holds all that are off.
    const text = asText(value) ?? (kind === 'flag' ? '' : null);
    keys[column] = text && keyText(kind, text);
  }
  return keys;
}

/** The searched texts joined by newlines, so that no match spans two of them. */
export function searchTextOf(core: AnyCore, record: object): string {
  const paths: readonly string[] = core.search ?? [core.display];
  const textsAt = (path: string) => valuesAt(record, path).map(asText);
  const texts = paths.flatMap((path) => {
    // People are looked for by their full name, so a first name is followed by its last name.
    const sibling = path.replace(/\bf_name$/, 'l_name');
    const lastNames = sibling !== path && paths.includes(sibling) ? textsAt(sibling) : [];
    return textsAt(path).map((text, i) => (lastNames[i] ? `${text} ${lastNames[i]}` : text));
  });
  // Some hold markup, which people search for what it says.
  return searchable(decoded(texts.join('\n')));
}

/** Part of a statement: writes those searched texts that have changed, since their index costs more than all others. */
export const updateTexts = ({ path }: AnyCore, given: string) =>
  `update search_texts as old set enterprise_id = ${given}.enterprise_id, search = ${given}.search
   from ${given} join records as before on before.collection = '${path}' and before.id = ${given}.id
   where old.collection = '${path}' and old.enterprise_id = before.enterprise_id and old.id = before.id
     and (old.enterprise_id <> ${given}.enterprise_id or old.search <> ${given}.search)`;

const AT_ONCE = 2000;

async function fillColumns(tx: Queryable, core: AnyCore): Promise<void> {
  const columns = [...Object.values(COMMON_COLUMNS), ...KEY_COLUMNS];
  for (let last = -1, rows: { id: number; enterprise_id: number; data: string }[]; ; last = rows.at(-1)!.id) {
    rows = await tx.query(
      `select id::int as id, enterprise_id::int as enterprise_id, data from records where collection = '${core.path}' and id > $1 order by id limit ${AT_ONCE}`,
      [last],
    );
    if (!rows.length) return;
    const filled = rows.map(({ data, ...row }) => {
      const record = JSON.parse(data) as object;
      return { ...row, ...keysOf(core, record), search: searchTextOf(core, record) };
    });
    await tx.query(
      `with filled as materialized (
         select * from jsonb_to_recordset($1::jsonb)
         as r(id bigint, enterprise_id bigint, search text, ${columns.map((column) => `${column} text`).join(', ')})
       ), texts as (${updateTexts(core, 'filled')})
       update records set ${columns.map((column) => `${column} = filled.${column}`).join(', ')}
       from filled where collection = '${core.path}' and records.id = filled.id
         and (${columns.map((column) => `records.${column}`).join()}) is distinct from (${columns.map((column) => `filled.${column}`).join()})`,
      [jsonText(filled)],
    );
  }
}

/** To be changed whenever `keyText` or `searchTextOf` writes the same values in another way. */
const SPELLING = 'flags of matches';

const layoutOf = (core: AnyCore) =>
  JSON.stringify([
    SPELLING,
    [...columnsOf(core)].map(([path, column]) => `${column} ${kindOf(core, path)} ${path}`),
    core.search ?? [core.display],
    ...(core.addedUp ? ['added up'] : []),
  ]);

/** Fills the columns again where a declaration has changed since they were written. */
export async function prepareKeys(database: Database, cores: readonly AnyCore[]): Promise<void> {
  const known = await database.query<{ collection: string; paths: string }>('select * from key_columns');
  const layouts = new Map(known.map((row) => [row.collection, row.paths]));
  const changed = new Map(
    cores.filter((core) => layouts.get(core.path) !== layoutOf(core)).map((core) => [core.path, core]),
  );
  if (!changed.size) return;
  const [old] = await database.query<{ records: number }>(
    'select count(*)::int as records from records where collection = any($1::text[])',
    [[...changed.keys()]],
  );
  announceIndex(old!.records);
  const refilled = await database.transaction(async (tx) => {
    const rows = await tx.query<{ collection: string; filled: boolean }>(
      `insert into key_columns select * from unnest($1::text[], $2::text[])
       on conflict (collection) do update set paths = excluded.paths
       returning collection, exists (select 1 from records where records.collection = key_columns.collection) as filled`,
      [[...changed.keys()], [...changed.values()].map(layoutOf)],
    );
    for (const { collection, filled } of rows) if (filled) await fillColumns(tx, changed.get(collection)!);
    for (const { path } of [...changed.values()].filter(({ addedUp }) => addedUp))
      await tx.query(
        `create index if not exists "records_of_${path}" on records (enterprise_id, enabled, ${KEY_COLUMNS.join(', ')})
         where collection = '${path}'`,
      );
    return rows.some(({ filled }) => filled);
  });
  // Until then the planner knows nothing of the new columns, and no count can stay in its index.
  if (refilled) await database.execute('vacuum analyze records, search_texts');
}
