import type { ColumnDefinition } from '../columns/column-definition.ts';
import type { ListRow, ShownCell } from './list-row.ts';
import type { RowControl } from './row-control.ts';

export interface DrawnCell extends ShownCell {
  readonly column: ColumnDefinition;
}

/** A row as the table shows it, worked out once for each set of rows. */
export interface DrawnRow {
  readonly row: ListRow;
  readonly cells: readonly DrawnCell[];
  /** What the expanded row adds. */
  readonly details: readonly DrawnCell[];
  readonly controls: readonly RowControl[];
}
