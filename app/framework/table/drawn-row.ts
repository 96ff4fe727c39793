import type { ColumnDefinition } from '../columns/column-definition.ts';
import type { ListRow } from './list-row.ts';
import type { RowControl } from './row-control.ts';

export interface DrawnCell {
  readonly column: ColumnDefinition;
  readonly text: string;
  /** Most values are plain texts, which cost nothing to show. */
  readonly isMarkup: boolean;
}

/** A row as the table shows it, worked out once for each set of rows. */
export interface DrawnRow {
  readonly row: ListRow;
  readonly cells: readonly DrawnCell[];
  /** What the expanded row adds. */
  readonly details: readonly DrawnCell[];
  readonly controls: readonly RowControl[];
}
