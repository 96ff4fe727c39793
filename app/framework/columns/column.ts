import type { ColumnDefinition } from './column-definition.ts';

type Column = Readonly<ColumnDefinition>;

/** `sortfield` is given where rows are sorted by something else than what the cell shows. */
export const text = (field: string, header: string, sortfield?: string): Column => ({
  header,
  field,
  ...(sortfield && { sortfield }),
});

/** A date, time, number or amount. */
export const figure = (field: string, header: string, sortfield?: string): Column => ({
  ...text(field, header, sortfield),
  class: 'text-end',
});

/** The code at the path is shown in the person's language, and sorted by its stored name. */
export const lookup = (path: string, header: string, sortfield = `${path}.lookup_name`): Column => ({
  ...text(`${path}.lookup_id`, header, sortfield),
  type: 'LOOKUPS',
});

/** The column can't be sorted. */
export const fixed = (column: Column): Column => ({ ...column, headersort: 'disableth' });

/** The row's actions, behind the value at the field if there is any. */
export const actions = (field = ''): Column => fixed(text(field, 'COMMON_FIELDS.ACTIONS'));

export const enterprise = text('enterprise.short_name', 'COMMON_PAGE_TITLES.ENTERPRISE');
export const businessEntity = lookup('business_entity_name', 'COMMON_FIELDS.BUSINESS_ENTITY');
export const status = lookup('status', 'COMMON_FIELDS.STATUS');
export const enabled: Column = { ...text('is_enabled', 'COMMON_FIELDS.ENABLED'), type: 'flag' };

// Pages mutate their columns, so each call returns copies.
const copies = (columns: readonly Column[]): ColumnDefinition[] => columns.map((column) => ({ ...column }));

export type SingleList = () => [ColumnDefinition[]];
export type PairOfLists = () => [ColumnDefinition[], ColumnDefinition[]];

/** A table without anything more in an expanded row. */
export const single =
  (...columns: readonly Column[]): SingleList =>
  () => [copies(columns)];
export const expandable =
  (columns: readonly Column[], details: readonly Column[]): PairOfLists =>
  () => [copies(columns), copies(details)];
export const pair = (...columns: readonly Column[]): PairOfLists => expandable(columns, []);

/** Tables of which no column can be sorted. */
export const fixedSingle = (...columns: readonly Column[]): SingleList => single(...columns.map(fixed));
export const fixedPair = (...columns: readonly Column[]): PairOfLists => pair(...columns.map(fixed));
