/** One column of a list. */
export interface ColumnDefinition {
  /** Translation key of the title; "COMMON_FIELDS.ACTIONS" marks the column of the row's actions. */
  header: string;
  /** Dotted path into the row. */
  field: string;
  /** The path that is sorted by, where it is not the field itself. */
  sortfield?: string;
  /** "disableth": the column can't be sorted. */
  headersort?: string;
  /** Width and alignment classes of the cells. */
  class?: string;
  /** "LOOKUPS" for a lookup id, "date", "datetime", "amount", "flag", "text" or "richtext". */
  type?: string;
  /** The column should stay in view; tables don't keep it there. */
  frozen?: boolean;
}

/** The visible columns, then those of the expanded row. */
export type ColumnLists = [ColumnDefinition[], ColumnDefinition[]] | [ColumnDefinition[]];
