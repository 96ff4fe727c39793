import type { AdvancedSearchConfig } from '../../../domain/admin/config/module-settings.ts';
import { END_BEFORE_START } from '../../../domain/records/period-rules.ts';

/** From when to when: what was picked, and the same in UTC for the server. */
export interface DateRangeFilterValue {
  start_date_value?: Date | string;
  end_date_value?: Date | string;
  start_date?: Date | string;
  end_date?: Date | string;
  field_type: string;
  is_time?: boolean;
}

/** What a list is narrowed to: one member for each field that was filled. */
export type AdvancedSearchFilter = Readonly<Record<string, unknown>>;

export type Bound = 'start' | 'end';

const isEmpty = (value: unknown) =>
  value === undefined || value === null || value === false || value === '' || (Array.isArray(value) && !value.length);

/** The filter with a field's new value; a field without a value is no part of it. */
export function withMember(filter: AdvancedSearchFilter, field: string, value: unknown): AdvancedSearchFilter {
  const { [field]: _, ...others } = filter;
  return isEmpty(value) ? others : { ...others, [field]: value };
}

export const rangeOf = (filter: AdvancedSearchFilter, field: string): DateRangeFilterValue | undefined =>
  filter[field] as DateRangeFilterValue | undefined;

/** The filter with one end of a range moved, or taken away when there is no value. */
export function withBound(
  filter: AdvancedSearchFilter,
  { field, field_type, is_time }: AdvancedSearchConfig,
  bound: Bound,
  picked: { readonly value: Date | string; readonly utc: Date | string } | undefined,
): AdvancedSearchFilter {
  const range: Record<string, unknown> = { ...rangeOf(filter, field) };
  const { [`${bound}_date_value`]: _value, [`${bound}_date`]: _utc, ...other } = range;
  if (!picked && !other['start_date'] && !other['end_date']) return withMember(filter, field, undefined);
  return withMember(filter, field, {
    ...other,
    ...(picked && { [`${bound}_date_value`]: picked.value, [`${bound}_date`]: picked.utc }),
    field_type: field_type.lookup_name,
    ...(is_time && { is_time }),
  });
}

const endsBeforeItStarts = (value: unknown): boolean => {
  const { start_date, end_date } = value as Partial<DateRangeFilterValue>;
  return !!start_date && !!end_date && new Date(start_date) > new Date(end_date);
};

/** What keeps the filter from being used, as a text key. */
export function filterFault(filter: AdvancedSearchFilter): string {
  const values = Object.values(filter);
  if (!values.length) return 'COMMON_VALIDATION_MESSAGES.VALID_NO_FILTER_SELECTED';
  return values.some(endsBeforeItStarts) ? END_BEFORE_START : '';
}
