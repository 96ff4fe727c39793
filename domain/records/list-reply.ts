/** The reply of every list request. */
export interface ListReply<Row = object> {
  rows: Row[];
  /** Records over all pages. */
  totalCount: number;
  pages: number;
  /** The counts of the list's tiles, on page 1 only. */
  stats?: Record<string, number>;
  /** How many records each of the tabs has that the request named, on page 1 only. */
  tabCounts?: number[];
}

/** The body of every refusal. `code` is present when the app has a text for it. */
export interface ServerError {
  code?: string;
  statusCode: number;
  message: string;
  moreInfo?: unknown;
}
