import type { Post } from './post.ts';

/** The socket event under which a group's posts are announced. */
export const postRoomOf = (groupId: number): string => ['Post_Id', String(groupId)].sort().join();

export type CommentAction = 'CREATE' | 'DELETE' | '';

/**
 * What the server announces, once in each of a post's rooms. Counts are totals, so that hearing it twice changes
 * nothing. Contents are never sent: each reader fetches them with their own rights and file passes.
 */
export type PostNews = { readonly _id: number; readonly room?: string } & (
  | { readonly clickedAction: 'create' | 'edit' }
  | { readonly clickedAction: 'delete'; readonly deletePost: true }
  | { readonly clickedAction: 'share'; readonly count_shares: number }
  | {
      readonly clickedAction: 'like';
      readonly post_id: number;
      readonly user_profile_id: number;
      readonly like: boolean;
      readonly count_likes: number;
    }
  | {
      readonly clickedAction: 'comment';
      readonly editComment: true;
      readonly commentAction: CommentAction;
      readonly commentsCount: number;
    }
);

/** What the news changes on a shown post, for the given reader. */
export function changesBy(news: PostNews, me: number): Partial<Post> | undefined {
  switch (news.clickedAction) {
    case 'like':
      return { count_likes: news.count_likes, ...(news.user_profile_id === me && { isliked: news.like }) };
    case 'share':
      return { count_shares: news.count_shares };
    case 'comment':
      return { count_comments: news.commentsCount };
    default:
      return undefined;
  }
}
