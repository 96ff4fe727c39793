import type { AdvancedSearchConfig } from '../../../domain/admin/config/module-settings.ts';
import { firstLabelOf } from '../../../domain/admin/config/search-labels.ts';
import type { ColumnDefinition } from '../columns/column-definition.ts';

/** What a list calls its fields: translation keys by path. "team." has the heading of a column that shows a part of `team`. */
export type FieldLabels = Readonly<Record<string, string | undefined>>;

export function fieldLabelsOf(layout: object, columns: readonly ColumnDefinition[]): FieldLabels {
  const entries = Object.entries(layout as Record<string, { label?: string }>);
  return Object.fromEntries([
    ...columns.toReversed().map(({ field, header }) => [field.replace(/\.[^.]*$/, '.'), header]),
    ...columns.map(({ field, header }) => [field, header]),
    ...entries.flatMap(([path, { label }]) => (label ? [[path, label]] : [])),
  ]);
}

/** A label that an administrator wrote stays. The others come from the list, or else from "SEARCH_LABELS". */
export function labelOf(
  { field, label }: Pick<AdvancedSearchConfig, 'field' | 'label'>,
  labels: FieldLabels,
  hasText: (key: string) => boolean,
): string {
  if (label !== firstLabelOf(field)) return label;
  const own = `SEARCH_LABELS.${field.replaceAll('.', '_')}`;
  return labels[field] || (hasText(own) && own) || labels[`${field}.`] || label;
}
