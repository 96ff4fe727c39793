import type { QueryCell, QueryColumn, ReportQuery } from './report-query.ts';

/** What one record holds in a column. A path through a list gives several values. */
interface ColumnValues {
  readonly cells: readonly QueryCell[];
  /** Of the records that a reference names: two people of one name are two. */
  readonly ids?: readonly unknown[];
}
export type RecordValues = readonly ColumnValues[];

interface Group {
  readonly cells: readonly QueryCell[];
  readonly ids: readonly string[];
  readonly tallies: readonly Tally[];
}

/** Sums are kept in millionths, so that 0.1 and 0.2 make 0.3. */
const SCALE = 1_000_000;

class Tally {
  count = 0;
  /** Whole units and their fractions apart: together they would outgrow a number's exact range. */
  whole = 0;
  fraction = 0;
  different?: Set<QueryCell>;

  add({ total }: QueryColumn, values: readonly QueryCell[]): void {
    if (total === 'count') this.count++;
    else if (total === 'distinct') for (const value of values) (this.different ??= new Set()).add(value);
    else if (total)
      for (const number of values.map(Number).filter(Number.isFinite)) {
        this.count++;
        this.whole += Math.trunc(number);
        this.fraction += Math.round((number % 1) * SCALE);
      }
  }

  result({ total }: QueryColumn): QueryCell {
    const sum = Number((this.whole + this.fraction / SCALE).toFixed(6));
    if (total === 'average') return this.count ? Number((sum / this.count).toFixed(3)) : null;
    return total === 'sum' ? sum : total === 'count' ? this.count : (this.different?.size ?? 0);
  }
}

const cellOf = (values: readonly QueryCell[]): QueryCell =>
  values.length > 1 ? values.join(', ') : (values[0] ?? null);

const sortKey = (cell: QueryCell) =>
  typeof cell === 'string' ? cell.normalize('NFD').toLowerCase() : typeof cell === 'boolean' ? Number(cell) : cell;
type SortKey = ReturnType<typeof sortKey>;

/** Empty cells come first, then numbers, then texts. */
function compare(a: SortKey, b: SortKey): number {
  if (a === b) return 0;
  if (a === null || b === null) return a === null ? -1 : 1;
  if (typeof a !== typeof b) return typeof a === 'number' ? -1 : 1;
  return a < b ? -1 : 1;
}

/** Groups that read alike get the ids by which they differ. */
function toldApart(groups: readonly Group[]): readonly Group[] {
  const alike = Map.groupBy(groups, ({ cells }) => JSON.stringify(cells));
  return groups.map((group) => {
    const others = alike.get(JSON.stringify(group.cells))!;
    const differs = group.ids.map((id, i) => others.some(({ ids }) => ids[i] !== id));
    const cells = group.cells.map((cell, i) => (differs[i] ? `${cell ?? ''} (${group.ids[i]})`.trim() : cell));
    return { ...group, cells };
  });
}

/** Turns records, as they come, into a query's rows: grouped, sorted and limited. */
export class ResultRows {
  readonly #query: ReportQuery;
  readonly #groups = new Map<string, Group>();
  #rows: QueryCell[][] = [];

  constructor(query: ReportQuery) {
    this.#query = query;
    // Totals over everything make a row even when there are no records.
    if (query.columns.every(({ total }) => total)) this.#groupOf([]);
  }

  get size(): number {
    return this.#rows.length + this.#groups.size;
  }

  add(record: RecordValues): void {
    const { columns, grouped, limit } = this.#query;
    if (grouped) {
      const { tallies } = this.#groupOf(record);
      for (const [i, column] of columns.entries()) tallies[i]!.add(column, record[i]!.cells);
      return;
    }
    this.#rows.push(record.map(({ cells }) => cellOf(cells)));
    if (limit && this.#rows.length > 2 * limit) this.#rows = this.#ordered(this.#rows);
  }

  all(): QueryCell[][] {
    const { columns, grouped } = this.#query;
    if (!grouped) return this.#ordered(this.#rows);
    return this.#ordered(
      toldApart([...this.#groups.values()]).map(({ cells, tallies }) =>
        columns.map((column, i) => (column.total ? tallies[i]!.result(column) : cells[i]!)),
      ),
    );
  }

  #groupOf(record: RecordValues) {
    const { columns } = this.#query;
    const cells = columns.map(({ total }, i) => (total ? null : cellOf(record[i]!.cells)));
    const ids = columns.map(({ total }, i) => (total ? '' : (record[i]!.ids ?? []).join(', ')));
    const key = JSON.stringify(cells.map((cell, i) => (ids[i] ? { id: ids[i] } : cell)));
    if (!this.#groups.has(key)) this.#groups.set(key, { cells, ids, tallies: cells.map(() => new Tally()) });
    return this.#groups.get(key)!;
  }

  #ordered(rows: QueryCell[][]): QueryCell[][] {
    const { sort, limit } = this.#query;
    if (!sort.length) return rows.slice(0, limit);
    const keyed = rows.map((row) => ({ row, keys: sort.map(({ column }) => sortKey(row[column]!)) }));
    keyed.sort((a, b) => {
      for (let i = 0; i < sort.length; i++) {
        const order = compare(a.keys[i]!, b.keys[i]!);
        if (order) return sort[i]!.descending ? -order : order;
      }
      return 0;
    });
    return keyed.slice(0, limit).map(({ row }) => row);
  }
}
