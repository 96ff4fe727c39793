/*
 * Reads and writes posts, and tells the open pages what has changed. A new post goes into the
 * outbox queue, and the queue's `sent` stream announces it once the server has stored it. Edits,
 * deletions, likes and unarchiving wait for the server's answer first and then pass the outcome to
 * PostChanges, so a failed request leaves the shown posts as they were. The reads for feed,
 * totals, audience and events hand their replies to the caller and announce nothing.
 */
import { computed, inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { configOption } from '../../../domain/admin/config/config-option.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import type { FeedPage } from '../../../domain/social/posts/feed-rows.ts';
import type { HighlightEntry } from '../../../domain/social/posts/highlights.ts';
import { uploadName, withSingleBlanks } from '../../../domain/social/posts/post-texts.ts';
import { post, type Post, type PostSupporter } from '../../../domain/social/posts/post.ts';
import { LocalStorageUtils, storedObject } from '../../core/local-storage.ts';
import { Outbox, type Waiting } from '../../core/outbox/outbox.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections, type RecordFiles } from '../../core/rest/collections.ts';
import { queryText, type QueryPart } from '../../core/rest/query-text.ts';
import { session } from '../../core/session/session.ts';
import { removeSeen } from '../../framework/actions/remove-seen.ts';
import { PostChanges } from './post-changes.ts';
import { PostReader } from './post-reader.ts';

export interface GroupOption {
  readonly _id: number;
  readonly ID: number;
  readonly NAME: string;
  readonly group_name: string;
  readonly enterprise: EnterpriseRef;
  /** Guests read its posts, too. */
  readonly is_for_guests?: boolean;
}

/**
 * The four picked fields must be given, while any other field of a post may be left out.
 */
export type PostBody = Pick<Post, 'post_text' | 'post_type' | 'groups' | 'tagged_users'> & Partial<Post>;

export interface PostFiles {
  readonly file?: File;
  /** A film's still picture. */
  readonly poster?: Blob;
}

/** A post as the app shows it: one that the server doesn't have yet carries its outbox entry and local media. */
export interface ShownPost extends Post {
  /**
   * Set on unsent posts, which all have the id 0, so this entry and not `_id` tells them apart.
   */
  readonly waiting?: Waiting<PostBody>;
  readonly imgSrc?: string;
}

/**
 * Spreading an undefined file adds no key, so a post without media sends no empty parts. The key
 * `postImage` is also the one under which `waiting` looks up the local picture, so the two must
 * change together.
 */
const partsOf = ({ file, poster }: PostFiles): RecordFiles => ({
  ...(file && { postImage: new File([file], uploadName(file.name), { type: file.type }) }),
  ...(poster && { postThumbnail: poster }),
});

@Injectable({ providedIn: 'root' })
export class PostService {
  readonly #collections = inject(Collections);
  /**
   * Field initialisers run from top to bottom, so `#collections` has to stand above this line.
   */
  readonly #posts = this.#collections.of(post);
  readonly #rest = inject(AuthService);
  readonly #changes = inject(PostChanges);
  readonly #reader = inject(PostReader);
  readonly #queue = inject(Outbox).of<Post, PostBody, Partial<Post>>(post, 'offline_post_id');
  readonly updateDraftCount = new Subject<string>();

  /** What was written without a connection, the newest first. */
  readonly waiting = computed(() =>
    this.#queue
      .waiting()
      .toReversed()
      .map((waiting) => {
        const { record, shown, writtenAt, urls } = waiting;
        const created_by = { ...session.user, _id: this.#reader.me };
        // Later spreads win: what was given as `shown` covers the record, and the fixed fields
        // below cover both. The id is 0 because the server hasn't given one yet, and the time of
        // writing stands in for the update time.
        return {
          ...record,
          ...shown,
          _id: 0,
          created_by,
          updatedTime: writtenAt,
          imgSrc: urls['postImage'],
          waiting,
        } as ShownPost;
      }),
  );

  constructor() {
    // `create` announces nothing itself, so without this subscription a stored new post would not
    // reach the pages. The service is provided in root, so the subscription is made once and kept.
    this.#queue.sent.subscribe(({ stored }) => {
      this.#changes.tell({ kind: 'saved', post: stored });
      // A stored post that isn't published is a draft, so whoever shows the number of drafts is
      // told to count again.
      if (!stored.is_published) this.updateDraftCount.next('update_post_drafts_count');
    });
  }

  /** The stored post, or nothing when it waits in the outbox. `shown` is for its card meanwhile. */
  create(record: PostBody, files: PostFiles = {}, shown: Partial<Post> = {}): Promise<Post | undefined> {
    // The empty parent comes before the record, so a record with its own `parent_post_id` keeps
    // it. The text comes after the record, so the tidied one replaces what was typed.
    const body = { parent_post_id: '' as const, ...record, post_text: withSingleBlanks(record.post_text) };
    return this.#queue.submit(body, { files: partsOf(files), shown });
  }

  /** Refused when the post has been changed since it was read, be it on another device. */
  async update(
    { _id, updatedAt }: Post,
    record: PostBody & { removed_files?: string[] },
    files: PostFiles = {},
  ): Promise<Post> {
    // `updatedAt` is the version that the person has read, and must come from that same post: a
    // newer one would hide that somebody else's edit is being overwritten.
    const stored = await this.#posts.update(_id, record, partsOf(files), updatedAt);
    this.#changes.tell({ kind: 'saved', post: stored });
    return stored;
  }

  getAll(query: readonly QueryPart[]): Promise<FeedPage> {
    return this.#posts.special('feed', query, true);
  }
  getTotals(query: readonly QueryPart[]): Promise<Record<string, number>> {
    return this.#posts.special('totals', query, true);
  }
  get(id: number): Promise<Post> {
    return this.#posts.get(id, [], true);
  }

  /** As the person has seen it; likes and comments don't matter. */
  async delete({ _id: id, updatedAt }: Post): Promise<void> {
    // Handed to `removeSeen` instead of being run here. It fetches the post anew and announces it
    // as saved, so that its card can show the present version.
    const reread = async () => this.#changes.tell({ kind: 'saved', post: await this.get(id) });
    await removeSeen(this.#posts.remove(id, updatedAt), reread);
    // Reached when `removeSeen` resolves. If it rejects, the error goes to the caller and the post
    // stays in the lists.
    this.#changes.tell({ kind: 'removed', id });
  }

  async likePost(id: number, like: boolean): Promise<void> {
    const request = { post_id: id, user_profile_id: this.#reader.me, like };
    // The count comes from the reply instead of being raised by one here, so the likes of others
    // are included: a card that showed 4 goes to 6 if the server answers 6.
    const { count_likes } = await this.#posts.run<{ count_likes: number }>('like', request, id);
    this.#changes.patch(id, { isliked: like, count_likes });
  }

  async unArchivePost(id: number): Promise<void> {
    // The reply is a whole post, and all its fields are patched into the shown one, not just its
    // archive state.
    this.#changes.patch(id, await this.#posts.run<Post>('unarchive', {}, id));
  }

  viewPost({ _id, enterprise }: Post): Promise<unknown> {
    return this.#posts.run('view', { post_id: _id, enterprise }, _id);
  }

  getPostLikedMembers(id: number, page: number, rows: number): Promise<ListReply<PostSupporter>> {
    return this.#supporters('likedby', id, page, rows);
  }
  getPostSharedMembers(id: number, page: number, rows: number): Promise<ListReply<PostSupporter>> {
    return this.#supporters('sharedby', id, page, rows);
  }

  /** The groups that the person may address; offline, those read last. `childEnterpriseIds` is a JSON list, or empty. */
  async getGroupNames(enterpriseId: number, search: string, childEnterpriseIds: string): Promise<GroupOption[]> {
    const query = Object.entries({ 'enterprise.enterprise_id': enterpriseId, search, childEnterpriseIds });
    // The key holds reader and enterprise, for instance `post_audience_12_3`, so that people who
    // share a browser don't get each other's groups.
    const key = `post_audience_${this.#reader.me}_${enterpriseId}`;
    try {
      const options = await this.#posts.special<GroupOption[]>('audience', query, true);
      // Only the full list is stored. One narrowed by a search would later pass for everything
      // that the person may address.
      if (!search && !childEnterpriseIds) LocalStorageUtils.storeValue(key, options);
      return options;
    } catch (error) {
      const known = storedObject<GroupOption[]>(key);
      // Any failed read ends up here. With child enterprises the error goes on, since the stored
      // list was read without them. With a search, the whole stored list is returned, not filtered
      // by the search text.
      if (!known || childEnterpriseIds) throw error;
      return known;
    }
  }

  /** The active members of groups that the person may address. */
  getTaggable(groupIds: readonly number[], search: string, limit: number): Promise<{ ID: number; NAME: string }[]> {
    // The ids travel as one text: 3 and 8 become `3,8`.
    return this.#posts.special('taggable', Object.entries({ groupIds: groupIds.join(), search, limit }), true);
  }

  async getUpcomingEvents(enterpriseId: number): Promise<HighlightEntry[]> {
    const query = {
      'enterprise.enterprise_id': enterpriseId,
      configoption_name: configOptionNamesEnum.configHighlights,
    };
    const entries: unknown = (await this.#collections.of(configOption).list(Object.entries(query))).rows[0]
      ?.configoption_json;
    // A missing row, or an option that holds no list, gives an empty list, so callers can loop
    // without a check. The entries themselves aren't checked.
    return Array.isArray(entries) ? (entries as HighlightEntry[]) : [];
  }

  /**
   * Both lists of supporters share one address and differ in `type`. The request asks for a fresh
   * reply.
   */
  #supporters(type: string, id: number, skip: number, limit: number): Promise<ListReply<PostSupporter>> {
    return this.#rest.read(`api/v1/posts/${id}?${queryText(Object.entries({ type, skip, limit }))}`, { fresh: true });
  }
}
