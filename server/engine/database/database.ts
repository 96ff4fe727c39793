/** A value that SQL parameters take; objects travel as JSON text. */
export type SqlValue = string | number | boolean | Date | null | readonly (string | number)[];

/** PostgreSQL assumes disks on which single pages cost four times as much. On others it reads too much at a stretch. */
export const PAGE_COST = 1.1;

/** The best plan of these depends on their values. All others are planned once. */
export const SEARCHES = /\b(order by|group by|count|string_agg|json_agg)\b/;

/** PostgreSQL texts can't hold NUL characters. */
export const storable = (values: readonly SqlValue[]): SqlValue[] =>
  values.map((value) => {
    if (typeof value === 'string') return value.replaceAll('\0', '');
    return Array.isArray(value) ? (storable(value) as string[]) : value;
  });

export interface Queryable {
  /** Runs one statement. `jsonb` columns come back as JSON text, so that each caller parses only what it needs. */
  query<Row extends object>(sql: string, values?: readonly SqlValue[]): Promise<Row[]>;
}

/** Two transactions that wait for each other's locks, or have changed the same. One of them is rolled back. */
const COLLISIONS = ['40P01', '40001'];
export const isCollision = (error: unknown) => COLLISIONS.includes((error as { code?: string }).code ?? '');

/** After so many in a row a change is refused. */
export const MOST_COLLISIONS = 5;

/** Nobody can tell whether the change is stored. */
export class UnsureCommit extends Error {}

/** The same SQL runs on the embedded database and on a PostgreSQL server. */
export interface Database extends Queryable {
  /**
   * All or nothing: commits when `work` resolves, rolls back when it rejects. `unsure` is called when it takes long to
   * learn whether the commit came about.
   */
  transaction<T>(work: (tx: Queryable) => Promise<T>, unsure?: () => void): Promise<T>;
  /** How many transactions run at a time. The others wait, but nobody who only reads waits for these. */
  readonly mostTransactions: number;
  /** Runs statements that take no values, separated by semicolons. */
  execute(sql: string): Promise<void>;
  close(): Promise<void>;
}
