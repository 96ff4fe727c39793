import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { ColumnDefinition, ColumnLists } from '../columns/column-definition.ts';

/** Columns of days and moments show them in the person's format: the record's core knows which they are. */
export function datedColumns(lists: ColumnLists, { fields }: AnyCore): ColumnLists {
  const dated = (column: ColumnDefinition): ColumnDefinition => {
    const kind = fields?.[column.field]?.kind;
    return kind === 'date' || kind === 'datetime' ? { type: kind, ...column } : column;
  };
  return lists.map((columns) => columns.map(dated)) as ColumnLists;
}
