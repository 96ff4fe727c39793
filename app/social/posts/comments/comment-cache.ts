import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import type { PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import { LocalStorageUtils } from '../../../core/local-storage.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { ResponseCache } from '../../../core/rest/response-cache.ts';
import { PageCacheSettings } from '../../../core/sync/page-cache-settings.ts';

const COMMENTS = 'postsCommentCache';
const REPLIES = 'postsCommentrepliesCache';
const MOST_ROWS = 500;
const DEFAULT_SECONDS = 600;

/** A record's comments, or the replies to one of them. */
export interface ListName {
  readonly objectId: number;
  readonly parentId?: number;
}

/** Ids are given out once for all collections, so a post's can't be a media item's. */
const belongs = (row: PostComment, { objectId, parentId }: ListName) =>
  (row.post_id ?? row.digital_asset_id) === objectId && row.parent_comment_id === parentId;
const keyOf = ({ parentId }: ListName) => (parentId ? REPLIES : COMMENTS);

/** The comments last seen, shown until the server has answered and while it can't be reached. */
@Injectable({ providedIn: 'root' })
export class CommentCacheService {
  readonly #cache = inject(ResponseCache);
  readonly #rest = inject(AuthService);
  #syncFreq = DEFAULT_SECONDS;

  constructor() {
    inject(PageCacheSettings)
      .getCacheSettings('POST')
      .then(({ syncFreq }) => (this.#syncFreq = Number(syncFreq) || DEFAULT_SECONDS))
      .catch(() => undefined);
  }

  listdata(name: ListName): PostComment[] {
    const rows = this.#rows(name).filter((row) => belongs(row, name));
    if (rows.length) LocalStorageUtils.storeValue(storageKeysEnum.POSTS_COMMENT_ENABLE, true);
    return rows;
  }

  updateCache(name: ListName, own: readonly PostComment[]): void {
    const rows = [...own, ...this.#rows(name).filter((row) => !belongs(row, name))].slice(0, MOST_ROWS);
    this.#cache.set(keyOf(name), { rows }, '', this.#syncFreq);
  }

  /** The bytes of a picture that failed to load: from the cache, or downloaded into it. */
  async getMediaFile(key: string): Promise<Blob> {
    const known = this.#cache.get<{ data: Blob }>(key);
    if (known) return known.data;
    const data = await this.#rest.file<Blob>(key, { as: 'blob' });
    this.#cache.set(key, { data }, '', this.#syncFreq);
    return data;
  }

  #rows(name: ListName): PostComment[] {
    return this.#cache.get<{ rows: PostComment[] }>(keyOf(name))?.rows ?? [];
  }
}
