import { readNumber } from '../../../domain/records/written-number.ts';

export interface GridColumn<Row> {
  /** A dotted path into the row. */
  readonly field: string;
  /** A translation key, or a text. */
  readonly header: string;
  /** Stays in place beside the row's name. Frozen columns come first. */
  readonly frozen?: boolean;
  /** In pixels. */
  readonly width?: number;
  /** Of the cells, such as "text-end". */
  readonly class?: string;
  /** While the grid is only read. */
  readonly sortable?: boolean;
  /** A closed card shows it. */
  readonly leading?: boolean;
  readonly locked?: boolean | ((row: Row) => boolean);
  /** The phone's keyboard. */
  readonly inputMode?: 'decimal' | 'numeric' | 'text';
  /** Of a `multiline` text. A longer one is marked, not cut. */
  readonly maxLength?: number;
  /** A text that grows with its lines; Shift+Enter starts a new one. */
  readonly multiline?: boolean;
  /** Makes the open cells drop-downs. The cell's text is the chosen `ID`. */
  readonly options?: readonly { readonly ID: number | string; readonly NAME: string }[];
  /** Which of the `options` the row's drop-down offers; all, unless said. */
  readonly isOffered?: (row: Row, id: number | string) => boolean;
  /** The row's drop-down offers no empty choice. */
  readonly needsChoice?: (row: Row) => boolean;
  /** Marks a cell whose text can't be taken. */
  readonly isFaulty?: (row: Row) => boolean;
}

/** The first column: whom or what a row is about. */
export interface RowHead<Row> {
  readonly header: string;
  /** Tells the rows apart, whatever their order. */
  key(row: Row): string | number;
  name(row: Row): string;
  note?(row: Row): string | undefined;
  /** Without an `id`, the colour behind the initials follows the row's position. */
  avatar?(row: Row): { readonly picture?: string };
}

export interface CellChange<Row> {
  readonly row: Row;
  readonly field: string;
  readonly value: string;
}

export interface Cell {
  readonly row: number;
  readonly column: number;
}
export type Move = 'up' | 'down' | 'left' | 'right' | 'next' | 'previous';

/** The nearest open cell in a direction. `next` and `previous` run down the columns, one after the other. */
export function cellAfter(from: Cell, move: Move, open: readonly (readonly boolean[])[]): Cell | undefined {
  const columns = (open[0] ?? []).map((_, column) => open.map((_cells, row) => ({ row, column })));
  const line = columns
    .flat()
    .filter(({ row }) => row === from.row || (move !== 'left' && move !== 'right'))
    .filter(({ column }) => column === from.column || (move !== 'up' && move !== 'down'));
  if (move === 'up' || move === 'left' || move === 'previous') line.reverse();
  const start = line.findIndex(({ row, column }) => row === from.row && column === from.column);
  return line.slice(start + 1).find(({ row, column }) => open[row]![column]);
}

/** Numbers by their size, other texts by the alphabet; empty cells come last either way. The sample tells how numbers are written. */
export function compareCells(a: string, b: string, direction: 1 | -1, sample = ''): number {
  if (!a || !b) return Number(!a) - Number(!b);
  const sizeOf = (text: string) => parseFloat(readNumber(text, sample) ?? text);
  const difference = sizeOf(a) - sizeOf(b);
  return direction * (Number.isNaN(difference) ? a.localeCompare(b) : difference);
}
