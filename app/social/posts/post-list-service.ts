import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, Subject } from 'rxjs';
import { post, type Post } from '../../../domain/social/posts/post.ts';
import { Collections } from '../../core/rest/collections.ts';
import { PostChanges } from './post-changes.ts';

/** Hands values from the posts pages to their popups; publishes and hides posts. */
@Injectable({ providedIn: 'root' })
export class PostListService {
  readonly #posts = inject(Collections).of(post);
  readonly #changes = inject(PostChanges);
  readonly #message = new BehaviorSubject<unknown>(undefined);
  /** The value handed over last, replayed to new subscribers. */
  readonly currentMessage = this.#message.asObservable();
  /** Emits when a post has been published or deleted. */
  readonly postDraftCount = new Subject<void>();

  changeMessage(value: unknown): void {
    this.#message.next(value);
  }

  async patchPublishPost(id: number, request: { is_published: true; original_is_published: boolean }): Promise<void> {
    this.#changes.tell({ kind: 'saved', post: await this.#posts.run<Post>('publish', request, id) });
    this.postDraftCount.next();
  }

  async HidePost(id: number, request: Pick<Post, 'enterprise'> & { post_id: number; hide: boolean }): Promise<void> {
    await this.#posts.run('hide', request, id);
    this.#changes.patch(id, { isHidden: request.hide });
  }
}
