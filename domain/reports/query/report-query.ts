/** A text that starts with "$" names a parameter. */
export type Operand = string | number | boolean;

export type Test =
  | { readonly is: readonly Operand[] }
  | { readonly contains: Operand }
  | { readonly range: { readonly from?: Operand; readonly to?: Operand } }
  | { readonly not: Test }
  | { readonly set: true }
  | { readonly mine: true }
  | { readonly time: 'past' | 'future' }
  | { readonly days: readonly [number, number] };

/** `place` says where the part stands in the script, for messages. */
export type Match =
  | { readonly all: readonly Match[] }
  | { readonly any: readonly Match[] }
  | { readonly place: string; readonly path: string; readonly test: Test };

export const TOTALS = ['count', 'sum', 'average', 'distinct'] as const;
export const PERIODS = ['day', 'month', 'year'] as const;
export type Total = (typeof TOTALS)[number];
export type Period = (typeof PERIODS)[number];

export interface QueryColumn {
  readonly heading: string;
  readonly path: string;
  readonly total?: Total;
  readonly period?: Period;
  /** A reference that is stored as a bare id gives that id, not its name. */
  readonly raw?: boolean;
}

export interface ReportQuery {
  readonly tablename: string;
  readonly match: Match;
  readonly columns: readonly QueryColumn[];
  /** Whether rows stand for groups of records: those alike in all columns that are no totals. */
  readonly grouped: boolean;
  readonly sort: readonly { readonly column: number; readonly descending: boolean }[];
  readonly limit?: number;
}

export type QueryCell = string | number | boolean | null;

export interface QueryResult {
  readonly columns: string[];
  readonly rows: Record<string, QueryCell>[];
}

export class QueryFault extends Error {
  constructor(place: string, problem: string) {
    super(`${place.slice(0, 120)}: ${problem}`);
  }
}

export const parameterIn = (operand: unknown): string | undefined =>
  typeof operand === 'string' ? /^\$([^$].*)$/.exec(operand)?.[1] : undefined;
