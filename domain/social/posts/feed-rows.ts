import type { Post } from './post.ts';

type Row = Pick<Post, '_id' | 'updatedTime'>;

export interface FeedPage<T = Post> {
  readonly rows: readonly T[];
  readonly hasMore: boolean;
  /** Earlier ones are kept out of the feed; only told with its end. */
  readonly isArchived?: boolean;
}

export const newestFirst = (a: Row, b: Row): number => b.updatedTime.localeCompare(a.updatedTime) || b._id - a._id;

/** Each post once, in its newer version and at its place. */
export const withPosts = <T extends Row>(held: readonly T[], posts: readonly T[]): T[] =>
  [...new Map([...held, ...posts].map((one) => [one._id, one])).values()].sort(newestFirst);

/** Where the next page begins: at the time of the last post, without those of that time that are held. */
export function cursorOf(held: readonly Row[]): { until?: string; except?: string } {
  const until = held.at(-1)?.updatedTime;
  const except = held.filter(({ updatedTime }) => updatedTime === until).map(({ _id }) => _id);
  return until ? { until, except: except.join() } : {};
}

/** Brings what is held up to date with a fresh first page. Older posts stay, unless a gap may lie before them. */
export function caughtUp<T extends Row>(held: FeedPage<T>, first: FeedPage<T>): FeedPage<T> {
  const last = first.rows.at(-1);
  if (!first.hasMore || !held.rows.some(({ _id }) => _id === last?._id)) return first;
  const older = held.rows.filter((one) => newestFirst(last!, one) < 0);
  return { ...held, rows: [...first.rows, ...older] };
}
