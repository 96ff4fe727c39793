import type { Fault } from './rules.ts';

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

/** What the server says when it has no reason of its own to give; the app has better words for these. */
export const PLAIN_REFUSALS = {
  notAllowed: 'Not allowed',
  notFound: 'Not found',
  duplicate: 'The record exists already',
  inUse: 'The record is in use',
} as const;

/**
 * The body of every refusal. `message` is an English sentence. `code` is present when the app has a text for it, and a
 * fault when the refusal is about what was written: a field in a line is "lines.0.price".
 */
export interface ServerError extends Partial<Fault> {
  code?: string;
  statusCode: number;
  message: string;
  moreInfo?: unknown;
}
