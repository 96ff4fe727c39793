import type { AnyCore, CoreOf } from '../../../domain/records/record-core.ts';
import type { PersonRef, StoredRecord, TenantRecord } from '../../../domain/records/references.ts';
import type { Queryable, SqlValue } from '../database/database.ts';
import { jsonText } from '../database/json-text.ts';
import { conditionSql, isIndexed, jsonPath, SqlValues, type Condition, type PathSql } from './conditions.ts';
import { keysOf, pathsOf, searchTextOf } from './record-keys.ts';

export interface Page {
  /** "path$1" or "path$-1". */
  readonly sort?: string;
  readonly skip?: number;
  readonly limit?: number;
  /** The enterprise whose settings of shared records count. */
  readonly seenBy?: number;
}

export type Stored<T> = T & Pick<StoredRecord, '_id' | 'createdAt' | 'updatedAt'>;

/** Whom the store tells about each record that was written. */
export type WriteListener = (collection: string, enterpriseId: number) => void;

/** The enterprise that a record belongs to; 0 is the platform. */
export const enterpriseIdOf = (record: object) => Number((record as Partial<TenantRecord>).enterprise?.enterprise_id ?? 0);

const column = (path: string, paths: PathSql) =>
  path === '_id' || path === 'createdAt' ? 'id' : path === 'enterprise.enterprise_id' ? 'enterprise_id' : paths.column(path);

/** Records without a value come before all others, the other way round after them. */
function orderSql(sort: string, core: AnyCore, paths: PathSql): string {
  const [path, order] = sort.split('$') as [string, string?];
  const down = order === '-1';
  const direction = down ? 'desc' : 'asc';
  const by = (value: string) => `${value} ${down ? 'desc nulls last' : 'asc nulls first'}`;
  const known = column(path, paths);
  if (known === 'id') return `id ${direction}`;
  const isNumber = core.fields?.[path]?.kind === 'number';
  if (known) return `${by(isNumber ? `sort_number(to_jsonb(${known}))` : known)}, id ${direction}`;
  const value = paths.special?.(path) ?? `jsonb_path_query_first(data, ${jsonPath(path)})`;
  return `${by(`sort_number(${value})`)}, ${by(`sort_text(${value})`)}, id ${direction}`;
}

/**
 * The stored records, inside one transaction. It writes what it is given: rights, rules and the hooks of a collection
 * belong to whoever calls it.
 */
export class Records {
  readonly #tx: Queryable;
  readonly #now: string;
  readonly #author?: PersonRef;
  readonly #written: WriteListener;

  constructor(tx: Queryable, now: Date, author: PersonRef | undefined, written: WriteListener) {
    this.#tx = tx;
    this.#now = now.toISOString();
    this.#author = author;
    this.#written = written;
  }

  async get<T extends object = StoredRecord>(core: CoreOf<T>, id: number): Promise<Stored<T> | undefined> {
    return this.#read(core, id, '');
  }

  /** For a change: who else wants to change the record waits for the end of this transaction. */
  async hold<T extends object = StoredRecord>(core: CoreOf<T>, id: number): Promise<Stored<T> | undefined> {
    return this.#read(core, id, ' for update');
  }

  async find<T extends object = StoredRecord>(core: CoreOf<T>, condition: Condition = { all: [] }, page: Page = {}): Promise<Stored<T>[]> {
    const sql = new SqlValues();
    const paths = pathsOf(core, page.seenBy);
    const where = conditionSql(condition, paths, sql);
    const limit = page.limit === undefined ? '' : ` limit ${Math.trunc(page.limit)} offset ${Math.trunc(page.skip ?? 0)}`;
    const rows = await this.#tx.query<{ data: string }>(
      `select data from records where collection = '${core.path}' and ${where} order by ${orderSql(page.sort ?? '_id$1', core, paths)}${limit}`,
      sql.values,
    );
    return rows.map((row) => JSON.parse(row.data) as Stored<T>);
  }

  async first<T extends object = StoredRecord>(core: CoreOf<T>, condition: Condition, sort?: string): Promise<Stored<T> | undefined> {
    return (await this.find(core, condition, { sort, limit: 1 }))[0];
  }

  /** How many records meet the condition, and how many of these meet each of the named ones. */
  async count<Name extends string = never>(
    core: AnyCore,
    condition: Condition,
    parts: Readonly<Record<Name, Condition>> = {} as Record<Name, Condition>,
    seenBy?: number,
  ): Promise<{ total: number } & Record<Name, number>> {
    const sql = new SqlValues();
    const paths = pathsOf(core, seenBy);
    const names = Object.keys(parts) as Name[];
    const where = () => `from records where collection = '${core.path}' and ${conditionSql(condition, paths, sql)}`;
    // Counting in an index takes far less time than reading all records once.
    const columns = names.map((name, i) => {
      const inIndex = isIndexed({ all: [condition, parts[name]] }, paths);
      const start = inIndex ? `(select count(*)::int ${where()} and ` : 'count(*) filter (where ';
      return `${start}${conditionSql(parts[name], paths, sql)})${inIndex ? '' : '::int'} as c${i}`;
    });
    const [row] = await this.#tx.query<Record<string, number>>(
      `select ${['count(*)::int as total', ...columns].join(', ')} ${where()}`,
      sql.values,
    );
    return { total: row!['total'], ...Object.fromEntries(names.map((name, i) => [name, row![`c${i}`]])) } as never;
  }

  async insert<T extends object = StoredRecord>(core: CoreOf<T>, record: Partial<T> & { _id?: number }): Promise<Stored<T>> {
    const stored = this.#stamped<T>(record, record._id ?? (await this.nextId()));
    const values = this.#columns(core, stored);
    const names = Object.keys(values);
    await this.#tx.query(
      `insert into records (collection, id, ${names.join(', ')}) values ('${core.path}', $1, ${names.map((_, i) => `$${i + 2}`).join(', ')})`,
      [stored._id, ...Object.values(values)],
    );
    this.#written(core.path, Number(values['enterprise_id']));
    return stored;
  }

  /** Any number of records in one statement. */
  async insertAll<T extends object = StoredRecord>(core: CoreOf<T>, records: readonly (Partial<T> & { _id: number })[]): Promise<Stored<T>[]> {
    const all = records.map((record) => this.#stamped<T>(record, record._id));
    const rows = all.map((stored) => ({ id: stored._id, ...this.#columns(core, stored), data: stored }) as Record<string, unknown>);
    const names = Object.keys(rows[0] ?? {});
    if (!names.length) return [];
    const typeOf = (name: string) => (name === 'data' ? 'jsonb' : name.endsWith('id') ? 'bigint' : 'text');
    await this.#tx.query(
      `insert into records (collection, ${names.join(', ')}) select '${core.path}', ${names.join(', ')}
       from jsonb_to_recordset($1::jsonb) as r(${names.map((name) => `${name} ${typeOf(name)}`).join(', ')})`,
      [jsonText(rows)],
    );
    for (const owner of new Set(rows.map((row) => Number(row['enterprise_id'])))) this.#written(core.path, owner);
    return all;
  }

  /** Replaces the top-level fields that `changes` names and keeps the others; `undefined` removes a field. */
  async update<T extends object = StoredRecord>(core: CoreOf<T>, id: number, changes: Partial<T>): Promise<Stored<T>> {
    const before = await this.hold(core, id);
    if (!before) throw new Error(`No record ${id} in ${core.path}`);
    const stored = { ...before, updated_by: this.#author, ...changes, _id: before._id, updatedAt: this.#now } as Stored<T>;
    const values = this.#columns(core, stored);
    await this.#tx.query(
      `update records set ${Object.keys(values).map((name, i) => `${name} = $${i + 2}`).join(', ')} where collection = '${core.path}' and id = $1`,
      [id, ...Object.values(values)],
    );
    for (const record of [before, stored]) this.#written(core.path, enterpriseIdOf(record));
    return stored;
  }

  async remove(core: AnyCore, id: number): Promise<void> {
    const rows = await this.#tx.query<{ enterprise_id: number }>(
      `delete from records where collection = '${core.path}' and id = $1 returning enterprise_id`,
      [id],
    );
    for (const row of rows) this.#written(core.path, Number(row.enterprise_id));
  }

  async nextId(): Promise<number> {
    const [row] = await this.#tx.query<{ id: number }>(`select nextval('record_ids')::int as id`);
    return row!.id;
  }

  #stamped<T>(record: Partial<T>, id: number): Stored<T> {
    const stamp = { createdAt: this.#now, updatedAt: this.#now, created_by: this.#author, updated_by: this.#author };
    return { ...stamp, ...record, _id: id } as unknown as Stored<T>;
  }

  async #read<T extends object = StoredRecord>(core: CoreOf<T>, id: number, lock: string): Promise<Stored<T> | undefined> {
    const [row] = await this.#tx.query<{ data: string }>(
      `select data from records where collection = '${core.path}' and id = $1${lock}`,
      [id],
    );
    return row && (JSON.parse(row.data) as Stored<T>);
  }

  #columns(core: AnyCore, record: object): Record<string, SqlValue> {
    return {
      enterprise_id: enterpriseIdOf(record),
      updated_at: (record as StoredRecord).updatedAt.toLowerCase(),
      ...keysOf(core, record),
      search: searchTextOf(core, record),
      data: jsonText(record),
    };
  }
}
