import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject, type Subscription } from 'rxjs';
import { changesBy, postRoomOf, type PostNews } from '../../../domain/social/posts/post-news.ts';
import { LoggerService } from '../../core/logger.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { session } from '../../core/session/session.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import { PostChanges } from './post-changes.ts';
import { PostReader } from './post-reader.ts';

/** A page's subscriptions to post rooms; they end with it. */
@Injectable()
export class PostRooms {
  readonly #sockets = inject(SocketService);
  readonly #lookups = inject(RecordLookups);
  readonly #changes = inject(PostChanges);
  readonly #reader = inject(PostReader);
  readonly #logger = inject(LoggerService);
  readonly #page = inject(DestroyRef);
  readonly #sub = new Map<number, Subscription>();
  /** The ids of posts that are new or edited: the page reads those that it wants. */
  readonly written = new Subject<{ id: number; isNew: boolean }>();
  /** The ids of posts of which a comment was edited or liked. New and deleted ones change the post's count. */
  readonly commentChanged = new Subject<number>();
  /** Emits when announcements may have been missed, or a reply. */
  readonly reconnected = this.#sockets.restored;
  /** The groups that the reader is in, once these have changed. */
  readonly regrouped = new Subject<ReadonlySet<number>>();

  #isDeaf = false;

  constructor() {
    // The groups could not be read while the server was away.
    this.reconnected.pipe(takeUntilDestroyed()).subscribe(() => this.#isDeaf && void this.socketSubscribe());
    this.#sockets.accessChanged.pipe(takeUntilDestroyed()).subscribe(() => void this.#regroup());
    this.#page.onDestroy(() => this.#sub.forEach((subscription) => subscription.unsubscribe()));
  }

  /** Listens to the reader's groups, and gives their ids. Called again, it adds those joined since. */
  async socketSubscribe(): Promise<readonly number[] | undefined> {
    try {
      const groups = await (session.enterpriseId === 0
        ? this.#lookups.getGroupsIdsForEntZero(this.#reader.enterpriseId)
        : this.#lookups.getGroupsIds());
      this.#isDeaf = false;
      const ids = groups.map(({ group_id }) => group_id);
      this.listen(ids);
      return ids;
    } catch (error) {
      this.#isDeaf = true;
      this.#logger.setLoggerError('PostRooms', 'socketSubscribe', error);
      return undefined;
    }
  }

  async #regroup(): Promise<void> {
    const ids = await this.socketSubscribe();
    if (ids) this.regrouped.next(new Set(ids));
  }

  listen(groupIds: readonly number[]): void {
    for (const id of this.#page.destroyed ? [] : groupIds)
      if (this.#sub.get(id)?.closed !== false)
        this.#sub.set(
          id,
          this.#sockets.subscribeForPostsList<PostNews>(postRoomOf(id)).subscribe((news) => this.#hear(news)),
        );
  }

  #hear(news: PostNews): void {
    if (news.clickedAction === 'comment' && !news.commentAction) this.commentChanged.next(news._id);
    const changes = changesBy(news, this.#reader.me);
    if (changes) this.#changes.patch(news._id, changes);
    else if (news.clickedAction === 'delete') this.#changes.tell({ kind: 'removed', id: news._id });
    else this.written.next({ id: news._id, isNew: news.clickedAction === 'create' });
  }
}
