import { valueAt } from '../../../domain/records/paths.ts';
import type { ColumnDefinition } from '../columns/column-definition.ts';

const isPlain = (value: unknown) => value !== null && typeof value !== 'object';

/** How the values of columns of a type read. */
export type ValueTexts = Readonly<Record<string, ((value: never) => string) | undefined>>;

/** The markup of a cell. Missing and empty values, zeros and flags that are off leave it empty. */
export function cellText(row: object, { field, type = '' }: ColumnDefinition, texts: ValueTexts): string {
  const value = field ? valueAt(row, field) : undefined;
  if (!value) return '';
  if (value === true) return 'Yes';
  const text = texts[type];
  if (text) return text(value as never);
  if (Array.isArray(value)) return value.filter(isPlain).join(', ');
  return isPlain(value) ? String(value) : '';
}
