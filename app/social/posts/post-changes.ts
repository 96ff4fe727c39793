import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { newestFirst, withPosts } from '../../../domain/social/posts/feed-rows.ts';
import type { Post } from '../../../domain/social/posts/post.ts';
import { stored } from '../../core/local-storage.ts';
import { ResponseCache } from '../../core/rest/response-cache.ts';
import { PostReader } from './post-reader.ts';

export type PostChange =
  | { readonly kind: 'saved'; readonly post: Post }
  | { readonly kind: 'patched'; readonly id: number; readonly changes: Partial<Post> }
  | { readonly kind: 'removed'; readonly id: number };

/** A feed that opens from the cache draws all of its rows at once. */
const MOST_CACHED = 50;

export function applyChange(rows: readonly Post[], change: PostChange): readonly Post[] {
  if (change.kind === 'saved') return withPosts(rows, [change.post]);
  if (!rows.some(({ _id }) => _id === change.id)) return rows;
  return change.kind === 'removed'
    ? rows.filter(({ _id }) => _id !== change.id)
    : rows.map((row) => (row._id === change.id ? { ...row, ...change.changes } : row));
}

/** Tells every page that shows a post what has happened to it, and keeps the feed's cached rows in step. */
@Injectable({ providedIn: 'root' })
export class PostChanges {
  readonly #cache = inject(ResponseCache);
  readonly #reader = inject(PostReader);
  readonly #changes = new Subject<PostChange>();
  readonly stream = this.#changes.asObservable();
  /** Asks the open feeds to read their first page again. */
  readonly doubted = new Subject<void>();
  /** The cached rows' time to live, in seconds. */
  syncFreq = 600;

  cachedRows(): Post[] | undefined {
    const entry = this.#cache.get<{ rows: Post[]; reader: string }>(storageKeysEnum.POSTS_CACHE);
    return entry?.reader === this.#who() ? entry.rows.toSorted(newestFirst) : undefined;
  }

  cacheRows(rows: readonly Post[]): void {
    const entry = { rows: rows.slice(0, MOST_CACHED), reader: this.#who() };
    this.#cache.set(storageKeysEnum.POSTS_CACHE, entry, '', this.syncFreq);
  }

  tell(change: PostChange): void {
    const startsEntry = change.kind === 'saved' && stored(storageKeysEnum.POSTS_ENABLE) !== 'true';
    const rows = this.cachedRows() ?? (startsEntry ? [] : undefined);
    if (rows) this.cacheRows(applyChange(rows, change).filter((row) => row.is_published));
    this.#changes.next(change);
  }

  patch(id: number, changes: Partial<Post>): void {
    this.tell({ kind: 'patched', id, changes });
  }

  #who(): string {
    return `${this.#reader.me}@${this.#reader.enterpriseId}`;
  }
}
