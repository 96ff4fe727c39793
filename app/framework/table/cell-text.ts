import { fieldTypesEnum } from '../../../domain/constants/field-types.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { ColumnDefinition } from '../columns/column-definition.ts';

const isPlain = (value: unknown) => value !== null && typeof value !== 'object';

/** The markup of a cell. Missing and empty values, zeros and flags that are off leave it empty. */
export function cellText(row: object, { field, type }: ColumnDefinition, nameOfLookup: (lookupId: number | string) => string): string {
  const value = field ? valueAt(row, field) : undefined;
  if (!value) return '';
  if (type === fieldTypesEnum.LOOKUPS) return nameOfLookup(value as number | string);
  if (Array.isArray(value)) return value.filter(isPlain).join(', ');
  return isPlain(value) ? String(value) : '';
}
