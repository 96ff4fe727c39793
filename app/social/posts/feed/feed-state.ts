import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { merge } from 'rxjs';
import {
  caughtUp,
  cursorOf,
  newestFirst,
  withPosts,
  type FeedPage,
} from '../../../../domain/social/posts/feed-rows.ts';
import { authorIdOf, groupIdOf, type Post } from '../../../../domain/social/posts/post.ts';
import { LoggerService } from '../../../core/logger.ts';
import type { QueryPart } from '../../../core/rest/query-text.ts';
import { applyChange, PostChanges, type PostChange } from '../post-changes.ts';
import { PostReader } from '../post-reader.ts';
import { PostRooms } from '../post-rooms.ts';
import { PostService } from '../post-service.ts';

/** Whose posts a feed shows. */
export interface FeedScope {
  readonly enterpriseId: number;
  readonly userId?: number;
  readonly groupId?: number;
  readonly draft: boolean;
  readonly rowsPerPage: number;
}

/** What the reader has narrowed it to. */
export interface FeedNarrowing {
  readonly search?: string;
  readonly filtertype?: string;
  readonly condition?: string;
  readonly advSearchString?: string;
}

/** The posts of one feed: its pages, and what happens to them while it is open. */
@Injectable()
export class FeedState {
  readonly #posts = inject(PostService);
  readonly #changes = inject(PostChanges);
  readonly #rooms = inject(PostRooms);
  readonly #reader = inject(PostReader);
  readonly #logger = inject(LoggerService);

  readonly #scope = signal<FeedScope>({ enterpriseId: 0, draft: false, rowsPerPage: 10 });
  readonly #page = signal<FeedPage>({ rows: [], hasMore: false });
  /** Counts the restarts, so that a late reply to an earlier question is dropped. */
  #round = 0;
  /** A post in several groups is announced in each. */
  readonly #reading = new Set<number>();
  /** More than a page was missed: the feed starts over when the reader returns to its top. */
  #hasGap = false;
  /** Catching up has to wait for the request that is under way. */
  #isBehind = false;

  readonly narrowing = signal<FeedNarrowing>({});
  readonly isNarrowed = computed(() => Object.values(this.narrowing()).some(Boolean));
  readonly status = signal<'loading' | 'ready' | 'failed'>('loading');
  readonly hasMore = computed(() => this.#page().hasMore);
  readonly isArchived = computed(() => this.#page().isArchived === true);
  /** Posts that arrived while the reader was further down; they wait so that nothing moves. */
  readonly #heldBack = signal<ReadonlySet<number>>(new Set());
  readonly postListData = computed(() => this.#page().rows.filter(({ _id }) => !this.#heldBack().has(_id)));
  readonly newPosts = computed(() => this.#page().rows.length - this.postListData().length);
  readonly waiting = computed(() =>
    this.isNarrowed() ? [] : this.#posts.waiting().filter((one) => this.#belongs(one)),
  );
  /** Set by the page. */
  isAtTop = () => true;

  constructor() {
    this.#changes.stream.pipe(takeUntilDestroyed()).subscribe((change) => this.#apply(change));
    merge(this.#rooms.reconnected, this.#changes.doubted)
      .pipe(takeUntilDestroyed())
      .subscribe(() => void this.catchUp());
    this.#rooms.regrouped.pipe(takeUntilDestroyed()).subscribe((groups) => this.#keepThoseOf(groups));
    this.#rooms.written.pipe(takeUntilDestroyed()).subscribe(({ id, isNew }) => void this.#read(id, isNew));
  }

  /** Opens from the cached rows while there are any, and asks the server in any case. */
  async listed(scope = this.#scope()): Promise<void> {
    this.#scope.set(scope);
    this.#round++;
    this.#hasGap = false;
    this.#heldBack.set(new Set());
    const rows = (this.#isWholeFeed() && this.#changes.cachedRows()) || [];
    this.#page.set({ rows, hasMore: rows.length > 0 });
    await this.#load('listed', [], (first) => caughtUp(this.#page(), first));
  }

  narrow(narrowing: FeedNarrowing): Promise<void> {
    this.narrowing.update((before) => ({ ...before, ...narrowing }));
    return this.listed();
  }

  async loadMore(): Promise<void> {
    if (this.status() === 'loading') return;
    const cursor = Object.entries(cursorOf(this.#page().rows));
    await this.#load('loadfromAPI', cursor, (next) => ({
      ...next,
      rows: withPosts(this.#page().rows, next.rows),
    }));
  }

  /** Reads the first page again without moving what the reader is looking at. */
  async catchUp(): Promise<void> {
    this.#isBehind = this.status() === 'loading';
    if (this.#isBehind) return;
    await this.#load('catchUp', [], (first) => {
      const held = this.#page();
      const merged = caughtUp(held, first);
      if (this.isAtTop() || !held.rows.length) return merged;
      this.#holdBack(first.rows);
      this.#hasGap ||= merged === first && first.hasMore;
      return this.#hasGap ? { ...held, rows: withPosts(held.rows, first.rows) } : merged;
    });
  }

  showNewPosts(): void {
    this.#heldBack.set(new Set());
    if (!this.#hasGap) return;
    this.#changes.cacheRows([]);
    void this.listed();
  }

  query(): QueryPart[] {
    const { enterpriseId, userId, groupId, draft } = this.#scope();
    const scope = { 'enterprise.enterprise_id': enterpriseId, 'created_by._id': userId, 'groups.group_id': groupId };
    return Object.entries({ ...scope, is_published: draft ? false : undefined, ...this.narrowing() });
  }

  async #load(operation: string, cursor: QueryPart[], merged: (page: FeedPage) => FeedPage): Promise<void> {
    const round = this.#round;
    this.status.set('loading');
    try {
      const page = await this.#posts.getAll([...this.query(), ['limit', this.#scope().rowsPerPage], ...cursor]);
      if (round !== this.#round) return;
      this.#page.set(merged(page));
      this.status.set('ready');
      if (this.#isWholeFeed()) this.#changes.cacheRows(this.#page().rows);
    } catch (error) {
      this.#logger.setLoggerError('FeedState', operation, error);
      if (round === this.#round) this.status.set('failed');
    }
    if (this.#isBehind && round === this.#round) await this.catchUp();
  }

  /** Asked as a part of this feed, so that the server says whether the post belongs, or still belongs, to it. */
  async #read(id: number, isNew: boolean): Promise<void> {
    if (this.#reading.has(id) || this.#holds(id) === isNew) return;
    const round = this.#round;
    this.#reading.add(id);
    try {
      const [post] = (await this.#posts.getAll([...this.query(), ['_id', id]])).rows;
      if (round !== this.#round) return;
      if (post && !this.isAtTop()) this.#holdBack([post]);
      if (post) this.#put(post);
      else this.#apply({ kind: 'removed', id });
      if (this.#isWholeFeed()) this.#changes.cacheRows(this.#page().rows);
    } catch (error) {
      this.#logger.setLoggerError('FeedState', 'loadNewPosts', error);
    } finally {
      this.#reading.delete(id);
    }
  }

  #apply(change: PostChange): void {
    if (change.kind !== 'saved') return this.#setRows(applyChange(this.#page().rows, change));
    const { post } = change;
    if (!this.#belongs(post)) this.#setRows(applyChange(this.#page().rows, { kind: 'removed', id: post._id }));
    else if (!this.isNarrowed() || this.#holds(post._id)) this.#put(post);
  }

  /** A post from behind the last one held is left to its page: it would move the cursor past others. */
  #put(post: Post): void {
    const { rows, hasMore } = this.#page();
    if (!hasMore || !rows.length || newestFirst(post, rows.at(-1)!) <= 0) this.#setRows(withPosts(rows, [post]));
  }

  #holdBack(posts: readonly Post[]): void {
    const others = posts.filter((post) => !this.#holds(post._id) && authorIdOf(post) !== this.#reader.me);
    this.#heldBack.update((ids) => new Set([...ids, ...others.map(({ _id }) => _id)]));
  }

  /** Catching up reads the first page only, and the reader may be far below it. */
  #keepThoseOf(groups: ReadonlySet<number>): void {
    const isOpen = (one: Post) =>
      authorIdOf(one) === this.#reader.me || one.groups.some((entry) => groups.has(groupIdOf(entry)));
    this.#setRows(this.#page().rows.filter(isOpen));
    this.#changes.cacheRows((this.#changes.cachedRows() ?? []).filter(isOpen));
  }

  #setRows(rows: readonly Post[]): void {
    if (rows !== this.#page().rows) this.#page.update((page) => ({ ...page, rows }));
  }

  #holds(id: number): boolean {
    return this.#page().rows.some(({ _id }) => _id === id);
  }

  #belongs(post: Post): boolean {
    const { enterpriseId, userId, groupId, draft } = this.#scope();
    return (
      post.is_published !== draft &&
      post.enterprise.enterprise_id === enterpriseId &&
      (!userId || authorIdOf(post) === userId) &&
      (!groupId || post.groups.map(groupIdOf).includes(groupId))
    );
  }

  /** Only that is cached: never one person's posts, nor the hits of a search. */
  #isWholeFeed(): boolean {
    const { userId, groupId, draft } = this.#scope();
    return !userId && !groupId && !draft && !this.isNarrowed();
  }
}
