import { computed, inject, signal } from '@angular/core';
import type { PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import { LoggerService } from '../../../core/logger.ts';
import { session } from '../../../core/session/session.ts';
import { CommentCacheService, type ListName } from './comment-cache.ts';
import type { CommentsReply } from './comment-service.ts';

type Read = (name: ListName, limit: number) => Promise<CommentsReply>;

/** Stored comments or replies, newest first, read page by page. */
export class CommentList {
  readonly #cache = inject(CommentCacheService);
  readonly #logger = inject(LoggerService);
  readonly #rowsPerPage = session.rowsPerPage ?? 10;
  readonly #read: Read;
  readonly #rows = signal<readonly PostComment[]>([]);
  #name?: ListName;
  /** Counts reads and local changes: a reply that is older than the latest of them is dropped. */
  #version = 0;
  #reading = false;

  readonly rows = this.#rows.asReadonly();
  /** As the server last told it; unknown while only cached rows are shown. */
  readonly total = signal<number | undefined>(undefined);
  readonly status = signal<'loading' | 'ready' | 'failed'>('loading');
  readonly hasMore = computed(() => (this.total() ?? 0) > this.#rows().length);

  constructor(read: Read) {
    this.#read = read;
  }

  /** Shows the cached rows at once, and reads. Without a name the list is closed. */
  open(name?: ListName): void {
    this.#name = name;
    this.#version++;
    this.#reading = false;
    this.total.set(undefined);
    this.#rows.set(name ? this.#cache.listdata(name) : []);
    void this.refresh();
  }

  /** Reads again all that is shown, in whole pages. */
  refresh(): Promise<void> {
    return this.#load(this.#pages(), 'getCommentsList');
  }

  /** Reads one page more than is shown. Asking for the next page alone would skip or repeat rows that have moved. */
  more(): Promise<void> {
    return this.#load(this.#pages() + 1, 'doInfinite');
  }

  change(apply: (rows: readonly PostComment[]) => readonly PostComment[]): void {
    if (!this.#name) return;
    const [before, after] = [this.#rows(), apply(this.#rows())];
    this.total.update((total) => (total === undefined ? total : total + after.length - before.length));
    this.#show(after);
    if (this.#reading) void this.refresh();
  }

  #pages(): number {
    return Math.max(1, Math.ceil(this.#rows().length / this.#rowsPerPage));
  }

  async #load(pages: number, operation: string): Promise<void> {
    if (!this.#name) return;
    const version = ++this.#version;
    this.#reading = true;
    this.status.set('loading');
    try {
      const { rows, totalCount } = await this.#read(this.#name, pages * this.#rowsPerPage);
      if (version !== this.#version) return;
      this.total.set(totalCount);
      this.#show(rows);
      this.status.set('ready');
    } catch (error) {
      this.#logger.setLoggerError('CommentList', operation, error);
      if (version === this.#version) this.status.set('failed');
    } finally {
      if (version === this.#version) this.#reading = false;
    }
  }

  #show(rows: readonly PostComment[]): void {
    this.#rows.set(rows);
    this.#cache.updateCache(this.#name!, rows);
  }
}
