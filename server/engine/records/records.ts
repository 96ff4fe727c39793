import { setImmediate as nextTurn } from 'node:timers/promises';
import { reopened } from '../../../domain/records/decided.ts';
import type { AnyCore, CoreOf } from '../../../domain/records/record-core.ts';
import type { PersonRef, StoredRecord, TenantRecord } from '../../../domain/records/references.ts';
import type { Queryable, SqlValue } from '../database/database.ts';
import { jsonText } from '../database/json-text.ts';
import {
  conditionSql,
  isIndexed,
  isInTexts,
  jsonPath,
  ownersIn,
  searches,
  SqlValues,
  type Condition,
  type PathSql,
} from './conditions.ts';
import { moveCounters } from './counters.ts';
import { nextNumbers } from './numbers.ts';
import type { OwnChanges } from './own-changes.ts';
import { PIECE, PIECE_BYTES } from './pieces.ts';
import type { ReadCache } from './read-cache.ts';
import { keysOf, pathsOf, readsHolders, searchTextOf, updateTexts } from './record-keys.ts';

export interface Page {
  /** "path$1" or "path$-1". */
  readonly sort?: string;
  readonly skip?: number;
  readonly limit?: number;
  /** The enterprise whose settings of shared records count. */
  readonly seenBy?: number;
}

export type Stored<T> = T & Pick<StoredRecord, '_id' | 'createdAt' | 'updatedAt'>;

/** Notified of each written record; `quietly` when only who reads it again may notice. */
export type WriteListener = (collection: string, enterpriseId: number, quietly?: boolean) => void;

/** The enterprise that a record belongs to; 0 is the platform. */
export const enterpriseIdOf = (record: object) =>
  Number((record as Partial<TenantRecord>).enterprise?.enterprise_id ?? 0);

/** The enterprises that see a change: the owner, or those whose own settings of a shared record were all that changed. */
function affectedBy(changes: object, before: object, after: object): number[] {
  const settings = (record: object) => (record as { enterprises?: object[] }).enterprises ?? [];
  const fields = Object.keys(changes).filter((name) => name !== 'updated_by');
  if (fields.join() !== 'enterprises') return [before, after].map(enterpriseIdOf);
  const [old, fresh] = [new Set(settings(before)), new Set(settings(after))];
  return [...old, ...fresh].filter((entry) => old.has(entry) !== fresh.has(entry)).map(enterpriseIdOf);
}

const column = (path: string, paths: PathSql) =>
  path === '_id' ? 'id' : path === 'enterprise.enterprise_id' ? 'enterprise_id' : paths.column(path);

const OTHER_NAME: Readonly<Record<string, string>> = { f_name: 'l_name', l_name: 'f_name' };

interface Order {
  readonly by: readonly { value: string; direction: string }[];
  /** The values that must be read in each record. `by` uses the keys made of them, the first one as "key0". */
  readonly opened: readonly string[];
}

/**
 * What to order by. Records without a value come before all others, the other way round after them. People who share one
 * of their names follow each other by the other one.
 */
function orderOf(sort: string, paths: PathSql): Order {
  const [path, order] = sort.split('$') as [string, string?];
  const down = order === '-1';
  const id = { value: 'id', direction: down ? 'desc' : 'asc' };
  const inOrder = (value: string) => ({ value, direction: down ? 'desc nulls last' : 'asc nulls first' });
  const opened: string[] = [];
  const keysAt = (path: string) => {
    const known = column(path, paths);
    if (known) return [known];
    const name = `key${opened.length}`;
    opened.push(paths.special?.(path) ?? `jsonb_path_query_first(data, ${jsonPath(path)})`);
    return [`sort_number(${name})`, `sort_text(${name})`];
  };
  if (path === '_id') return { by: [id], opened };
  const other = path.replace(/\b[fl]_name$/, (name) => OTHER_NAME[name]!);
  const values = [...keysAt(path), ...(other === path ? [] : keysAt(other).slice(-1))];
  return { by: [...values.map(inOrder), id], opened };
}

/** Records to select from. The inner queries read each value and make its key once, instead of at each use. */
function recordsWith({ opened }: Order, where: string): string {
  if (!opened.length) return `records where ${where}`;
  const values = opened.map((value, i) => `${value} as value${i}`);
  const keys = opened.map((_, i) => `sort_key(value${i}) as key${i}`);
  return `(select *, ${keys.join(', ')} from (
    select *, ${values.join(', ')} from records where ${where} offset 0) as opened offset 0) as records`;
}

const orderSql = ({ by }: Order) => by.map(({ value, direction }) => `${value} ${direction}`).join(', ');

const limitSql = ({ limit, skip = 0 }: Page) =>
  limit === undefined ? '' : ` limit ${Math.trunc(limit)} offset ${Math.trunc(skip)}`;

type LimitedPage = Page & { readonly limit: number };

interface Beginning<T> {
  readonly rows: Stored<T>[];
  readonly isLast: boolean;
}

interface Found {
  readonly data: string;
}

/** A statement that finds records, with these of their columns. */
type FindSql = (columns: string) => string;

/** The first ones of the records found, for as long as they are no longer than a piece: there is always one. */
const pieceSql = (found: FindSql) =>
  `select data, so_far, so_far >= ${PIECE_BYTES} as "isFull" from (
     select *, sum(size) over (rows unbounded preceding) as so_far from (
       select *, pg_column_size(data) as size from (${found('id, data')}) as found) as sized) as added
   where so_far - size < ${PIECE_BYTES} order by so_far`;

/** The column definitions with which a statement reads many records from one value. */
const recordSetOf = (names: readonly string[]) =>
  names.map((name) => `${name} ${name === 'data' ? 'jsonb' : name.endsWith('id') ? 'bigint' : 'text'}`).join(', ');

/** More would fill the memory. */
const MOST_IN_STATEMENT = 1000;

/** The record store within one transaction. It applies no rights, rules or hooks; those are the caller's job. */
export class Records {
  readonly #tx: Queryable;
  readonly #now: string;
  readonly #author?: PersonRef;
  readonly #written: WriteListener;
  readonly #reads?: ReadCache;
  /** Only in transactions. */
  readonly #own?: OwnChanges;
  #mayLag = false;
  #characters = 0;
  /** The collections that have been written to. */
  readonly changed = new Set<string>();

  constructor(
    tx: Queryable,
    now: Date,
    author: PersonRef | undefined,
    written: WriteListener,
    reads?: ReadCache,
    own?: OwnChanges,
  ) {
    this.#reads = reads;
    this.#own = own;
    this.#tx = tx;
    this.#now = now.toISOString();
    this.#author = author;
    this.#written = (collection, enterpriseId, quietly) => {
      if (!quietly) this.changed.add(collection);
      written(collection, enterpriseId, quietly);
    };
  }

  /** The same store, sending its statements another way into the same transaction. */
  through(tx: Queryable): Records {
    this.#own?.keepNothing();
    return new Records(tx, new Date(this.#now), this.#author, this.#written, undefined, this.#own);
  }

  /**
   * The same store, for what a transaction neither changes nor decides by its locks: who is in a group, or what a code is
   * called. That is rarely read twice; a change that is being committed at this moment may be missed.
   */
  get settled(): Records {
    const settled = new Records(this.#tx, new Date(this.#now), this.#author, this.#written, this.#reads, this.#own);
    settled.#mayLag = true;
    return settled;
  }

  /** How long all the lists are that it has read. */
  get charactersListed(): number {
    return this.#characters;
  }

  #parsed<T extends object>(data: string): Stored<T> {
    this.#characters += data.length;
    return JSON.parse(data) as Stored<T>;
  }

  async #parsedAll<T extends object>(found: readonly Found[]): Promise<Stored<T>[]> {
    const parsed: Stored<T>[] = [];
    let bytes = 0;
    for (const { data } of found) {
      parsed.push(this.#parsed<T>(data));
      bytes += data.length;
      if (bytes < PIECE_BYTES) continue;
      bytes = 0;
      await nextTurn();
    }
    return parsed;
  }

  async get<T extends object = StoredRecord>(core: CoreOf<T>, id: number): Promise<Stored<T> | undefined> {
    return this.#read(core, id, '');
  }

  /** Reads and locks the record until the end of the transaction. */
  async hold<T extends object = StoredRecord>(core: CoreOf<T>, id: number): Promise<Stored<T> | undefined> {
    return this.#read(core, id, ' for update');
  }

  async find<T extends object = StoredRecord>(
    core: CoreOf<T>,
    condition: Condition = { all: [] },
    page: Page = {},
  ): Promise<Stored<T>[]> {
    return this.#parsedAll<T>(await this.#found(core, condition, page));
  }

  #found<Row extends object = Found>(
    core: AnyCore,
    condition: Condition,
    page: Page,
    partOf = (found: FindSql) => found('data'),
  ): Promise<Row[]> {
    const sql = new SqlValues();
    const paths = pathsOf(core, page.seenBy);
    const sorted = orderOf(page.sort ?? '_id$1', paths);
    const order = orderSql(sorted);
    const limit = limitSql(page);
    const inTexts = limit !== '' && /^id \w+$/.test(order) && searches(condition) && isInTexts(condition);
    const where = `collection = '${core.path}' and ${conditionSql(condition, { ...paths, inTexts }, sql)}`;
    const found = (columns: string) =>
      inTexts
        ? `select ${columns} from (select id from search_texts where ${where} order by ${order}${limit}) as shown
           join records using (id) where collection = '${core.path}' order by ${order}`
        : `select ${columns} from ${recordsWith(sorted, where)} order by ${order}${limit}`;
    return this.#rows<Row>(core, condition, partOf(found), sql.values);
  }

  /**
   * Goes through a page of the records that meet the condition, a few at a time: they may be too many and too long to be in
   * the memory at once, and everybody else is answered in between. Its beginning may have been read before.
   */
  async *pieces<T extends object = StoredRecord>(
    core: CoreOf<T>,
    condition: Condition,
    page: LimitedPage,
    begun?: Beginning<T>,
  ): AsyncGenerator<Stored<T>[]> {
    let piece = begun ?? (await this.#beginning(core, condition, page));
    const isWhole = piece.isLast || piece.rows.length >= page.limit;
    let ids = isWhole ? [] : await this.ids(core, condition, page);
    for (;;) {
      yield piece.rows;
      const read = new Set(piece.rows.map(({ _id }) => _id));
      ids = ids.filter((id) => !read.has(id));
      if (!ids.length) return;
      const is = ids.slice(0, PIECE);
      await nextTurn();
      // Others go on writing, and the condition may say who sees a record.
      const wanted = { all: [{ path: '_id', is }, condition] };
      piece = await this.#beginning(core, wanted, { ...page, skip: 0, limit: is.length });
      if (piece.isLast) ids = ids.slice(is.length);
    }
  }

  async #beginning<T extends object>(core: CoreOf<T>, condition: Condition, page: LimitedPage): Promise<Beginning<T>> {
    const limit = Math.min(page.limit, PIECE);
    const found = await this.#found<Found & { isFull: boolean }>(core, condition, { ...page, limit }, pieceSql);
    const isLast = found.length < limit && !found.at(-1)?.isFull;
    return { rows: found.map(({ data }) => this.#parsed<T>(data)), isLast };
  }

  /** The beginning of a page, to go on with in pieces, and how many records meet the condition in all. */
  async page<T extends object = StoredRecord>(
    core: CoreOf<T>,
    condition: Condition,
    page: LimitedPage,
  ): Promise<Beginning<T> & { total: number }> {
    const { skip = 0, seenBy } = page;
    if (searches(condition)) {
      const sql = new SqlValues();
      const key = `search ${conditionSql(condition, pathsOf(core, seenBy), sql)}${JSON.stringify(sql.values)}`;
      let rows: Stored<T>[] | undefined;
      const search = async () => {
        const found = await this.#search(core, condition, page);
        rows = found.rows;
        return { total: found.total };
      };
      // The texts are gone through once for both, unless the total is known already.
      const { total } = await this.#counted(core, condition, key, search);
      rows ??= (await this.#beginning(core, condition, page)).rows;
      return { rows, isLast: skip + rows.length >= total!, total: total! };
    }
    const { rows, isLast } = await this.#beginning(core, condition, page);
    const isKnown = isLast && (rows.length > 0 || !skip);
    const total = isKnown ? skip + rows.length : (await this.count(core, condition, {}, seenBy)).total;
    return { rows, isLast, total };
  }

  async #search<T extends object>(
    core: CoreOf<T>,
    condition: Condition,
    { sort = '_id$1', skip = 0, limit, seenBy }: LimitedPage,
  ): Promise<{ rows: Stored<T>[]; total: number }> {
    const sql = new SqlValues();
    const paths = pathsOf(core, seenBy);
    const order = orderOf(sort, paths);
    const inTexts = order.by.length === 1 && isInTexts(condition);
    const where = `collection = '${core.path}' and ${conditionSql(condition, { ...paths, inTexts }, sql)}`;
    const keys = order.by.map(({ value }, i) => `${value} as s${i}`);
    const by = order.by.map(({ direction }, i) => `s${i} ${direction}`).join(', ');
    const shown = (columns: string) =>
      `select ${columns} from shown join records using (id) where collection = '${core.path}' order by ${by}`;
    const found = await this.#tx.query<{ total: number; data: string | null }>(
      `with found as materialized (
         select ${['id', ...keys].join(', ')} from ${inTexts ? `search_texts where ${where}` : recordsWith(order, where)}
       ), shown as (select * from found order by ${by} limit ${Math.min(limit, PIECE)} offset ${skip})
       select total, data from (select count(*)::int as total from found) as counted
       left join (${pieceSql(shown)}) as piece on true order by so_far`,
      sql.values,
    );
    const rows = found.flatMap(({ data }) => (data ? [this.#parsed<T>(data)] : []));
    return { rows, total: found[0]!.total };
  }

  /** Only the values at these paths, in no order: for adding up far more records than are worth reading whole. */
  async findValues<Row extends unknown[]>(
    core: AnyCore,
    condition: Condition,
    wanted: readonly string[],
  ): Promise<Row[]> {
    const sql = new SqlValues();
    const where = conditionSql(condition, pathsOf(core), sql);
    const values = wanted.map((path) => `whole #> ${sql.place(path.split('.'))}::text[]`);
    // The inner query unpacks each record once, instead of once for each path.
    const [row] = await this.#rows<{ found: string }>(
      core,
      condition,
      `select coalesce(json_agg(json_build_array(${values.join(', ')})), '[]')::text as found
       from (select data #> '{}' as whole from records where collection = '${core.path}' and ${where} offset 0) as matching`,
      sql.values,
    );
    return JSON.parse(row!.found) as Row[];
  }

  /** The highest number that the records that meet the condition have at the path. Other values there don't count. */
  async highest(core: AnyCore, condition: Condition, path: string): Promise<number | undefined> {
    const sql = new SqlValues();
    const where = conditionSql(condition, pathsOf(core), sql);
    const [row] = await this.#rows<{ highest: string | null }>(
      core,
      condition,
      `select max(case when jsonb_typeof(value) = 'number' then (value #>> '{}')::numeric end)::text as highest
       from (select data #> ${sql.place(path.split('.'))}::text[] as value from records
         where collection = '${core.path}' and ${where}) as matching`,
      sql.values,
    );
    return row?.highest ? Number(row.highest) : undefined;
  }

  /** The ids of the records that meet the condition, ascending where no other order is asked for. */
  async ids(core: AnyCore, condition: Condition, page: Page = {}): Promise<number[]> {
    const sql = new SqlValues();
    const paths = pathsOf(core, page.seenBy);
    const order = orderOf(page.sort ?? '_id$1', paths);
    const where = `collection = '${core.path}' and ${conditionSql(condition, paths, sql)}`;
    const [row] = await this.#rows<{ ids: string | null }>(
      core,
      condition,
      `select string_agg(id::text, ',') as ids from (
         select id from ${recordsWith(order, where)} order by ${orderSql(order)}${limitSql(page)}) as found`,
      sql.values,
    );
    return row?.ids?.split(',').map(Number) ?? [];
  }

  /** The ids at an indexed path of the records that meet the condition, found without opening them. */
  async idsAt(core: AnyCore, condition: Condition, path: string): Promise<readonly number[]> {
    const sql = new SqlValues();
    const paths = pathsOf(core);
    const [row] = await this.#rows<{ ids: string | null }>(
      core,
      condition,
      `select string_agg(${column(path, paths)!}, ',' order by id) as ids from records
       where collection = '${core.path}' and ${conditionSql(condition, paths, sql)}`,
      sql.values,
    );
    return [...new Set(row?.ids?.split(',').map(Number))];
  }

  async first<T extends object = StoredRecord>(
    core: CoreOf<T>,
    condition: Condition,
    sort?: string,
  ): Promise<Stored<T> | undefined> {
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
    const statement = `select ${['count(*)::int as total', ...columns].join(', ')} ${where()}`;
    const row = await this.#counted(core, condition, statement + JSON.stringify(sql.values), () =>
      this.#row(statement, sql),
    );
    return { total: row['total'], ...Object.fromEntries(names.map((name, i) => [name, row[`c${i}`]])) } as never;
  }

  /** How many different values the records that meet the condition have at the path. */
  async countValues(core: AnyCore, condition: Condition, path: string, seenBy?: number): Promise<number> {
    const sql = new SqlValues();
    const paths = pathsOf(core, seenBy);
    const value =
      column(path, paths) ?? `${paths.special?.(path) ?? `jsonb_path_query_first(data, ${jsonPath(path)})`} #>> '{}'`;
    const statement = `select sum(size)::int as total, count(*) filter (where value::text <> '')::int as different
       from (select ${value} as value, count(*) as size from records
       where collection = '${core.path}' and ${conditionSql(condition, paths, sql)} group by 1) as found`;
    const counts = await this.#counted(core, condition, statement + JSON.stringify(sql.values), () =>
      this.#row(statement, sql),
    );
    return counts['different']!;
  }

  async insert<T extends object = StoredRecord>(
    core: CoreOf<T>,
    record: Partial<T> & { _id?: number },
  ): Promise<Stored<T>> {
    const [numbered] = await this.#numbered(core, [record]);
    const draft = this.#stamped<T>(numbered!, record._id);
    const { data, ...keys } = this.#columns(core, draft);
    const names = Object.keys(keys);
    this.#own?.writeMany(core);
    const [row] = await this.#tx.query<{ id: number }>(
      `with given as materialized (select coalesce($1::bigint, nextval('record_ids')) as id),
         texts as (insert into search_texts select '${core.path}', $2::bigint, id, $3::text from given)
       insert into records (collection, id, enterprise_id, data, ${names.join(', ')})
       select '${core.path}', id, $2::bigint, $4::jsonb || jsonb_build_object('_id', id),
         ${names.map((_, i) => `$${i + 5}::text`).join(', ')} from given
       returning id::int as id`,
      [record._id ?? null, enterpriseIdOf(draft), searchTextOf(core, draft), data!, ...Object.values(keys)],
    );
    const stored = { ...draft, _id: row!.id };
    this.#written(core.path, enterpriseIdOf(stored));
    await moveCounters(this, core, [], [stored]);
    return stored;
  }

  /** Any number of records in one statement. */
  async insertAll<T extends object = StoredRecord>(
    core: CoreOf<T>,
    records: readonly (Partial<T> & { _id: number })[],
  ): Promise<Stored<T>[]> {
    if (!records.length) return [];
    const all = (await this.#numbered(core, records)).map((record) => this.#stamped<T>(record, record._id));
    const { names, rows, types } = this.#recordSet(core, all);
    this.#own?.writeMany(core);
    await this.#tx.query(
      `with given as materialized (select * from jsonb_to_recordset($1::jsonb) as r(${types})),
         texts as (insert into search_texts select '${core.path}', enterprise_id, id, search from given)
       insert into records (collection, ${names.join(', ')}) select '${core.path}', ${names.join(', ')} from given`,
      [rows],
    );
    for (const owner of new Set(all.map(enterpriseIdOf))) this.#written(core.path, owner);
    await moveCounters(this, core, [], all);
    return all;
  }

  /** Replaces the top-level fields that `changes` names and keeps the others; `undefined` removes a field. */
  async update<T extends object = StoredRecord>(core: CoreOf<T>, id: number, changes: Partial<T>): Promise<Stored<T>> {
    const before = await this.hold(core, id);
    if (!before) throw new Error(`No record ${id} in ${core.path}`);
    const stored = {
      ...before,
      updated_by: this.#author,
      ...this.#decidedAnew(core, before, changes),
      _id: before._id,
      updatedAt: this.#now,
    } as Stored<T>;
    await this.#replace(core, stored);
    for (const id of affectedBy(changes, before, stored)) this.#written(core.path, id);
    await moveCounters(this, core, [before], [stored]);
    return stored;
  }

  /** Like `update` for any number of records, by id, in two statements. */
  async updateAll<T extends object = StoredRecord>(
    core: CoreOf<T>,
    changes: ReadonlyMap<number, Partial<T>>,
  ): Promise<void> {
    if (changes.size)
      await this.changeAll(core, { path: '_id', is: [...changes.keys()] }, (record) =>
        this.#decidedAnew(core, record, changes.get(record._id)!),
      );
  }

  /** The changes, and what they take back of the decisions about the record. */
  #decidedAnew<T extends object>(core: CoreOf<T>, before: Stored<T>, changes: Partial<T>): Partial<T> {
    const change = { before: before as T, by: this.#author, at: new Date(this.#now) };
    return { ...changes, ...reopened<T>(core, { ...before, ...changes }, change) };
  }

  /**
   * Asks for each record that meets the condition what to change, and gives those that are changed, before and after. It is
   * for copies and the like, about which nobody decides.
   */
  async changeAll<T extends object = StoredRecord>(
    core: CoreOf<T>,
    condition: Condition,
    changesOf: (record: Stored<T>) => Partial<T> | undefined,
  ): Promise<[before: Stored<T>, after: Stored<T>][]> {
    const sql = new SqlValues();
    // Always locked in the same order, so that two writers can't wait for each other.
    const rows = await this.#tx.query<{ data: string }>(
      `select data from records where collection = '${core.path}' and ${conditionSql(condition, pathsOf(core), sql)}
       order by id for update`,
      sql.values,
    );
    const changed = rows.flatMap((row) => {
      const before = JSON.parse(row.data) as Stored<T>;
      const changes = changesOf(before);
      const stamps = { _id: before._id, updatedAt: this.#now };
      return changes
        ? [{ before, changes, after: { ...before, updated_by: this.#author, ...changes, ...stamps } }]
        : [];
    });
    this.#own?.writeMany(core);
    for (let i = 0; i < changed.length; i += MOST_IN_STATEMENT) {
      const some = changed.slice(i, i + MOST_IN_STATEMENT).map(({ after }) => after);
      const { names, rows: values, types } = this.#recordSet(core, some);
      await this.#tx.query(
        `with given as materialized (select * from jsonb_to_recordset($1::jsonb) as r(${types})),
           texts as (${updateTexts(core, 'given')})
         update records set ${names.map((name) => `${name} = given.${name}`).join(', ')}
         from given where collection = '${core.path}' and records.id = given.id`,
        [values],
      );
    }
    for (const { before, changes, after } of changed)
      for (const id of affectedBy(changes, before, after)) this.#written(core.path, id);
    const pairs = changed.map(({ before, after }): [Stored<T>, Stored<T>] => [before, after]);
    await moveCounters(
      this,
      core,
      pairs.map(([before]) => before),
      pairs.map(([, after]) => after),
    );
    return pairs;
  }

  /** For what other records add up to: lists and caches learn of it, but nobody has edited the record. */
  async recount(core: AnyCore, id: number, sums: object): Promise<void> {
    const before = await this.hold(core, id);
    if (!before) return;
    // A form that was opened before would send the old sum, where people can correct it.
    const isEntered = Object.keys(sums).some((name) => core.fields?.[name] && core.fields[name].owned !== true);
    await this.#replace(core, { ...before, ...sums, ...(isEntered && { updatedAt: this.#now }) });
    this.#written(core.path, enterpriseIdOf(before));
  }

  /** For bookkeeping that no list, published file or cache shows: the record keeps its stamps and nobody is told. */
  async updateQuietly<T extends object>(core: CoreOf<T>, id: number, changes: Partial<T>): Promise<void> {
    const before = await this.hold(core, id);
    if (!before) throw new Error(`No record ${id} in ${core.path}`);
    await this.#replace(core, { ...before, ...changes });
    this.#written(core.path, enterpriseIdOf(before), true);
  }

  /** Sets a flag that is neither indexed nor counted on any number of records, in one statement. They keep their stamps. */
  async flagAll(core: AnyCore, enterpriseId: number, condition: Condition, flag: string, on: boolean): Promise<void> {
    const sql = new SqlValues();
    const where = conditionSql(
      { all: [{ path: 'enterprise.enterprise_id', is: enterpriseId }, condition] },
      pathsOf(core),
      sql,
    );
    this.#own?.writeMany(core);
    await this.#tx.query(
      `update records set data = data || $${sql.values.length + 1}::jsonb where collection = '${core.path}' and ${where}`,
      [...sql.values, jsonText({ [flag]: on })],
    );
    this.#written(core.path, enterpriseId);
  }

  async remove(core: AnyCore, id: number): Promise<void> {
    await this.removeAll(core as AnyCore & CoreOf<StoredRecord>, { path: '_id', is: id });
  }

  /** Removes all records that meet the condition, in one statement, and gives what they held. */
  async removeAll<T extends object = StoredRecord>(core: CoreOf<T>, condition: Condition): Promise<Stored<T>[]> {
    const sql = new SqlValues();
    const where = `collection = '${core.path}' and ${conditionSql(condition, pathsOf(core), sql)}`;
    this.#own?.writeMany(core);
    const rows = await this.#tx.query<{ enterprise_id: number; data: string }>(
      `with held as materialized (select id from records where ${where} order by id for update),
         gone as (
           delete from records where collection = '${core.path}' and id in (select id from held)
           returning id, enterprise_id, data
         ),
         texts as (delete from search_texts as old using gone
                   where old.collection = '${core.path}' and old.enterprise_id = gone.enterprise_id and old.id = gone.id)
       select enterprise_id, data from gone order by id`,
      sql.values,
    );
    for (const owner of new Set(rows.map((row) => Number(row.enterprise_id)))) this.#written(core.path, owner);
    const removed = rows.map((row) => JSON.parse(row.data) as Stored<T>);
    await moveCounters(this, core, removed, []);
    return removed;
  }

  async nextId(): Promise<number> {
    const [row] = await this.#tx.query<{ id: number }>(`select nextval('record_ids')::int as id`);
    return row!.id;
  }

  async nextIds(count: number): Promise<number[]> {
    if (!count) return [];
    const statement = `select nextval('record_ids')::int as id from generate_series(1, $1::int)`;
    return (await this.#tx.query<{ id: number }>(statement, [count])).map((row) => row.id);
  }

  async #numbered<R extends object>(core: AnyCore, records: readonly R[]): Promise<R[]> {
    if (!core.numbered) return [...records];
    const numbers = new Map<object, object>();
    for (const [owner, own] of Map.groupBy(records, enterpriseIdOf))
      for (const [i, next] of (await nextNumbers(this.#tx, core, own, owner)).entries()) numbers.set(own[i]!, next);
    return records.map((record) => ({ ...record, ...numbers.get(record) }));
  }

  #stamped<T>(record: Partial<T>, id: number | undefined): Stored<T> {
    const stamp = { createdAt: this.#now, updatedAt: this.#now, created_by: this.#author, updated_by: this.#author };
    return { ...stamp, ...record, _id: id } as unknown as Stored<T>;
  }

  async #read<T extends object = StoredRecord>(
    core: CoreOf<T>,
    id: number,
    lock: string,
  ): Promise<Stored<T> | undefined> {
    // Many ids come from outside, where anything may stand for one, also its digits as a text.
    if (!/^\d{1,15}$/.test(String(id))) return undefined;
    const known = this.#own?.get(core, id);
    if (known) return JSON.parse(known) as Stored<T>;
    const statement = `select data from records where collection = '${core.path}' and id = $1${lock}`;
    const [row] = await this.#rows<{ data: string }>(core, undefined, statement, [Number(id)]);
    if (row && lock) this.#own?.hold(core, id, row.data);
    return row && (JSON.parse(row.data) as Stored<T>);
  }

  async #row(statement: string, { values }: SqlValues): Promise<Record<string, number>> {
    return (await this.#tx.query<Record<string, number>>(statement, values))[0]!;
  }

  #counted(core: AnyCore, condition: Condition, key: string, count: () => Promise<Record<string, number>>) {
    return this.#cached(core, condition, key, count);
  }

  #cached<T>(core: AnyCore, condition: Condition | undefined, key: string, read: () => Promise<T>): Promise<T> {
    const mayKeep = !this.#own || (this.#mayLag && !this.#own.hasWritten(core));
    if (!this.#reads || !mayKeep || readsHolders(core, key)) return read();
    return this.#reads.get(core.path, condition && ownersIn(condition), key, read, !this.#own);
  }

  #rows<Row extends object>(
    core: AnyCore,
    condition: Condition | undefined,
    statement: string,
    values: readonly SqlValue[],
  ): Promise<Row[]> {
    const key = statement + JSON.stringify(values);
    return this.#cached(core, condition, key, () => this.#tx.query<Row>(statement, values));
  }

  async #replace(core: AnyCore, stored: { _id: number }): Promise<void> {
    const values = this.#columns(core, stored);
    this.#own?.write(core, stored._id, values['data'] as string);
    const columns = Object.keys(values).map((name, i) => `${name} = $${i + 4}`);
    await this.#tx.query(
      `with given as (select $1::bigint as id, $2::bigint as enterprise_id, $3::text as search),
         texts as (${updateTexts(core, 'given')})
       update records set enterprise_id = $2, ${columns.join(', ')} where collection = '${core.path}' and id = $1`,
      [stored._id, enterpriseIdOf(stored), searchTextOf(core, stored), ...Object.values(values)],
    );
  }

  #columns(core: AnyCore, record: object): Record<string, SqlValue> {
    return { ...keysOf(core, record), data: jsonText(record) };
  }

  /** Many records as one value, with the columns that they fill. */
  #recordSet(core: AnyCore, records: readonly { _id: number }[]) {
    const names = ['id', 'enterprise_id', ...Object.keys(keysOf(core, {})), 'data'];
    const rows = records.map((one) => ({
      id: one._id,
      enterprise_id: enterpriseIdOf(one),
      ...keysOf(core, one),
      data: one,
      search: searchTextOf(core, one),
    }));
    return { names, rows: jsonText(rows), types: recordSetOf([...names, 'search']) };
  }
}
