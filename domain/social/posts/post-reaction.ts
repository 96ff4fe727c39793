import { flag } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import { post } from './post.ts';

/** What one person, its creator, has done with one post. */
export interface PostReaction extends TenantRecord {
  post_id: number;
  is_liked?: boolean;
  liked_at?: string;
  is_viewed?: boolean;
  is_hidden?: boolean;
}

export const postReaction = core<PostReaction>({
  path: 'postreactions',
  display: 'post_id',
  fields: { is_liked: flag() },
  indexed: ['post_id', 'is_liked', 'liked_at'],
  counters: [
    { on: post, by: 'post_id', count: { count_likes: (one) => one.is_liked, count_views: (one) => one.is_viewed } },
  ],
});
