import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { ColumnDefinition, ColumnLists } from '../columns/column-definition.ts';
import type { ColumnGetter, ColumnHeader } from '../columns/column-header.ts';

/** A list of the shared catalogue by its name, or columns that an area declares itself. */
export type ListColumns = ColumnGetter | readonly Readonly<ColumnDefinition>[];

/** How the values at a path are written, as far as the record's core knows. */
export function cellTypeOf(path: string, { fields }: AnyCore): string | undefined {
  if (path === 'createdAt' || path === 'updatedAt') return 'datetime';
  const spec = fields?.[path];
  if (!spec) return undefined;
  if (spec.kind === 'number') return spec.format;
  return ['date', 'datetime', 'flag', 'text', 'richtext'].includes(spec.kind) ? spec.kind : undefined;
}

export function columnsOf(columns: ListColumns, core: AnyCore, catalogue: ColumnHeader): ColumnLists {
  const lists = typeof columns === 'string' ? catalogue[columns]() : [columns];
  return lists.map((list) =>
    list.map((column) => ({ type: cellTypeOf(column.field, core), ...column })),
  ) as ColumnLists;
}
