/** A definition whose query may be older than its table. */
export interface WithQuery {
  /** In replies: where the query no longer fits its table, so that it can't be run. */
  query_fault?: string;
}
