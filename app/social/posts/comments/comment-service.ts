/*
 * Carries out the requests about comments on posts and on media items, looking up in
 * `commentKinds` what differs between them. New comments are put into an outbox queue, and the
 * caller gets an id at once; edits, likes, deletions and reads return a promise of the server's
 * answer.
 */
import { inject, Injectable } from '@angular/core';
import type { ListReply } from '../../../../domain/records/list-reply.ts';
import {
  COMMENT_IMAGE,
  commentKinds,
  type CommentLikeRequest,
  type CommentObjectType,
  type PostComment,
} from '../../../../domain/social/posts/comments/comment.ts';
import { Outbox, type OutboxQueue } from '../../../core/outbox/outbox.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { Collections } from '../../../core/rest/collections.ts';
import type { QueryPart } from '../../../core/rest/query-text.ts';

/**
 * A body may leave out any field of a comment except `enterprise`, which is cut down to its id.
 */
export type CommentBody = Partial<Omit<PostComment, 'enterprise'>> & {
  enterprise: { enterprise_id: number };
  removed_files?: string[];
};
export type CommentsReply = ListReply<PostComment> & { commentsCount: number; isGone?: boolean };
/**
 * The edited comment can come under either name, so a caller has to look at both.
 */
export type EditReply = { postCommentsObj?: PostComment; digitalAssetCommentsObj?: PostComment };

/** The requests about comments; `objectType` chooses between those of posts and those of media items. */
@Injectable({ providedIn: 'root' })
export class CommentService {
  readonly #collections = inject(Collections);
  readonly #rest = inject(AuthService);
  readonly #outbox = inject(Outbox);
  /**
   * Filled by `queue` on first use, with one entry per object type, so that all callers share the
   * same queue.
   */
  readonly #queues = new Map<CommentObjectType, OutboxQueue<PostComment, CommentBody, undefined>>();

  queue(objectType: CommentObjectType): OutboxQueue<PostComment, CommentBody, undefined> {
    if (!this.#queues.has(objectType))
      this.#queues.set(objectType, this.#outbox.of(commentKinds[objectType].core, 'offline_comment_id'));
    return this.#queues.get(objectType)!;
  }

  /** Goes through the outbox; returns the comment's `offline_comment_id`. */
  createComment(body: CommentBody, image: Blob | '', objectType: CommentObjectType): string {
    // Comments with the same value in the `hostId` field share a lane: two with 100 there both go
    // into lane 100.
    const lane = body[commentKinds[objectType].hostId];
    return this.queue(objectType).add(body, { files: { [COMMENT_IMAGE]: image }, lane });
  }

  editComment(body: CommentBody, id: number, image: Blob | '', objectType: CommentObjectType): Promise<EditReply> {
    const { path, json } = commentKinds[objectType].core;
    // A form can carry the picture next to the fields, which travel as one JSON text. Without a
    // new picture `image` is an empty string.
    const form = new FormData();
    form.append(json!, JSON.stringify(body));
    form.append(COMMENT_IMAGE, image);
    return this.#rest.write<EditReply>('PATCH', `api/v1/${path}/${id}?action=edit`, form);
  }

  likeComment(id: number, request: CommentLikeRequest, objectType: CommentObjectType): Promise<unknown> {
    return this.#client(objectType).run('like', request, id);
  }

  deleteComment({ _id, updatedAt }: PostComment, objectType: CommentObjectType): Promise<unknown> {
    return this.#client(objectType).remove(_id, updatedAt);
  }

  /** Newest first. */
  list(query: readonly QueryPart[], objectType: CommentObjectType): Promise<CommentsReply> {
    return this.#client(objectType).special('thread', query, true);
  }

  #client(objectType: CommentObjectType) {
    return this.#collections.of(commentKinds[objectType].core);
  }
}
